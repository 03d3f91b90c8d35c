/*
 * Renders a pressable button with an optional icon and a text, coloured from a single base colour.
 * The kind decides how surface and ink are derived from that colour, and the ink is then shared by
 * icon, text and spinner. While busy, the spinner takes the place of both icon and text, but the
 * accessible label stays, so the button can still be identified.
 */
import { ActivityIndicator, Pressable, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { filled, inkOnWhite } from './contrast';
import { Icon, type IconName } from './Icon';
import { Palette } from './palette';
import { CommonStyles, notSelectable } from './styles';

interface Props {
  label: string;
  onPress: () => void;
  kind?: 'filled' | 'outline' | 'text';
  color?: string;
  icon?: IconName;
  /** Shows a spinner in place of the text and takes no taps. */
  busy?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function Button({ label, onPress, kind = 'filled', color = Palette.main, icon, busy, disabled, style }: Props) {
  // Filled buttons take surface and ink as a pair from the same call, so both must be used
  // together. The other kinds put an ink for white on a white surface; 'text' gets that ink too,
  // but its surface is left out below and the parent's ground shows through.
  const { surface, ink } = kind === 'filled' ? filled(color) : { surface: 'white', ink: inkOnWhite(color) };
  // Either flag blocks presses, but only `disabled` brings the disabled style, so a busy button
  // keeps its normal look around the spinner.
  const idle = disabled || busy;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={idle}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        kind !== 'text' && { backgroundColor: surface },
        kind === 'outline' && { borderColor: color, borderWidth: 1.5 },
        disabled && CommonStyles.disabled,
        pressed && CommonStyles.pressed,
        style,
      ]}
    >
      {busy ? (
        <ActivityIndicator color={ink} />
      ) : (
        <>
          {icon && <Icon name={icon} size={22} color={ink} />}
          <Text
            style={[styles.label, notSelectable, { color: ink }]}
            // A single word is never cut in two: its letters grow less.
            numberOfLines={label.includes(' ') ? 2 : 1}
            adjustsFontSizeToFit
          >
            {label}
          </Text>
        </>
      )}
    </Pressable>
  );
}

/**
 * The minimum height keeps the button from shrinking when the spinner replaces the text; a label
 * of two lines can still make it grow.
 */
const styles = StyleSheet.create({
  button: {
    minHeight: 48,
    borderRadius: 10,
    paddingHorizontal: 16,
    paddingVertical: 4,
    flexDirection: 'row',
    gap: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { fontSize: 17, fontWeight: '600', flexShrink: 1, textAlign: 'center' },
});
