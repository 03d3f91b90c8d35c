import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { useShape } from './shape';
import { startsFull } from './styles';

interface Props<Row> extends Omit<FlashListProps<Row>, 'data' | 'contentContainerStyle'> {
  data: readonly Row[];
  keyExtractor: (row: Row) => string;
  /** Position of the row that it begins at, with others above it. That one stands at the top, however few follow. */
  start?: number;
  /** Room below the last row. */
  below?: number;
  /** Told of the last row that is mostly in sight. */
  onSight?: (row: Row) => void;
}

/** Where a list goes on: below the row that stood above the first one in sight. What is new there is seen. */
function goOn<Row>(before: readonly Row[], rows: readonly Row[], first: number, keyOf: (row: Row) => string): number {
  const places = new Map(rows.map((row, place) => [keyOf(row), place]));
  for (let above = first - 1; above >= 0; above--) {
    const place = places.get(keyOf(before[above]));
    if (place !== undefined) return Math.min(place + 1, rows.length - 1);
  }
  return 0;
}

/**
 * Thousands of rows: those that leave the screen are used again for those that enter it. Nobody knows how high a row is
 * before it was drawn, so the list always begins at its top, with the row that it starts at. Those before it come above
 * it, some at a time, once it stands and whenever somebody comes near them. Where rows come or go above the first one in
 * sight, or get another width, it begins anew from there.
 */
export function LongList<Row>(props: Props<Row>) {
  const { data, keyExtractor, start, below = 0, onSight, numColumns: columns = 1 } = props;
  const { width } = useShape();
  const list = useRef<FlashListRef<Row>>(null);
  /** The first row in sight, counted from the first that is there. */
  const sight = useRef(0);
  const shape = `${width} ${columns}`;
  const [drawn, draw] = useState({ data, shape, time: 0, above: start ?? 0, room: 0 });
  const { above, room } = drawn;
  if (data !== drawn.data || shape !== drawn.shape) {
    const first = above + sight.current;
    const next = data === drawn.data ? first : goOn(drawn.data, data, first, keyExtractor);
    const stays = shape === drawn.shape && keyExtractor(data[next]) === keyExtractor(drawn.data[first]);
    const top = stays ? Math.max(0, above + next - first) : next;
    if (!stays) sight.current = 0;
    // A line of a grid stays whole.
    draw({ data, shape, time: drawn.time + (stays ? 0 : 1), above: top - (top % columns), room });
  }
  const addAbove = () => {
    const { current } = list;
    const free =
      start !== undefined && current
        ? current.getWindowSize().height - current.getChildContainerDimensions().height
        : 0;
    draw({ ...drawn, above: Math.max(0, above - 100 * columns), room: Math.max(room, free) });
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
      viewabilityConfig={MOSTLY}
      onViewableItemsChanged={({ viewableItems: seen }) => {
        if (!seen[0]) return;
        sight.current = seen[0].index ?? 0;
        onSight?.(seen[seen.length - 1].item);
      }}
    />
  );
}

/** At once: positions that are told later may be those of other rows. */
const MOSTLY = { itemVisiblePercentThreshold: 50, minimumViewTime: 0 };
