/*
 * Supplies the building blocks of the product form: a framed section, a row for something chosen,
 * a row for something that can be chosen, and a block of labelled values. None of them keeps
 * state; values come in as props and presses go out through callbacks. The styles at the end are
 * shared between them.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '../ui/Button';
import { Icon, type IconName } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { Toggle } from '../ui/Toggle';

/**
 * The title is also the accessible name of the group and of its switch, so it should make sense
 * read on its own.
 */
interface Props {
  title: string;
  note?: string;
  icon?: IconName;
  /** Switches the whole section. */
  toggle?: { value: boolean; onChange: (on: boolean) => void };
  /**
   * The button stands in the head when there is no switch, and below the children when there is
   * one, so the two never share the head.
   */
  onAdd?: () => void;
  /**
   * A text colours the frame and is shown under the head; `true` only colours the frame, for when
   * the fault is explained elsewhere or needs no words. An empty text colours nothing.
   */
  error?: boolean | string;
  children?: ReactNode;
}

/** A part of the form in a frame of its own, with what it is about above. */
export const Section = ({ title, note, icon, toggle, onAdd, error, children }: Props) => (
  <View role="group" aria-label={title} style={[styles.frame, !!error && { borderColor: Palette.danger }]}>
    <View style={styles.head}>
      {toggle && <Toggle label={title} {...toggle} />}
      {icon && <Icon name={icon} color={Ink.soft} />}
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.textBold}>{title}</Text>
        {note && <Text style={CommonStyles.note}>{note}</Text>}
      </View>
      {onAdd && !toggle && <Add onPress={onAdd} />}
    </View>
    {typeof error === 'string' && <Text style={styles.error}>{error}</Text>}
    {children}
    {onAdd && toggle && (
      <View style={styles.foot}>
        <Add onPress={onAdd} />
      </View>
    )}
  </View>
);

/**
 * One button for both places, so that it looks the same in the head and at the foot.
 */
const Add = ({ onPress }: { onPress: () => void }) => (
  <Button label="Agregar" icon="plus" color={Ink.go} onPress={onPress} style={styles.add} />
);

/**
 * `name` is also read out on the bin, as "Quitar" and the name, which tells the bins of several
 * rows apart. `before` takes whatever should stand left of the text.
 */
interface RowProps {
  name: string;
  note?: string;
  before?: ReactNode;
  onRemove: () => void;
}

/** Something chosen for the product, with its bin. */
export const ChosenRow = ({ name, note, before, onRemove }: RowProps) => (
  <View style={styles.row}>
    {before}
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.text}>{name}</Text>
      {note && <Text style={styles.note}>{note}</Text>}
    </View>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Quitar ${name}`}
      onPress={onRemove}
      style={({ pressed }) => [styles.bin, pressed && CommonStyles.pressed]}
    >
      <Icon name="delete" color={Ink.stop} />
    </Pressable>
  </View>
);

/**
 * The row does not switch itself: `chosen` comes from the parent, which has to change it in
 * `onPress`. It is shown by the background and a tick, and told to screen readers as well.
 */
interface OptionProps {
  name: string;
  note?: string;
  before?: ReactNode;
  chosen: boolean;
  onPress: () => void;
}

/** One of several that may be chosen together. */
export const OptionRow = ({ name, note, before, chosen, onPress }: OptionProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={name}
    aria-selected={chosen}
    onPress={onPress}
    style={({ pressed }) => [styles.option, chosen && styles.chosen, pressed && CommonStyles.pressed]}
  >
    {before}
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.text}>{name}</Text>
      {note && <Text style={CommonStyles.note}>{note}</Text>}
    </View>
    {chosen && <Icon name="check" color={Ink.go} />}
  </Pressable>
);

/**
 * Draws pairs of label and value. The label is the key, so the same one must not occur twice in a
 * block.
 */
export const Lines = ({ lines }: { lines: readonly (readonly [label: string, value: string])[] }) => (
  <View style={[CommonStyles.columns, styles.lines]}>
    {lines.map(([label, value]) => (
      <View key={label} style={[CommonStyles.spread, styles.line]}>
        <Text style={styles.label}>{label}</Text>
        <Text style={CommonStyles.textBold}>{value}</Text>
      </View>
    ))}
  </View>
);

/**
 * In `frame`, `overflow: 'hidden'` cuts the coloured head to the rounded corners. In `line`, a
 * basis of 40% lets two stand in a row and grow to fill it, as 2 × 40 is 80, while three would ask
 * for 120%. The minimum of 240 asks for at least 480 before two fit, plus the gaps and padding.
 */
const styles = StyleSheet.create({
  frame: { borderWidth: 1.5, borderColor: Palette.divider, borderRadius: 10, marginBottom: 16, overflow: 'hidden' },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 12,
    paddingVertical: 8,
    backgroundColor: Palette.light,
  },
  add: { minHeight: 44, paddingHorizontal: 12 },
  foot: { alignItems: 'flex-start', padding: 12 },
  error: { padding: 12, fontSize: 15, color: Ink.stop },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingLeft: 12,
    paddingVertical: 6,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  note: { fontSize: 15, color: Ink.faint },
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  chosen: { backgroundColor: Palette.alert_success },
  bin: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  lines: { paddingHorizontal: 12, paddingVertical: 6 },
  // Never three side by side.
  line: { minHeight: 34, gap: 12, flexGrow: 1, flexBasis: '40%', minWidth: 240 },
  label: { fontSize: 16, color: Ink.soft, flexShrink: 1 },
});
