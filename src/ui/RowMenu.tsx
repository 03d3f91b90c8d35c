import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { getPermission } from '../core/session';
import { textOf } from '../core/shown';
import { Icon, type IconName } from './Icon';
import { Ink } from './palette';
import { Options } from './SelectField';
import { CommonStyles } from './styles';

export interface MenuChoice {
  label: string;
  /** What it does, where the label alone does not say it. */
  note?: string;
  icon: IconName;
  onPress: () => void;
  /** The permission that it needs. */
  needs?: string;
  /** Takes something away. */
  danger?: boolean;
}

interface Props {
  /** Whose menu it is. */
  title: string;
  /** False entries are left out, so that a condition can stand before each. */
  entries: readonly (MenuChoice | false)[];
  color?: string;
  /** Nothing can be done with it for now. */
  disabled?: boolean;
}

/** The three dots of a row or a card. Without anything that the person may do there are none. */
export function RowMenu({ title, entries, color = Ink.soft, disabled }: Props) {
  /** What it offers while it is open: a row that changes meanwhile moves nothing below the finger. */
  const [offered, setOffered] = useState<MenuChoice[]>();
  const allowed = entries.filter(
    (entry): entry is MenuChoice => !!entry && (!entry.needs || getPermission(entry.needs)),
  );
  if (allowed.length === 0) return null;
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Opciones de ${textOf(title)}`}
        aria-expanded={!!offered}
        disabled={disabled}
        onPress={() => setOffered(allowed)}
        style={({ pressed }) => [styles.dots, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
      >
        <Icon name="dots-vertical" size={26} color={color} />
      </Pressable>
      {offered && (
        <Options
          title={title}
          items={offered}
          index={null}
          renderRow={renderChoice}
          onClose={() => setOffered(undefined)}
          onSelect={(position) => offered[position].onPress()}
        />
      )}
    </>
  );
}

const renderChoice = ({ label, note, icon, danger }: MenuChoice) => (
  <View style={styles.choice}>
    <Icon name={icon} color={danger ? Ink.stop : Ink.soft} />
    <View style={CommonStyles.fill}>
      <Text style={[CommonStyles.text, danger && { color: Ink.stop }]}>{label}</Text>
      {note && <Text style={CommonStyles.note}>{note}</Text>}
    </View>
  </View>
);

const styles = StyleSheet.create({
  dots: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  choice: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 14 },
});
