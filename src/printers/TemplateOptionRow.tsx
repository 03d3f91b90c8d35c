/*
 * Draws one option of the print template as a card: its number, its switch, an optional
 * explanation and, where the option has any, its texts and its pattern of date or time. What is
 * shown is read from screen.setting and each edit goes back through a method of screen, so the row
 * holds no values of its own. OptionNumber is shared with the preview, which puts the same number
 * beside the line that the option brings.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import { tell } from '../platform/dialogs';
import { filled } from '../ui/contrast';
import { Field } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { Toggle, ToggleRow } from '../ui/Toggle';
import type { Templates } from './Templates';
import { PATTERNS, type TemplateOption } from './templateOptions';

interface Props {
  screen: Templates;
  /**
   * Says which fields of the setting this card works on: flag is the switch, each input names the
   * text it edits, and pattern names the format. They are used as keys of screen.setting, so they
   * must match its fields exactly.
   */
  option: TemplateOption;
  /**
   * Counted from 1, and it must be the number that the preview shows for this option, or the two
   * could not be matched.
   */
  number: number;
}

/** One thing on the paper: its switch, and what it says there. */
export const TemplateOptionRow = observer(function TemplateOptionRow({ screen, option, number }: Props) {
  // Without inputs the empty list stands in, so an option with neither inputs nor a pattern is a
  // head and nothing below it.
  const { flag, label, inputs = [], pattern, info } = option;
  // A flag may come as 1 or as '1', which isSet both takes as on; without a setting the switch is
  // off. The same value decides whether the texts can be edited and whether the lower part is
  // greyed.
  const on = isSet(screen.setting?.[flag]);
  return (
    <View style={styles.card}>
      <ToggleRow style={styles.head}>
        <OptionNumber number={number} />
        <Toggle label={label} value={on} onChange={(value) => screen.change(flag, value)} />
        <Text style={[CommonStyles.text, CommonStyles.fill]}>{label}</Text>
        {info && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`Acerca de ${label}`}
            onPress={() => void tell(label, info)}
            style={({ pressed }) => [styles.info, pressed && CommonStyles.pressed]}
          >
            <Icon name="information" size={26} color={Palette.info} />
          </Pressable>
        )}
      </ToggleRow>
      {(inputs.length > 0 || pattern) && (
        <View style={[CommonStyles.columns, styles.inputs, !on && styles.off]}>
          {inputs.map(({ field, icon, placeholder, labelled, keyboard, area, capitalized }) => (
            <View key={field} style={[CommonStyles.column, styles.input]}>
              <Field
                label={labelled ? placeholder : undefined}
                placeholder={placeholder}
                accessibilityLabel={placeholder}
                icon={icon}
                value={String(screen.setting?.[field] ?? '')}
                onChangeText={(text) => screen.setText(flag, field, text)}
                editable={on}
                multiline={area}
                inputMode={keyboard === 'email' ? 'email' : keyboard === 'number' ? 'tel' : undefined}
                autoCapitalize={keyboard === 'email' ? 'none' : capitalized ? 'words' : undefined}
              />
            </View>
          ))}
          {pattern && (
            <View style={CommonStyles.column}>
              <SelectField
                icon={pattern === 'invoice_date_format' ? 'calendar' : 'clock-outline'}
                placeholder={label}
                items={PATTERNS[pattern]}
                index={screen.patternIndex(pattern)}
                showsFirst
                onSelect={(position) => screen.selectPattern(flag, pattern, position)}
              />
            </View>
          )}
        </View>
      )}
    </View>
  );
});

/** The same number stands on the paper, beside what the option shows there. */
export const OptionNumber = ({ number }: { number: number }) => (
  <View style={styles.number}>
    <Text style={styles.numberText}>{number}</Text>
  </View>
);

/**
 * The two colours belong together: the badge is filled with surface and its digits are written in
 * ink. They are worked out once, when the module loads.
 */
const { surface, ink } = filled(Palette.main);

/**
 * The info button is 44 wide and high for the finger, but its margin of -8 on each side leaves it
 * 28 in the layout, so it does not stretch the head. A number is a circle of 28 that grows wider,
 * not higher, with more digits.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 10, backgroundColor: 'white', overflow: 'hidden' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 56, padding: 12 },
  info: { width: 44, height: 44, margin: -8, alignItems: 'center', justifyContent: 'center' },
  inputs: { paddingHorizontal: 12 },
  // A label may take two lines, and its neighbour's one.
  input: { justifyContent: 'flex-end' },
  off: { backgroundColor: 'whitesmoke', opacity: 0.6 },
  number: {
    minWidth: 28,
    height: 28,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: surface,
  },
  numberText: { fontSize: 14, fontWeight: 'bold', color: ink },
});
