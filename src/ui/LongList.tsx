import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { useShape } from './shape';
import { startsFull } from './styles';

interface Props<Row> extends Omit<FlashListProps<Row>, 'data' | 'contentContainerStyle'> {
  data: readonly Row[];
  keyExtractor: (row: Row) => string;
  /** Position of the row that it begins at, with others above it. It stands at the top however few follow it. */
  start?: number;
  /** Room below the last row. */
  below?: number;
  /** Told of the last row that is mostly in sight. */
  onSight?: (row: Row) => void;
}

/** Position of the first row in sight: the same rows go on from there, also where a turned screen is built anew. */
const sights = new WeakMap<readonly unknown[], { first: number }>();

/** Where other rows go on: below the one that stood above the first in sight, so that what is new there is seen. */
function goOn<Row>(before: readonly Row[], rows: readonly Row[], first: number, keyOf: (row: Row) => string): number {
  const positions = new Map(rows.map((row, position) => [keyOf(row), position]));
  for (let above = first - 1; above >= 0; above--) {
    const position = positions.get(keyOf(before[above]));
    if (position !== undefined) return Math.min(position + 1, rows.length - 1);
  }
  return 0;
}

/**
 * Thousands of rows: those that leave the screen are used again for those that enter it. How high a row is shows only
 * once it is drawn. So the list always begins at its top, with the row that it starts at; those before it come above it,
 * some at a time, when it stands and whenever somebody gets near them: the guessed heights of thousands at once would
 * push it away from its row.
 */
export function LongList<Row>(props: Props<Row>) {
  const { data, keyExtractor, start, below = 0, onSight, numColumns = 1 } = props;
  const { width } = useShape();
  const list = useRef<FlashListRef<Row>>(null);
  const shape = `${width} ${numColumns}`;
  /** So many rows aren't there yet. A line of tiles stays whole. */
  const upTo = (row: number) => row - (row % numColumns);
  const begin = (first: number, time: number) => {
    // A new one, as the list that was there before may still tell of itself.
    const sight = { first };
    sights.set(data, sight);
    return { data, shape, time, sight, above: upTo(first), room: 0 };
  };
  const [drawn, draw] = useState(() => begin(sights.get(data)?.first ?? start ?? 0, 0));
  const { above, room, sight } = drawn;
  if (data !== drawn.data || shape !== drawn.shape) {
    const { first } = sight;
    const next = data === drawn.data ? first : goOn(drawn.data, data, first, keyExtractor);
    const stays = shape === drawn.shape && keyExtractor(data[next]) === keyExtractor(drawn.data[first]);
    const begun = begin(next, drawn.time + 1);
    draw(stays ? { ...begun, time: drawn.time, above: upTo(Math.max(0, above + next - first)), room } : begun);
  }
  const addAbove = () => {
    const { current } = list;
    const isStart = above <= (start ?? -1);
    const free = isStart && current ? current.getWindowSize().height - current.getChildContainerDimensions().height : 0;
    draw({ ...drawn, above: Math.max(0, above - 100 * numColumns), room: Math.max(room, free) });
  };
  return (
    <FlashList
      {...startsFull}
      {...props}
      ref={list}
      key={drawn.time}
      data={above ? data.slice(above) : data}
      onStartReached={above ? addAbove : undefined}
      contentContainerStyle={{ paddingBottom: below + room }}
      viewabilityConfigCallbackPairs={[
        {
          viewabilityConfig: SCROLLED,
          onViewableItemsChanged: ({ viewableItems: [row] }) => {
            if (row) sight.first = above + (row.index ?? 0);
          },
        },
        {
          viewabilityConfig: MOSTLY,
          onViewableItemsChanged: ({ viewableItems }) => viewableItems[0] && onSight?.(viewableItems.slice(-1)[0].item),
        },
      ]}
    />
  );
}

/** Told at once: later the positions may be those of other rows. */
const MOSTLY = { itemVisiblePercentThreshold: 50, minimumViewTime: 0 };
/** While rows come above it, the list isn't sure where it stands: until somebody scrolls, that is where it began. */
const SCROLLED = { ...MOSTLY, waitForInteraction: true };
