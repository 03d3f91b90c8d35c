import { observer } from 'mobx-react-lite';
import type { ReactElement, ReactNode } from 'react';
import { FlatList, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { PagedList } from '../core/PagedList';
import { filled } from './contrast';
import { EmptyState } from './EmptyState';
import { Icon, type IconName } from './Icon';
import { LoadingSpinner } from './LoadingSpinner';
import { LongList } from './LongList';
import { MoreButton } from './MoreButton';
import { Palette } from './palette';
import { useSearchedFromTop } from './searchedFromTop';
import { useShape } from './shape';
import { CommonStyles, searchedList, shadow } from './styles';

export interface ListViewProps<Row, Filter> {
  list: PagedList<Row, Filter>;
  keyOf: (row: Row) => string | number;
  renderRow: (row: Row) => ReactNode;
  /** What an empty list says. */
  icon: IconName;
  empty: string;
  /** Side by side on a tablet or a phone held sideways; cards may want more or fewer. */
  columns?: number;
  /** The round button for a new record. */
  add?: { label: string; onPress: () => void };
  /** Scrolls away with the rows. */
  header?: ReactElement;
  footer?: ReactElement;
  /** Thousands of rows may come: those that leave the screen are used again for those that enter it. */
  many?: boolean;
  /** Position of the row that it begins at, with others above it. */
  start?: number;
  /** Pulled down, the list asks again. */
  onRefresh?: () => void;
}

/** A list from its first moment to its last page: waiting, failed with another try, empty, filled. */
export const ListView = observer(function ListView<Row, Filter>(props: ListViewProps<Row, Filter>) {
  const { list, add } = props;
  return (
    <View style={CommonStyles.fill}>
      {list.rows && !list.changing ? <Rows {...props} /> : <Waiting list={list} />}
      {add && <AddButton {...add} />}
    </View>
  );
}) as <Row, Filter>(props: ListViewProps<Row, Filter>) => ReactElement;

const Rows = observer(function Rows<Row, Filter>(props: ListViewProps<Row, Filter>) {
  const { list, keyOf, renderRow, icon, empty, header, footer, add, many, start, onRefresh } = props;
  const { wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  const { columns = wide ? 2 : 1 } = props;
  const ref = useSearchedFromTop(list);
  const common = {
    ...searchedList,
    numColumns: columns,
    keyExtractor: (row: Row) => String(keyOf(row)),
    ListHeaderComponent: header,
    ...(onRefresh && { onRefresh, refreshing: false }),
    ListFooterComponent: (
      <>
        <MoreButton visible={list.more} loading={list.loading && !list.searching} onPress={list.next} />
        {footer}
      </>
    ),
  };
  const below = bottom + (add ? 84 : 12);
  if (many && list.rows?.length) {
    return (
      <LongList
        {...common}
        key={list.shown}
        data={list.rows}
        start={start}
        below={below}
        renderItem={({ item }) => <>{renderRow(item)}</>}
      />
    );
  }
  return (
    <FlatList
      {...common}
      ref={ref}
      key={columns}
      data={list.rows}
      contentContainerStyle={[styles.rows, { paddingBottom: below }]}
      initialNumToRender={16}
      windowSize={9}
      ListEmptyComponent={<EmptyState icon={icon} text={empty} />}
      renderItem={({ item }) => <View style={columns > 1 && { width: `${100 / columns}%` }}>{renderRow(item)}</View>}
    />
  );
}) as <Row, Filter>(props: ListViewProps<Row, Filter>) => ReactElement;

const Waiting = observer(function Waiting({ list }: { list: Pick<PagedList<never>, 'failed' | 'start'> }) {
  return <LoadingOrFailed failed={list.failed} onRetry={() => void list.start()} />;
}) as (props: { list: { failed: boolean; start: () => Promise<boolean> } }) => ReactElement;

/** Stands where something will be: the dots, or after a failure the way to another try. */
export const LoadingOrFailed = ({ failed, onRetry }: { failed: boolean; onRetry: () => void }) =>
  failed ? (
    <View style={styles.failed}>
      <EmptyState icon="cloud-alert" text="No se pudo cargar la información" onRetry={onRetry} />
    </View>
  ) : (
    <LoadingSpinner />
  );

interface AddProps {
  label: string;
  icon?: IconName;
  onPress: () => void;
}

/** The round button in the corner. */
export function AddButton({ label, icon = 'plus', onPress }: AddProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.add, { bottom: 16 + bottom }, pressed && CommonStyles.pressed]}
    >
      <Icon name={icon} size={32} color={ink} />
    </Pressable>
  );
}

const { surface, ink } = filled(Palette.main);

const styles = StyleSheet.create({
  // The last row can be scrolled out from under the round button.
  rows: { flexGrow: 1 },
  failed: { flex: 1, backgroundColor: 'white' },
  add: {
    position: 'absolute',
    right: 16,
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: surface,
    ...shadow,
  },
});
