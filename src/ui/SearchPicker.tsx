/*
 * Lets somebody choose one item of a complete list in a dialog, narrowed by what they type. The
 * outer component places the dialog and hands its props on to `Items`, which holds the search term
 * and filters on each render. While `items` is null the loading or failure view takes the place of
 * both field and list.
 */
import { type ReactNode, useState } from 'react';
import { FlatList, Pressable, StyleSheet, View } from 'react-native';
import { compareString, strip } from '../core/text';
import { DialogCard } from './DialogCard';
import { renderDropdownRow } from './DropdownRenderers';
import { EmptyState } from './EmptyState';
import { Field } from './Field';
import { Icon } from './Icon';
import { LoadingOrFailed } from './ListView';
import { Portal } from './Portal';
import { Palette } from './palette';
import { CommonStyles, searchedList } from './styles';

interface Props<Item> {
  visible: boolean;
  title: string;
  /** Null until they are there. */
  items: readonly Item[] | null;
  /**
   * Looked at only while `items` is null; a list that is there is shown regardless.
   */
  failed?: boolean;
  onRetry?: () => void;
  /**
   * Asked several times for each row and again on a press, so it should be quick and change
   * nothing.
   */
  isSelected?: (item: Item) => boolean;
  /** Another item was chosen. Any choice closes the picker. */
  onSelect: (item: Item) => void;
  onClose: () => void;
  /**
   * Used for filtering and for the spoken label, but not passed to `renderRow`. Where rows show
   * something other than the name, both are needed, or the search won't match what is seen.
   */
  textOf?: (item: Item) => string;
  renderRow?: (item: Item, position: number, selected: boolean) => ReactNode;
  empty?: string;
}

/** Chooses from a list that is on the device whole, and filters it while somebody types. */
export const SearchPicker = <Item extends { name: string }>(props: Props<Item>) => (
  <Portal>
    <DialogCard visible={props.visible} title={props.title} scrolls={false} onClose={props.onClose}>
      <Items {...props} />
    </DialogCard>
  </Portal>
);

function Items<Item extends { name: string }>({
  items,
  failed = false,
  onRetry = () => undefined,
  isSelected = () => false,
  onSelect,
  onClose,
  textOf = ({ name }) => name,
  renderRow = renderDropdownRow,
  empty = 'No hay resultados',
}: Props<Item>) {
  // Stands above the early return because hooks have to run on each render; the term also survives
  // `items` turning null and coming back.
  const [term, setTerm] = useState('');
  // An empty array goes past this and shows the `empty` text instead.
  if (!items) return <LoadingOrFailed failed={failed} onRetry={onRetry} />;
  return (
    <>
      <View style={styles.search}>
        <Field icon="magnify" placeholder="Buscar..." autoCorrect={false} value={term} onChangeText={setTerm} />
      </View>
      <FlatList
        {...searchedList}
        data={items.filter((item) => compareString(textOf(item), strip(term)))}
        keyExtractor={(_, position) => String(position)}
        contentContainerStyle={styles.rows}
        ListEmptyComponent={<EmptyState icon="magnify" text={empty} />}
        renderItem={({ item, index }) => (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={textOf(item)}
            aria-selected={isSelected(item)}
            onPress={() => {
              if (!isSelected(item)) onSelect(item);
              // Comes after `onSelect`, so the caller has the choice before it is told to close.
              onClose();
            }}
            style={({ pressed }) => [styles.row, pressed && CommonStyles.pressed]}
          >
            {renderRow(item, index, isSelected(item))}
            {isSelected(item) && <Icon name="check" color={Palette.primary} />}
          </Pressable>
        )}
      />
    </>
  );
}

/**
 * `rows` grows to fill the list, which gives the empty state the whole height to stand in.
 */
const styles = StyleSheet.create({
  search: { paddingTop: 12, paddingHorizontal: 12, marginBottom: -4 },
  rows: { flexGrow: 1 },
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
});
