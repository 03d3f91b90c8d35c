/*
 * Draws a row of up to three buttons and keeps no state: a press goes straight to the callback
 * that was handed in. Clearing stays at the left, charging or an empty filler takes the free
 * middle, and adding appears at the right unless `add` is false. While `pay.busy` holds, the large
 * button is disabled and shows a spinner, so a second tap can't start the same thing again.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';

interface Props {
  onClear: () => void;
  /** The large button; null for who may not charge. */
  pay: { title: string; icon: IconName; busy?: boolean; onPress: () => void } | null;
  /** Sells what the catalogue doesn't have. */
  add: { lines: string[]; onPress: () => void } | false;
}

/** Below the cart: empties it, goes on with it, adds to it. */
export function CartFooter({ onClear, pay, add }: Props) {
  const { low } = useShape();
  const { bottom } = useSafeAreaInsets();
  // Added to the inset of the screen, not put in its place: an inset of 34 leaves 42 below the
  // buttons, or 36 on a low screen.
  const edge = low ? 2 : 8;
  return (
    <View style={[styles.footer, { paddingBottom: bottom + edge, paddingTop: edge }]}>
      <FooterAction icon="trash-can-outline" lines={['Borrar', 'Factura']} onPress={onClear} />
      {pay ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={pay.title}
          aria-busy={pay.busy}
          disabled={pay.busy}
          onPress={pay.onPress}
          style={({ pressed }) => [styles.pay, (pressed || pay.busy) && CommonStyles.pressed]}
        >
          {pay.busy ? <ActivityIndicator color="white" /> : <Icon name={pay.icon} size={26} color="white" />}
          <Text style={[styles.payText, pay.title.length > LONG && styles.long]} numberOfLines={2}>
            {pay.title}
          </Text>
        </Pressable>
      ) : (
        <View style={CommonStyles.fill} />
      )}
      {add && <FooterAction icon="plus-circle-outline" {...add} />}
    </View>
  );
}

/**
 * Each string is a row of its own and also its key, so the strings of one button must differ.
 * Joined by a space they are what a screen reader says: "Borrar Factura".
 */
const FooterAction = ({ icon, lines, onPress }: { icon: IconName; lines: string[]; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={lines.join(' ')}
    onPress={onPress}
    style={({ pressed }) => [styles.footerAction, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={24} color="white" />
    {lines.map((line) => (
      <Text key={line} style={styles.footerText}>
        {line}
      </Text>
    ))}
  </Pressable>
);

/** Letters that two large lines still hold on a phone. */
const LONG = 20;

/**
 * `long` comes after `payText` in the style array and so wins: a title of 21 letters drops from 19
 * to 15, one of 20 keeps 19.
 */
const styles = StyleSheet.create({
  footer: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 8, backgroundColor: Palette.footer },
  footerAction: { minWidth: 60, minHeight: 56, alignItems: 'center', justifyContent: 'center' },
  footerText: { color: 'white', fontSize: 12, lineHeight: 14 },
  pay: {
    flex: 1,
    minHeight: 56,
    borderRadius: 12,
    flexDirection: 'row',
    gap: 10,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    backgroundColor: Ink.go,
  },
  payText: { color: 'white', fontSize: 19, fontWeight: 'bold', flexShrink: 1, textAlign: 'center' },
  long: { fontSize: 15 },
});
