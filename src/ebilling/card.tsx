/*
 * Draws one document of a list as a card, with the labelled facts that go inside it. DocumentCard
 * lays out the head, the children and a bar of actions, while Fact writes one label with its value
 * and StateInk supplies colours a caller can pass to it. Nothing here keeps state: what a card
 * shows and does comes in through its props.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';

interface CardProps {
  /**
   * Also read aloud after the label of each action, so that equal buttons on different cards can
   * be told apart.
   */
  title: string;
  /** Marks beside the title, such as "Anulada". */
  marks?: ReactNode;
  date: string;
  /** The three dots, or a box to tick. */
  side?: ReactNode;
  /**
   * Labels serve as React keys and must therefore differ within one card. When the list is empty
   * or absent, the bar and its dividing line are left out.
   */
  actions?: readonly { label: string; icon: IconName; onPress: () => void }[];
  children: ReactNode;
}

/** One electronic document in a list. */
export const DocumentCard = ({ title, marks, date, side, actions = [], children }: CardProps) => (
  <View style={styles.card}>
    <View style={styles.head}>
      <View style={styles.title}>
        <Text style={CommonStyles.textBold}>
          {title}
          {marks}
        </Text>
        <Text style={CommonStyles.note}>{date}</Text>
      </View>
      {side}
    </View>
    <View style={styles.body}>{children}</View>
    {actions.length > 0 && (
      <View style={styles.actions}>
        {actions.map(({ label, icon, onPress }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            accessibilityLabel={`${label}: ${title}`}
            onPress={onPress}
            style={({ pressed }) => [styles.action, pressed && CommonStyles.pressed]}
          >
            <Icon name={icon} size={20} color={Ink.soft} />
            <Text style={styles.actionText}>{label}</Text>
          </Pressable>
        ))}
      </View>
    )}
  </View>
);

interface FactProps {
  label: string;
  value: ReactNode;
  /**
   * Colours the value only; the label keeps the faint ink of the outer text.
   */
  color?: string;
  strong?: boolean;
  /** Cut at the end, for keys of 50 digits. */
  oneLine?: boolean;
}

/** "Etiqueta: valor"; what is missing reads as empty. */
export const Fact = ({ label, value, color = 'black', strong, oneLine }: FactProps) => (
  <Text style={styles.fact} numberOfLines={oneLine ? 1 : undefined}>
    {label}
    <Text style={[{ color }, strong && styles.strong]}>{value}</Text>
  </Text>
);

/** Colours in which a state is written. */
export const StateInk = { good: Ink.go, bad: Ink.stop, waiting: '#8a5200', none: Ink.faint };

/**
 * The body grows, so in a card stretched taller than its content the actions stay at the bottom
 * edge. Each action has flex 1: two share the width in halves, three in thirds.
 */
const styles = StyleSheet.create({
  card: { flexGrow: 1, marginHorizontal: 8, marginTop: 10, borderRadius: 10, backgroundColor: 'white' },
  head: { flexDirection: 'row', alignItems: 'flex-start' },
  title: { flex: 1, paddingLeft: 12, paddingTop: 10, gap: 1 },
  body: { flexGrow: 1, paddingHorizontal: 12, paddingTop: 4, paddingBottom: 10 },
  fact: { fontSize: 15, lineHeight: 22, color: Ink.faint },
  strong: { fontWeight: 'bold' },
  actions: { flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: Palette.divider },
  action: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6, minHeight: 48 },
  actionText: { fontSize: 15, color: Ink.soft },
});
