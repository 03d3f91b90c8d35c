import DateTimePicker, { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { Pressable, Text } from 'react-native';
import { isIOS } from './device';

export interface DateInputProps {
  label: string;
  /** Null while no date was chosen. */
  value: Date | null;
  withTime?: boolean;
  /** The chosen date in words, as the field shows it. */
  text: string;
  onPick: (date: Date) => void;
}

const ask = (value: Date, mode: 'date' | 'time', onPick: (date: Date) => void) =>
  DateTimePickerAndroid.open({ value, mode, is24Hour: false, onValueChange: (_event, date) => onPick(date) });

/** The device's own picker; Android asks for the day first and then for the time. */
export function DateInput({ label, value, withTime = false, text, onPick }: DateInputProps) {
  const start = value ?? new Date();
  // Its field can't be empty: it would show today as if somebody had chosen it.
  if (isIOS && value) {
    return (
      <DateTimePicker
        value={value}
        mode={withTime ? 'datetime' : 'date'}
        display="compact"
        locale="es-CR"
        onValueChange={(_event, date) => onPick(date)}
      />
    );
  }
  const open = () =>
    isIOS ? onPick(start) : ask(start, 'date', withTime ? (day) => ask(day, 'time', onPick) : onPick);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={open}
      style={{ flex: 1, paddingVertical: 12 }}
    >
      <Text style={{ fontSize: 17 }}>{text}</Text>
    </Pressable>
  );
}
