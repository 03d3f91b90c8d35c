import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { textOf } from '../core/shown';
import { Button } from './Button';
import { Icon, type IconName } from './Icon';
import { Picture } from './Picture';
import { Ink, Palette } from './palette';
import { spoken } from './spoken';
import { CommonStyles, longestWord } from './styles';
import { raiseShield } from './TapShield';
import { Toggle, ToggleRow } from './Toggle';

interface Props {
  title: string;
  note?: string;
  icon?: IconName;
  /** Switches the whole section. */
  toggle?: { value: boolean; onChange: (on: boolean) => void };
  onAdd?: () => void;
  /** A tap on the head folds it up or opens it; this is how it begins. */
  folds?: 'open' | 'closed';
  error?: boolean | string;
  children?: ReactNode;
}

/** A part of a form or record in a frame of its own, with what it is about above. */
export function Section({ title, note, icon, toggle, onAdd, folds, error, children }: Props) {
  const [open, setOpen] = useState(folds !== 'closed');
  const Head = toggle ? ToggleRow : View;
  const head = (
    <>
      {toggle && <Toggle label={title} {...toggle} />}
      {icon && <Icon name={icon} color={Ink.soft} />}
      <View style={[styles.title, { flexBasis: longestWord(title, 17) }]}>
        <Text style={CommonStyles.textBold}>{title}</Text>
        {note && <Text style={CommonStyles.note}>{note}</Text>}
      </View>
      {onAdd && !toggle && <Add onPress={onAdd} />}
      {folds && <Icon name={open ? 'chevron-up' : 'chevron-down'} color={Ink.faint} />}
    </>
  );
  return (
    <View role="group" aria-label={title} style={[styles.frame, !!error && { borderColor: Palette.danger }]}>
      {folds ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={spoken(title, note)}
          aria-expanded={open}
          onPress={() => setOpen(!open)}
          style={({ pressed }) => [styles.head, pressed && CommonStyles.pressed]}
        >
          {head}
        </Pressable>
      ) : (
        <Head style={styles.head}>{head}</Head>
      )}
      {typeof error === 'string' && <Text style={styles.error}>{error}</Text>}
      {open && children}
      {onAdd && toggle && (
        <View style={styles.foot}>
          <Add onPress={onAdd} />
        </View>
      )}
    </View>
  );
}

const Add = ({ onPress }: { onPress: () => void }) => (
  <Button label="Agregar" icon="plus" color={Ink.go} onPress={onPress} style={styles.add} />
);

interface RowProps {
  name: string;
  note?: ReactNode;
  before?: ReactNode;
  /** Left out where it can't be taken away. */
  onRemove?: () => void;
}

/** Something chosen, with its bin. */
export const ChosenRow = ({ name, note, before, onRemove }: RowProps) => (
  <View style={[styles.row, !onRemove && { paddingRight: 12 }]}>
    {before}
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.text}>{name}</Text>
      {note && <Text style={styles.note}>{note}</Text>}
    </View>
    {onRemove && (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Quitar ${textOf(name)}`}
        onPress={() => {
          onRemove();
          // The next row's bin moves under the finger.
          raiseShield();
        }}
        style={({ pressed }) => [styles.bin, pressed && CommonStyles.pressed]}
      >
        <Icon name="delete" color={Ink.stop} />
      </Pressable>
    )}
  </View>
);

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
    accessibilityLabel={spoken(name, note)}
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

export interface FactRow {
  label: string;
  value: ReactNode;
  icon?: IconName;
  /** In place of the icon, where there is one. */
  photo?: { folder: string; file: string | null };
  /** Of the value, where it is a state. */
  color?: string;
}

/** What is known of something, to read: two side by side where there is room. */
export const Facts = ({ facts }: { facts: readonly FactRow[] }) => (
  <View style={[CommonStyles.columns, styles.facts]}>
    {facts.map(({ label, value, icon, photo, color }, position) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: two may have one label, and they keep no state
      <View key={position} style={styles.fact}>
        {icon && photo?.file ? (
          <Picture {...photo} fallback={icon} size={40} style={CommonStyles.imageContainer} />
        ) : (
          icon && <Icon name={icon} size={22} color={Ink.faint} />
        )}
        <View style={CommonStyles.fill}>
          <Text style={styles.label}>{label}</Text>
          <Text style={[CommonStyles.text, !!color && { color, fontWeight: 'bold' }]}>{value}</Text>
        </View>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  frame: { borderWidth: 1.5, borderColor: Palette.divider, borderRadius: 10, marginBottom: 16, overflow: 'hidden' },
  head: {
    flexDirection: 'row',
    // In large letters the button stands below the title.
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 12,
    paddingVertical: 8,
    backgroundColor: Palette.light,
  },
  title: { flexGrow: 1, flexShrink: 1 },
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
  facts: { paddingHorizontal: 12, paddingVertical: 6 },
  fact: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 5,
    // Never three side by side.
    flexGrow: 1,
    flexBasis: '40%',
    minWidth: 260,
  },
  label: { fontSize: 15, color: Ink.faint },
});
