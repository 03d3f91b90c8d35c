import { type ReactNode, type Ref, useState } from 'react';
import { StyleSheet, Text, type TextInputProps, View } from 'react-native';
import { numericValue } from '../core/typed';
import { TextInput } from '../platform/textInput';
import { Icon, type IconName } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles, noOutline } from './styles';

interface LabelProps {
  label?: string;
  required?: boolean;
  /** A smaller text under the label. */
  note?: string;
  /** Marks the field; a text says what is wrong with it. */
  error?: boolean | string;
  children: ReactNode;
}

/** A label above, the field itself, and what is wrong with it below. */
export function Labelled({ label, required, note, error, children }: LabelProps) {
  return (
    <View style={styles.labelled}>
      {label && (
        <Text style={styles.label}>
          {required && <Text style={{ color: Palette.danger }}>* </Text>}
          {label}
        </Text>
      )}
      {note && <Text style={styles.note}>{note}</Text>}
      {children}
      {typeof error === 'string' && <Text style={styles.error}>{error}</Text>}
    </View>
  );
}

export interface FieldProps extends Omit<TextInputProps, 'style' | 'onChange'> {
  label?: string;
  required?: boolean;
  note?: string;
  error?: boolean | string;
  icon?: IconName;
  /** A text before what is typed, such as a currency's symbol. */
  prefix?: string;
  /** Read at arm's length, in the sun. */
  large?: boolean;
  ref?: Ref<TextInput>;
  /** A button at the beginning of the field. */
  before?: ReactNode;
  /** Buttons at the end of the field. */
  children?: ReactNode;
}

/** For an address: nothing is corrected or begins with a capital. */
export const emailInput = { inputMode: 'email', autoCapitalize: 'none', autoCorrect: false } as const;

export const newPassword = { secureTextEntry: true, autoCapitalize: 'none', autoComplete: 'new-password' } as const;

/** Come along with what is copied from a phone's contacts: they would be stored, and no number dials with them. */
const INVISIBLE = /[\u00ad\u061c\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;

export function Field({
  label,
  required,
  note,
  error,
  icon,
  prefix,
  before,
  children,
  multiline,
  large,
  editable = true,
  ...input
}: FieldProps) {
  const [focused, setFocused] = useState(false);
  return (
    <Labelled label={label} required={required} note={note} error={error}>
      <View
        style={[
          fieldStyles.box,
          multiline && styles.area,
          large && styles.largeBox,
          // In a restaurant the edition's own red would say that something is wrong.
          focused && { borderColor: Ink.soft },
          !!error && { borderColor: Palette.danger },
          !editable && { backgroundColor: Palette.light },
        ]}
      >
        {before}
        {icon && (
          <View style={multiline && styles.areaIcon}>
            <Icon name={icon} size={22} color={Ink.faint} />
          </View>
        )}
        {prefix && <Text style={CommonStyles.text}>{prefix}</Text>}
        <TextInput
          accessibilityLabel={label ?? input.placeholder}
          placeholderTextColor={Ink.faint}
          {...input}
          onChangeText={(text) => input.onChangeText?.(text.replace(INVISIBLE, ''))}
          editable={editable}
          multiline={multiline}
          style={[styles.input, multiline && styles.areaInput, large && !!input.value && styles.large]}
          onFocus={(event) => {
            setFocused(true);
            input.onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            input.onBlur?.(event);
          }}
        />
        {children}
      </View>
    </Labelled>
  );
}

/** Takes an amount or a quantity: a typed comma becomes the decimal point. */
export const AmountField = ({ onChangeText, ...props }: FieldProps) => (
  <Field inputMode="decimal" selectTextOnFocus {...props} onChangeText={(text) => onChangeText?.(numericValue(text))} />
);

export const fieldStyles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 48,
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
    paddingHorizontal: 12,
    backgroundColor: 'white',
  },
});

const styles = StyleSheet.create({
  labelled: { marginBottom: 14 },
  label: { fontSize: 15, fontWeight: '600', color: Ink.soft, marginBottom: 5 },
  note: { fontSize: 14, color: Ink.faint, marginTop: -3, marginBottom: 5 },
  error: { fontSize: 14, color: Ink.stop, marginTop: 4 },
  input: {
    flex: 1,
    minWidth: 0,
    fontSize: 17,
    paddingVertical: 10,
    color: Palette.primary_text,
    ...noOutline,
  },
  largeBox: { height: 52 },
  large: { fontSize: 24, fontWeight: 'bold', paddingVertical: 6 },
  area: { alignItems: 'flex-start' },
  areaIcon: { paddingTop: 10 },
  areaInput: { minHeight: 90, textAlignVertical: 'top' },
});
