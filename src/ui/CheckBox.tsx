/*
 * Shows a checkbox with its label as one touch target, with room for further content beside it. It
 * holds no state: the icon, its colour and the accessible state all follow `checked`, and a press
 * only calls back.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles } from './styles';

interface Props {
  label: string;
  checked: boolean;
  /**
   * Gets no new value; the caller must flip `checked` itself, or the box stays as it was.
   */
  onPress: () => void;
  disabled?: boolean;
  /** On a dark ground. */
  dark?: boolean;
  /** Stands at the end of the row, outside the touch target. */
  children?: ReactNode;
}

/**
 * The children lie outside the Pressable, so a tap on them doesn't toggle the box, and `disabled`
 * doesn't reach them.
 */
export const CheckBox = ({ label, checked, onPress, disabled, dark, children }: Props) => (
  <View style={CommonStyles.row}>
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={label}
      aria-checked={checked}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
    >
      <Icon
        name={checked ? 'checkbox-marked' : 'checkbox-blank-outline'}
        size={26}
        color={dark ? (checked ? Palette.success : 'white') : checked ? Palette.main : Ink.faint}
      />
      <Text style={[CommonStyles.text, styles.label, dark && { color: 'white' }]}>{label}</Text>
    </Pressable>
    {children}
  </View>
);

/**
 * Both the target and the label may shrink, so a long label wraps instead of pushing the children
 * out of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44, flexShrink: 1 },
  label: { flexShrink: 1, minWidth: 0, paddingVertical: 6 },
});
