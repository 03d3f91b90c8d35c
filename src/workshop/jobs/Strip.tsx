/*
 * Building blocks for a page made of titled sections with cards that scroll sideways. A Block
 * names the section, a Strip inside it holds the row, and the row is filled with StripCard for
 * things and StripAction for buttons. Both kinds of card share one base style, so they line up,
 * and neither keeps any state: what a press does is up to the caller.
 */
import type { ReactNode } from 'react';
import { PixelRatio, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { spoken } from '../../ui/spoken';
import { CommonStyles } from '../../ui/styles';

/** A part of the page, with its name above. */
export const Block = ({ title, children }: { title: string; children: ReactNode }) => (
  <View role="group" aria-label={title} style={[CommonStyles.card, styles.block]}>
    <Text style={styles.title} accessibilityRole="header">
      {title}
    </Text>
    {children}
  </View>
);

/** Cards in one row, to be drawn aside. */
export const Strip = ({ children }: { children: ReactNode }) => (
  <ScrollView
    horizontal
    keyboardShouldPersistTaps="handled"
    showsHorizontalScrollIndicator={false}
    contentContainerStyle={styles.strip}
  >
    {children}
  </ScrollView>
);

interface CardProps {
  name: string;
  lines?: number;
  /**
   * Without it the card is plain content: disabled, with no button role and no label of its own.
   */
  onPress?: () => void;
  /** Above the name. */
  top?: ReactNode;
  /** Below it. */
  notes?: readonly string[];
}

/**
 * The width grows with the font size of the system, so a scale of 1.5 makes 160 into 240 and the
 * name keeps about as many letters per line. Notes serve as their own keys, so two equal ones in a
 * card would clash.
 */
export const StripCard = ({ name, lines = 2, onPress, top, notes = [] }: CardProps) => (
  <Pressable
    accessibilityRole={onPress ? 'button' : undefined}
    accessibilityLabel={onPress && spoken(name, ...notes)}
    disabled={!onPress}
    onPress={onPress}
    style={({ pressed }) => [styles.card, { width: CARD * PixelRatio.getFontScale() }, pressed && CommonStyles.pressed]}
  >
    {top}
    <View style={styles.room}>
      <Text style={styles.name} numberOfLines={lines}>
        {name}
      </Text>
    </View>
    {notes.map((note) => (
      <Text key={note} style={styles.note} numberOfLines={1} adjustsFontSizeToFit>
        {note}
      </Text>
    ))}
  </Pressable>
);

interface ActionProps {
  label: string;
  icon: IconName;
  /** Which of the alike buttons of the page it is. */
  of: string;
  onPress: () => void;
}

/**
 * Only the label is visible; a screen reader also hears what it belongs to, since the same label
 * may stand in several sections.
 */
export const StripAction = ({ label, icon, of, onPress }: ActionProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={`${label} ${of}`}
    onPress={onPress}
    style={({ pressed }) => [styles.card, styles.action, pressed && CommonStyles.pressed]}
  >
    <View style={styles.round}>
      <Icon name={icon} color={Ink.soft} />
    </View>
    <Text style={styles.note}>{label}</Text>
  </Pressable>
);

/**
 * Width at a font scale of 1. It is read while a card is drawn, by which time the module has run
 * to its end.
 */
const CARD = 160;

const styles = StyleSheet.create({
  block: { paddingVertical: 12 },
  title: { paddingHorizontal: 12, marginBottom: 10, fontSize: 17, fontWeight: 'bold', color: Ink.soft },
  strip: { gap: 10, paddingHorizontal: 12, flexGrow: 1 },
  card: {
    minHeight: 120,
    gap: 4,
    padding: 10,
    borderWidth: 1,
    borderColor: Palette.divider,
    borderRadius: 10,
  },
  action: { minWidth: 90, alignItems: 'center', justifyContent: 'center' },
  round: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.light,
  },
  // A text that grew itself would show the lines that are cut off.
  room: { flexGrow: 1 },
  name: { fontSize: 15, fontWeight: '600', color: Palette.primary_text },
  note: { fontSize: 14, color: Ink.soft },
});
