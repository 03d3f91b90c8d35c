/*
 * Draws one document as a card: title, date, client, notes, amounts and total, with an optional
 * stamp. Amounts and total arrive as finished texts, so nothing is calculated or formatted here.
 * The menu lies beside the pressable body and not within it, so pressing the dots doesn't press
 * the card.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Ink, Palette } from '../ui/palette';
import { spoken } from '../ui/spoken';
import { CommonStyles } from '../ui/styles';

/**
 * The one colour serves both the text and the border around it.
 */
export interface Stamp {
  text: string;
  color: string;
}

interface Amount {
  label: string;
  text: string;
  color?: string;
}

/**
 * Notes are keyed by their text and amounts by their label, so within one card no two notes and no
 * two labels may be the same.
 */
interface Props {
  title: string;
  date: string;
  /**
   * Null, empty and blank names are treated alike: '  ' is shown as the text of nobody, in the
   * colour Ink.stop.
   */
  client_name: string | null;
  /** What stands for a client without a name. */
  nobody?: string;
  /** What else there is to say, each on a line of its own. */
  notes: readonly string[];
  amounts: readonly Amount[];
  total: string;
  stamp?: Stamp;
  /** The three dots. */
  menu: ReactNode;
  /**
   * Colours the left edge and the title. It is announced as selected only when the card can be
   * pressed.
   */
  marked?: boolean;
  /**
   * Without it the body is disabled and loses its button role, so it is read as plain content; the
   * menu goes on working.
   */
  onPress?: () => void;
}

/** A sale or a proforma that was made on this device. */
export const DocumentCard = ({
  title,
  date,
  client_name,
  nobody = 'No definido',
  notes,
  amounts,
  total,
  stamp,
  menu,
  marked = false,
  onPress,
}: Props) => (
  <View style={[CommonStyles.card, styles.card, marked && styles.marked]}>
    <Pressable
      accessibilityRole={onPress && 'button'}
      accessibilityLabel={spoken(title, client_name, `Total: ${total}`, stamp?.text)}
      aria-selected={onPress && marked}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.body, pressed && CommonStyles.pressed]}
    >
      <View style={styles.head}>
        <Text style={[CommonStyles.textBold, CommonStyles.fill, marked && { color: Palette.primary }]}>{title}</Text>
        {stamp && <Text style={[styles.stamp, { color: stamp.color, borderColor: stamp.color }]}>{stamp.text}</Text>}
      </View>
      <Text style={styles.note}>{date}</Text>
      <Text style={styles.line} numberOfLines={1}>
        Cliente: {client_name?.trim() ? client_name : <Text style={{ color: Ink.stop }}>{nobody}</Text>}
      </Text>
      {notes.map((note) => (
        <Text key={note} style={styles.line} numberOfLines={1}>
          {note}
        </Text>
      ))}
      <View style={styles.amounts}>
        {amounts.map(({ label, text, color = Palette.primary_text }) => (
          <Text key={label} style={styles.amount}>
            {label} <Text style={[styles.value, { color }]}>{text}</Text>
          </Text>
        ))}
      </View>
      <Text style={styles.total}>Total: {total}</Text>
    </Pressable>
    <View style={styles.menu}>{menu}</View>
  </View>
);

/**
 * The card has a transparent edge of 5 from the start, so marking it changes a colour and shifts
 * nothing. The menu floats in the corner, and the 38 of padding in the head keeps title and stamp
 * from running under it.
 */
const styles = StyleSheet.create({
  card: { flexGrow: 1, marginHorizontal: 6, marginTop: 10, borderLeftWidth: 5, borderLeftColor: 'transparent' },
  marked: { borderLeftColor: Palette.primary },
  body: { flexGrow: 1, padding: 12, gap: 3 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 6, paddingRight: 38 },
  note: { ...CommonStyles.note, marginBottom: 2 },
  line: { fontSize: 15, color: Ink.soft },
  amounts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 2, marginTop: 4 },
  amount: { fontSize: 15, color: Ink.soft },
  value: { fontWeight: 'bold' },
  menu: { position: 'absolute', top: 2, right: 2 },
  total: { fontSize: 18, fontWeight: 'bold', color: Palette.primary_text, marginTop: 2 },
  // Beside the number, where it hides nothing and moves no line.
  stamp: {
    marginTop: -2,
    marginBottom: -12,
    fontSize: 17,
    fontWeight: 'bold',
    borderWidth: 2.5,
    borderRadius: 8,
    paddingHorizontal: 8,
    paddingVertical: 1,
    opacity: 0.8,
    transform: [{ rotate: '-7deg' }],
  },
});
