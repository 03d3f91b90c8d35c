/*
 * A closed field shows the chosen item, and a press on it mounts a sheet with a row for each item.
 * A tap on a row closes the sheet first and then passes the row's position up, where the field
 * drops repeats before it calls onSelect. The choice itself belongs to the parent, which must pass
 * the new index back for the field to change. Items are known by position alone throughout. The
 * sheet can also be used without the field, and then each tap is reported, even on the row already
 * checked.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { renderButtonText, renderDropdownRow } from './DropdownRenderers';
import { fieldStyles, Labelled } from './Field';
import { Icon, type IconName } from './Icon';
import { MoreBelow, useMoreBelow } from './MoreBelow';
import { Overlay } from './Overlay';
import { Portal } from './Portal';
import { Ink, Palette } from './palette';
import { useShape } from './shape';
import { spoken } from './spoken';
import { CommonStyles, linesFor } from './styles';
import { raiseShield } from './TapShield';
import { WindowTitle } from './WindowTitle';

export interface SelectProps<Item> {
  label?: string;
  /** Over the open list, where it isn't the label. */
  title?: string;
  required?: boolean;
  /**
   * True only reddens the box; a text is handed to Labelled too.
   */
  error?: boolean | string;
  icon?: IconName;
  /**
   * Both index and onSelect count in this order, so when the items are sorted or filtered anew the
   * parent has to move index along with them.
   */
  items: readonly Item[];
  /** Position of the chosen item, null when there is none. */
  index: number | null;
  /** The first item shows where none is chosen. */
  showsFirst?: boolean;
  /** Another item was chosen. */
  onSelect: (index: number) => void;
  /**
   * Without a label this is also what is spoken as the field's name, and the title of the list
   * where none is given.
   */
  placeholder?: string;
  /**
   * Used for the closed field and for what is spoken of it, not for the rows of the list.
   */
  buttonText?: (item: Item) => string;
  /**
   * The check mark is added behind whatever this returns, so selected is only for other
   * differences in the row.
   */
  renderRow?: (item: Item, position: number, selected: boolean) => ReactNode;
  disabled?: boolean;
}

/** A field that opens the list of what can be chosen, each on a row large enough for a thumb. */
export function SelectField<Item extends { name: string }>({
  label,
  required,
  error,
  icon,
  items,
  index,
  showsFirst,
  onSelect,
  placeholder = 'Seleccione una opción',
  title = label ?? placeholder,
  buttonText = renderButtonText,
  renderRow = renderDropdownRow,
  disabled,
}: SelectProps<Item>) {
  // The list is mounted only while this is true, so every opening starts with a fresh one.
  const [open, setOpen] = useState(false);
  /** What another choice has left: it may still show, and then it can be chosen back. */
  const left = useRef<number | null>(null);
  // With index 2, a tap on 5 stores 2 and reports 5. If the parent moves to 5, another tap on 5 is
  // dropped. If it still passes 2, perhaps while it waits for something, a tap on 2 gets through
  // because 2 is the position that was left. With index null nothing is dropped.
  const choose = (position: number) => {
    if (position === index && left.current !== index) return;
    // Cleared after choosing back, so that a further tap on the same row counts as a repeat again.
    left.current = position === index ? null : index;
    onSelect(position);
  };
  // Only for show: onSelect isn't called for the first item. Since choose compares with index and
  // not with this, a tap on that first row still reports 0.
  const shown = index ?? (showsFirst ? 0 : null);
  // An empty list or a position past its end gives undefined, and the placeholder shows.
  const chosen = shown === null ? undefined : items[shown];
  return (
    <Labelled label={label} required={required} error={error}>
      <Pressable
        accessibilityRole="combobox"
        accessibilityLabel={spoken(label ?? placeholder, chosen ? buttonText(chosen) : label && placeholder)}
        aria-expanded={open}
        disabled={disabled}
        onPress={() => setOpen(true)}
        style={[fieldStyles.box, !!error && { borderColor: Palette.danger }, disabled && CommonStyles.disabled]}
      >
        {icon && <Icon name={icon} size={22} color={Ink.faint} />}
        <Text style={[CommonStyles.text, styles.value, !chosen && styles.empty]} numberOfLines={linesFor(2)}>
          {chosen ? buttonText(chosen) : placeholder}
        </Text>
        <Icon name="chevron-down" color={Ink.faint} />
      </Pressable>
      {open && (
        <Options
          title={title}
          items={items}
          index={shown}
          renderRow={renderRow}
          onClose={() => setOpen(false)}
          onSelect={choose}
        />
      )}
    </Labelled>
  );
}

interface OptionsProps<Item> {
  title: string;
  /** What a choice brings with it, above the rows. */
  warning?: string;
  items: readonly Item[];
  /**
   * The row with the check mark; null marks none.
   */
  index: number | null;
  renderRow: (item: Item, position: number, selected: boolean) => ReactNode;
  onSelect: (index: number) => void;
  onClose: () => void;
}

/** The open list of a field or a header button. A choice closes it. */
export function Options<Item>({ title, warning, items, index, renderRow, onSelect, onClose }: OptionsProps<Item>) {
  // The sheet grows with its rows up to a share of the window: 640 points of 800, or 376 of 400
  // where the window is low.
  const { wide, low, height } = useShape();
  // Keeps the last row clear of the system's bar at the bottom edge. In a wide window the sheet
  // floats in the middle, and sheetWide, later in the style array, sets the padding back to 16.
  const { bottom } = useSafeAreaInsets();
  // The hook's list props must be spread onto the FlatList, as they are what ties it to the hint
  // that more rows follow.
  const { more, list } = useMoreBelow();
  // It is gone at once: the second tap of a double tap would hit what lay below.
  useEffect(() => raiseShield, []);
  // Closing comes first, so an onSelect that sets the same open state has the last word.
  const choose = (position: number) => {
    onClose();
    onSelect(position);
  };
  return (
    <Portal>
      <Overlay visible side={wide ? 'center' : 'bottom'} onClose={onClose} closesOutside>
        <View
          style={[
            styles.sheet,
            { paddingBottom: 16 + bottom },
            wide && styles.sheetWide,
            { maxHeight: height * (low ? 0.94 : 0.8) },
          ]}
          role="list"
          aria-label={title}
        >
          <WindowTitle style={styles.title}>{title}</WindowTitle>
          {warning && (
            <View style={styles.warning}>
              <Icon name="alert" color={DANGER} />
              <Text style={styles.warningText}>{warning}</Text>
            </View>
          )}
          <View style={styles.rows}>
            <FlatList
              {...list}
              data={items}
              keyExtractor={(_, position) => String(position)}
              ItemSeparatorComponent={Separator}
              renderItem={({ item, index: position }) => (
                <Pressable
                  accessibilityRole="button"
                  aria-selected={position === index}
                  onPress={() => choose(position)}
                  style={({ pressed }) => [styles.option, pressed && CommonStyles.pressed]}
                >
                  {renderRow(item, position, position === index)}
                  {position === index && <Icon name="check" color={Palette.primary} />}
                </Pressable>
              )}
            />
            <MoreBelow visible={more} />
          </View>
        </View>
      </Overlay>
    </Portal>
  );
}

/**
 * Defined outside the component to stay the same type between renders; an inline one would be
 * mounted anew each time.
 */
const Separator = () => <View style={CommonStyles.separator} />;

const DANGER = Ink.stop;

/**
 * The rows may shrink, which makes a long list scroll inside the sheet's greatest height instead
 * of running out of it.
 */
const styles = StyleSheet.create({
  value: { flex: 1, paddingVertical: 4 },
  empty: { color: Ink.faint },
  sheet: { backgroundColor: 'white', borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  sheetWide: { width: 420, borderRadius: 16, paddingBottom: 16 },
  rows: { flexShrink: 1 },
  title: { fontSize: 16, fontWeight: 'bold', textAlign: 'center', padding: 16, color: Ink.soft },
  warning: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 20, paddingBottom: 12 },
  warningText: { flex: 1, fontSize: 15, color: DANGER },
  option: { minHeight: 56, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, paddingVertical: 8 },
});
