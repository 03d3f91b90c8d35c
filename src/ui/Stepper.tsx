/*
 * Draws a number field between a minus and a plus button. The quantity stays with the caller, who
 * gets each change through `onChange` and has to pass it back as `value`; only the focus is kept
 * here. The buttons reckon from `value` read as a number, while typed text goes through
 * `numericValue` first. `Step` draws one of the buttons and can also stand alone.
 */
import { useState } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { decimal } from '../api/answers';
import { exact } from '../core/money';
import { numericValue } from '../core/typed';
import { TextInput } from '../platform/textInput';
import { Icon, type IconName } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles, noOutline } from './styles';

interface Props {
  label: string;
  /**
   * A string is shown as it stands, so the text "0" stays visible, while the number 0 leaves the
   * field empty and lets the placeholder show.
   */
  value: number | string;
  /**
   * Only minus applies `least`; typed text and plus are passed on without it. From 0 with a
   * `least` of 1, minus gives 1, because `Math.max` lifts -1 up to the limit.
   */
  onChange: (value: number | string) => void;
  /** What minus never goes below. */
  least?: number;
  /**
   * Its border colour comes last in the style list, so it wins over the one for focus.
   */
  error?: boolean;
  /** For the one quantity that a dialog is about. */
  large?: boolean;
}

/** A quantity with a large minus and plus; what is typed may have a decimal comma. */
export function Stepper({ label, value, onChange, least = 0, error, large }: Props) {
  const [focused, setFocused] = useState(false);
  // Text that gives no number counts as 0, so plus then starts from there and gives 1.
  const current = decimal(value) || 0;
  return (
    <View
      style={[
        styles.row,
        large && styles.largeRow,
        focused && { borderColor: Ink.soft },
        error && { borderColor: Palette.danger },
      ]}
    >
      <Step icon="minus" label={`Menos ${label}`} onPress={() => onChange(Math.max(least, exact(current - 1)))} />
      <TextInput
        accessibilityLabel={label}
        value={current === 0 && typeof value === 'number' ? '' : String(value)}
        placeholder="0"
        placeholderTextColor={Ink.faint}
        inputMode="decimal"
        selectTextOnFocus
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        onChangeText={(text) => onChange(numericValue(text))}
        style={[styles.value, noOutline, large && styles.largeValue]}
      />
      <Step icon="plus" label={`Más ${label}`} onPress={() => onChange(exact(current + 1))} />
    </View>
  );
}

interface StepProps {
  icon: IconName;
  label: string;
  onPress: () => void;
  /**
   * Laid over the button's own style, so it can change size or colour, but not the look while
   * pressed, which comes later.
   */
  style?: StyleProp<ViewStyle>;
}

/** One of its two buttons, also for a quantity that nobody types. */
export const Step = ({ icon, label, onPress, style }: StepProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.step, style, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={26} color={Palette.main} />
  </Pressable>
);

/**
 * The row hides its overflow because the buttons' square backgrounds would otherwise cover its
 * rounded corners.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'stretch',
    minHeight: 48,
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: 'white',
  },
  largeRow: { minHeight: 60 },
  largeValue: { fontSize: 26 },
  step: {
    minWidth: 52,
    flexBasis: '22%',
    flexGrow: 0,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.light,
  },
  value: { flex: 1, minWidth: 50, textAlign: 'center', fontSize: 19, fontWeight: '600', color: Palette.primary_text },
});
