/*
 * A row of radio buttons is built from the choices, and a press hands the value of the pressed one
 * to onChange. Nothing is kept here: the mark moves once the parent passes the new value back, and
 * a press on the marked choice is reported as well.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { filled } from './contrast';
import { Labelled } from './Field';
import { Ink, Palette } from './palette';
import { CommonStyles } from './styles';
import { LARGEST } from './TabStrip';

/**
 * Segments narrows Value to string or number because each value also serves as the React key, so
 * no two choices may share one.
 */
interface Props<Value> {
  label?: string;
  required?: boolean;
  /**
   * A text goes on to Labelled, while the frame turns red for true and for a text alike; an empty
   * text counts as no error.
   */
  error?: boolean | string;
  choices: readonly { value: Value; label: string }[];
  /**
   * Null and undefined equal no choice, so nothing is marked.
   */
  value: Value | null | undefined;
  onChange: (value: Value) => void;
  disabled?: boolean;
  /** On a dark ground. */
  dark?: boolean;
}

/** A few choices side by side, of which one holds. */
export const Segments = <Value extends string | number>({
  label,
  required,
  error,
  choices,
  value,
  onChange,
  disabled,
  dark,
}: Props<Value>) => (
  <Labelled label={label} required={required} error={error}>
    <View
      style={[styles.frame, dark && styles.dark, !!error && { borderColor: Palette.danger }]}
      role="radiogroup"
      aria-label={label}
    >
      {choices.map((choice) => {
        // Strict equality: the number 1 doesn't mark a choice whose value is the text '1'.
        const chosen = choice.value === value;
        return (
          <Pressable
            key={choice.value}
            role="radio"
            aria-checked={chosen}
            accessibilityLabel={choice.label}
            disabled={disabled}
            onPress={() => onChange(choice.value)}
            style={({ pressed }) => [
              styles.choice,
              chosen && { backgroundColor: dark ? 'white' : surface },
              disabled && CommonStyles.disabled,
              pressed && CommonStyles.pressed,
            ]}
          >
            <Text
              style={[
                styles.text,
                dark && { color: 'white' },
                chosen && { color: dark ? Palette.footer : ink, fontWeight: 'bold' },
              ]}
              numberOfLines={2}
              maxFontSizeMultiplier={LARGEST}
            >
              {choice.label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  </Labelled>
);

/**
 * Worked out once, when the module loads. Standing below the component is fine, since they are
 * read only when it renders. On a dark ground white and the footer colour take their place.
 */
const { surface, ink } = filled(Palette.main);

/**
 * At the usual letter size two lines take 2 × 18 = 36 points and the padding 8, together 44, which
 * fits into the 48 of the frame less its two borders of 1.5.
 */
const styles = StyleSheet.create({
  frame: {
    flexDirection: 'row',
    minHeight: 48,
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: 'white',
  },
  dark: { borderColor: 'white', backgroundColor: Palette.footer },
  choice: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 6, paddingVertical: 4 },
  // Two lines fit into the height of one.
  text: { fontSize: 16, lineHeight: 18, color: Ink.soft, textAlign: 'center' },
});
