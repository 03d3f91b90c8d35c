/*
 * Shows a date, with a time if wanted, and lets the platform's input pick another. The value
 * travels as text: it is parsed into a Date for the input, and the picked Date is written back as
 * text for `onChange`. Nothing is stored here, so the caller has to pass the new value in again.
 */
import { View } from 'react-native';
import { dateFormat, dateText } from '../core/dates';
import { DateInput } from '../platform/dateInput';
import { fieldStyles, Labelled } from './Field';
import { Icon } from './Icon';
import { Ink } from './palette';

interface Props {
  label: string;
  /** YYYY-MM-DD, followed by a blank and the time when the field has one. */
  value: string;
  /** Gives the value back in the same form, the time as H:mm. */
  onChange: (value: string) => void;
  withTime?: boolean;
  required?: boolean;
  error?: boolean | string;
}

/**
 * Reads the text as local time: "2024-03-05 7:30" gives 5 March 2024, 7:30. Empty or otherwise
 * unmatched text gives null.
 */
const parse = (text: string): Date | null => {
  const [, year, month, day, hour = 0, minute = 0] =
    /^(\d{4})-(\d{2})-(\d{2})(?: (\d{1,2}):(\d{2}))?/.exec(text)?.map(Number) ?? [];
  // Without a time the optional groups are undefined, which Number turns into NaN. The defaults
  // above don't replace NaN, so `|| 0` is what makes it midnight. Months count from 0 in a Date.
  return year ? new Date(year, month - 1, day, hour || 0, minute || 0) : null;
};

export function DateField({ label, value, onChange, withTime = false, required, error }: Props) {
  const [day, time = ''] = value.split(' ');
  const pick = (date: Date) => {
    // Only the minutes are padded: five past nine becomes "9:05".
    const minutes = String(date.getMinutes()).padStart(2, '0');
    onChange(withTime ? `${dateText(date)} ${date.getHours()}:${minutes}` : dateText(date));
  };
  return (
    <Labelled label={label} required={required} error={error}>
      <View style={fieldStyles.box}>
        <Icon name="calendar-month-outline" size={22} color={Ink.faint} />
        <DateInput
          label={label}
          value={parse(value)}
          withTime={withTime}
          text={value ? `${dateFormat(day)} ${withTime ? time : ''}`.trim() : 'Seleccione una fecha'}
          onPick={pick}
        />
      </View>
    </Labelled>
  );
}
