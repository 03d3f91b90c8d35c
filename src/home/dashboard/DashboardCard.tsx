/*
 * Lays out the two kinds of card of the dashboard: a counter with its number at the bottom right,
 * and a general one with a header, any body and an optional footer. Both hand their content to one
 * frame, which sets the width and decides between a button and a plain view by whether there is an
 * onPress. They hold no state; the caller supplies texts already formatted.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles, linesFor } from '../../ui/styles';

interface FrameProps {
  title: string;
  onPress?: () => void;
  children: ReactNode;
}

/** A card takes half the width where two fit, and what is left of its row. The whole card takes the tap, if any. */
function Frame({ title, onPress, children }: FrameProps) {
  // With a basis of 40% two cards and their gap fit in a row and a third doesn't; flexGrow then
  // shares out the rest. A basis of 50% would leave no room for the gap, and each card would wrap
  // onto its own row. A last card without a neighbour grows over the whole row.
  const { wide } = useShape();
  const style = [CommonStyles.card, styles.card, { flexBasis: wide ? '40%' : '100%' } as const];
  return onPress ? (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={({ pressed }) => [style, pressed && CommonStyles.pressed]}
    >
      {children}
    </Pressable>
  ) : (
    <View style={style}>{children}</View>
  );
}

const Mark = ({ icon }: { icon: IconName }) => (
  <View style={styles.mark}>
    <Icon name={icon} size={28} color="white" />
  </View>
);

interface CounterProps {
  title: string;
  content: string;
  bottomRightText: string;
  imageName: IconName;
  onPress?: () => void;
}

/**
 * The frame's title becomes the accessibility label of a card that can be tapped, which stands in
 * for the texts inside, so the number is added to it: "Citas: 5".
 */
export const DashboardCounterCard = ({ title, content, bottomRightText, imageName, onPress }: CounterProps) => (
  <Frame title={`${title}: ${bottomRightText}`} onPress={onPress}>
    <View style={styles.counter}>
      <Mark icon={imageName} />
      <View style={styles.counterText}>
        <Text style={styles.title} numberOfLines={linesFor(1)}>
          {title.trim()}
        </Text>
        <View style={styles.counterLine}>
          <Text style={styles.content} numberOfLines={linesFor(3)}>
            {content}
          </Text>
          <Text style={styles.value}>{bottomRightText}</Text>
        </View>
      </View>
    </View>
  </Frame>
);

interface CardProps {
  title: string;
  imageName: IconName;
  body: ReactNode;
  footer?: string;
  onPress?: () => void;
}

export const DashboardCard = ({ title, imageName, body, footer, onPress }: CardProps) => (
  <Frame title={title} onPress={onPress}>
    <View style={styles.header}>
      <Mark icon={imageName} />
      <Text style={[styles.title, CommonStyles.fill]} numberOfLines={linesFor(1)}>
        {title}
      </Text>
    </View>
    <View style={styles.body}>{body}</View>
    {footer && <Text style={styles.footer}>{footer}</Text>}
  </Frame>
);

/**
 * The bodies grow, so in a row of cards with unequal content the footers still line up at the
 * bottom. Tabular digits keep the numbers from shifting sideways as the figures refresh.
 */
const styles = StyleSheet.create({
  card: { flexGrow: 1, flexShrink: 1 },
  mark: {
    width: 52,
    height: 52,
    marginLeft: 16,
    borderBottomLeftRadius: 10,
    borderBottomRightRadius: 10,
    backgroundColor: Palette.footer,
    alignItems: 'center',
    justifyContent: 'center',
  },
  counter: { flex: 1, flexDirection: 'row', minHeight: 76, gap: 12 },
  counterText: { flex: 1, paddingTop: 10, paddingRight: 16, paddingBottom: 8 },
  counterLine: { flex: 1, flexDirection: 'row', gap: 12 },
  title: { fontSize: 17, fontWeight: 'bold', color: Palette.footer },
  content: { flex: 1, fontSize: 14, color: Ink.faint, marginTop: 2 },
  value: {
    alignSelf: 'flex-end',
    fontSize: 28,
    fontWeight: 'bold',
    color: Palette.footer,
    fontVariant: ['tabular-nums'],
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingRight: 8 },
  body: { flexGrow: 1, padding: 16 },
  footer: {
    fontSize: 17,
    fontWeight: 'bold',
    color: Palette.footer,
    textAlign: 'right',
    paddingHorizontal: 16,
    paddingBottom: 14,
    fontVariant: ['tabular-nums'],
  },
});
