/*
 * Shows the measurements, gynaecological dates and symptoms of a consultation and writes changes
 * into the signs of the open record through one VitalSigns. Rows come from the tables SIGNS and
 * DATES, so a new measurement begins there and not in this markup. Each measurement is compared
 * with its usual figures while it is typed, and the resulting mark sets the icon, the border and
 * the spoken label.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, type TextInputProps, View } from 'react-native';
import { isSet } from '../../api/answers';
import type { Patient, VitalSigns as Signs } from '../../api/medical';
import { DateInput } from '../../platform/dateInput';
import { TextInput } from '../../platform/textInput';
import { Field, fieldStyles, Labelled } from '../../ui/Field';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { Section } from '../../ui/Section';
import { useShape } from '../../ui/shape';
import { CommonStyles, longestWord, noOutline } from '../../ui/styles';
import { dayOf, shownDay } from './calendarDay';
import { DATES, SIGNS, type Sign } from './signTable';
import { type Mark, markOf, VitalSigns } from './VitalSigns';

interface Props {
  signs: Signs;
  gender: Patient['gender'];
}

export const VitalSignsTab = observer(function VitalSignsTab({ signs, gender }: Props) {
  // Made once per mount. It remembers which figures were typed, to show them as written; after
  // leaving the tab and coming back they appear in their usual form, while the values themselves
  // live on in signs.
  const [vital] = useState(() => new VitalSigns(signs));
  // A gender that is set closes the date fields. Dates already in the record are hidden by this,
  // not erased.
  const male = isSet(gender);
  return (
    <>
      <Section title="Signos Vitales">
        {SIGNS.map(({ field, and, label, icon, unit }) => (
          <View key={field} style={styles.row}>
            <Icon name={icon} color={Ink.soft} />
            <Text style={[styles.label, { flexBasis: longestWord(label, 15) }]}>{label}</Text>
            <View style={styles.entry}>
              <SignField vital={vital} sign={field} and={and} label={label} />
              <Text style={styles.unit}>{unit}</Text>
            </View>
          </View>
        ))}
      </Section>
      <Section title="Antecendentes Gineco-Obstretricios">
        <View style={[CommonStyles.columns, styles.inner]}>
          {DATES.map(({ field, label }) => (
            <View key={field} style={styles.date}>
              <Labelled label={label}>
                <View style={[fieldStyles.box, male && styles.closed]}>
                  <Icon name="calendar-heart" size={22} color={Ink.faint} />
                  {male ? (
                    <Text style={[CommonStyles.text, { color: Ink.faint }]}>No aplica</Text>
                  ) : (
                    <DateInput
                      label={label}
                      value={dayOf(signs[field])}
                      text={shownDay(signs[field]) || 'Seleccione una fecha'}
                      onPick={(day) => vital.setDate(field, day)}
                    />
                  )}
                </View>
              </Labelled>
            </View>
          ))}
        </View>
      </Section>
      <Section title="Síntomas">
        <View style={styles.inner}>
          <Field
            multiline
            numberOfLines={10}
            icon="clipboard-pulse-outline"
            placeholder="Síntomas"
            value={signs.symptom ?? ''}
            onChangeText={vital.setSymptom}
          />
        </View>
      </Section>
    </>
  );
});

/**
 * Typed as a Record over Mark, so a new mark does not compile until it has an icon, a color and a
 * word here.
 */
const MARKS: Record<Mark, { icon: IconName; color: string; says: string }> = {
  ok: { icon: 'check-circle', color: Palette.success, says: 'normal' },
  warning: { icon: 'alert', color: Palette.warning, says: 'advertencia' },
  alarm: { icon: 'alert-circle', color: Palette.danger, says: 'alarma' },
};

interface SignProps {
  vital: VitalSigns;
  sign: Sign;
  /**
   * A second measurement that shares the box, written after a slash.
   */
  and?: Sign;
  label: string;
}

const SignField = observer(function SignField({ vital, sign, and, label }: SignProps) {
  // Judges the first sign; for the systolic pressure markOf reads the diastolic one itself. So 118
  // / 76 is marked ok as a pair, and a change to either figure draws the mark anew. Undefined
  // means no icon and no spoken label.
  const found = markOf(sign, vital.signs);
  const mark = found && MARKS[found];
  // Follows from height and weight, so it is plain text and not an input. With 170 cm and 80 kg it
  // is about 27.7, a warning: the icon appears, but the border keeps its usual color.
  const computed = sign === 'body_mass';
  const { wide } = useShape();
  const [focused, setFocused] = useState(false);
  // Both figures of a pair share these handlers, so the box is highlighted whichever of them has
  // the focus. The focus color comes last in the style list and so covers the color of a mark.
  const figure = { vital, onFocus: () => setFocused(true), onBlur: () => setFocused(false) };
  return (
    <View
      style={[
        fieldStyles.box,
        styles.field,
        wide && styles.wideField,
        computed && styles.closed,
        // Somewhat more or less than usual is no alarm.
        mark && !(computed && found === 'warning') && { borderColor: mark.color },
        focused && { borderColor: Ink.soft },
      ]}
      aria-label={mark && `${label}: ${mark.says}`}
    >
      {computed ? (
        <Text style={[CommonStyles.text, CommonStyles.fill]}>{vital.text(sign)}</Text>
      ) : (
        <Figure {...figure} sign={sign} label={label} style={and && styles.first} />
      )}
      {and && (
        <>
          <Text style={CommonStyles.text}>/</Text>
          <Figure {...figure} sign={and} label={`${label}, segunda cifra`} />
        </>
      )}
      {mark && <Icon name={mark.icon} size={20} color={mark.color} />}
    </View>
  );
});

/**
 * The remaining props pass through Figure to the input, so a prop added here reaches it without
 * further work.
 */
interface FigureProps extends Pick<TextInputProps, 'onFocus' | 'onBlur' | 'style'> {
  vital: VitalSigns;
  sign: Sign;
  label: string;
}

/**
 * Holds no text itself: each keystroke goes to set(), and text() gives it back. A change to height
 * or weight also renews the body mass, which redraws its own field. The style passed in stands
 * last, so the first of a pair can align to the right, against the slash.
 */
const Figure = observer(function Figure({ vital, sign, label, style, ...focus }: FigureProps) {
  return (
    <TextInput
      {...focus}
      accessibilityLabel={label}
      inputMode="decimal"
      selectTextOnFocus
      value={vital.text(sign)}
      onChangeText={(text) => vital.set(sign, text)}
      style={[styles.figure, noOutline, style]}
    />
  );
});

/**
 * The automatic left margin of entry pushes figures and units to the right edge, and the minimum
 * width of unit keeps the boxes aligned when units are short.
 */
const styles = StyleSheet.create({
  // Never three side by side.
  date: { flexGrow: 1, flexBasis: '40%', minWidth: 240 },
  row: {
    flexDirection: 'row',
    // In large letters the field stands below its label.
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    gap: 6,
    minHeight: 60,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 6, marginLeft: 'auto' },
  label: { flexGrow: 1, flexShrink: 1, fontSize: 16, color: Palette.primary_text },
  field: { width: 122, gap: 4, paddingHorizontal: 8 },
  wideField: { width: 260 },
  closed: { backgroundColor: Palette.light },
  first: { textAlign: 'right' },
  figure: { flex: 1, minWidth: 0, fontSize: 18, paddingVertical: 10, color: Palette.primary_text },
  unit: { minWidth: 40, fontSize: 13, color: Ink.faint },
  inner: { paddingHorizontal: 12, paddingTop: 12 },
});
