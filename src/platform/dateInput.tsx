/*
 * Shows a date as a field and hands a new one to onPick, by a different path for each case. On iOS
 * a field with a value is the compact picker itself, and its changes go straight to onPick. On iOS
 * without a value, a tap opens a sheet whose spinner keeps the date to itself until it is
 * confirmed. On Android a tap opens the system's dialogs. The field keeps no date of its own: what
 * it shows comes back through value and text.
 */
import DateTimePicker, { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useState } from 'react';
import { Modal, Pressable, StyleSheet, Text, View } from 'react-native';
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
  DateTimePickerAndroid.open({
    value,
    mode,
    is24Hour: false,
    positiveButton: { label: 'Confirmar' },
    negativeButton: { label: 'Cancelar' },
    onValueChange: (_event, date) => onPick(date),
  });

interface FirstDateProps {
  withTime: boolean;
  onPick: (date: Date) => void;
  onClose: () => void;
}

/** Turns until the day is right: what it shows at first is nobody's choice yet. */
function FirstDate({ withTime, onPick, onClose }: FirstDateProps) {
  // The sheet is mounted anew at each opening, so it starts from the present moment and not from
  // what was turned and then cancelled.
  const [date, setDate] = useState(() => new Date());
  const confirm = () => {
    onPick(date);
    onClose();
  };
  return (
    <Modal transparent animationType="slide" supportedOrientations={['portrait', 'landscape']} onRequestClose={onClose}>
      <Pressable style={styles.outside} onPress={onClose} />
      <View style={styles.sheet}>
        <DateTimePicker
          value={date}
          mode={withTime ? 'datetime' : 'date'}
          display="spinner"
          locale="es-CR"
          onValueChange={(_event, day) => setDate(day)}
        />
        <View style={styles.buttons}>
          <Pressable accessibilityRole="button" style={styles.button} onPress={onClose}>
            <Text style={styles.cancel}>Cancelar</Text>
          </Pressable>
          <Pressable accessibilityRole="button" style={styles.button} onPress={confirm}>
            <Text style={styles.confirm}>Confirmar</Text>
          </Pressable>
        </View>
      </View>
    </Modal>
  );
}

/** The device's own picker; Android asks for the day first and then for the time. */
export function DateInput({ label, value, withTime = false, text, onPick }: DateInputProps) {
  const [choosing, setChoosing] = useState(false);
  // Only the Android dialog starts here; without a value it opens at the present moment.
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
  // With a time, the date from the day dialog is the starting value of the time dialog, so 5 March
  // and then 2:30 p.m. reach onPick as one date. A day whose time is never confirmed picks
  // nothing.
  const open = () =>
    isIOS ? setChoosing(true) : ask(start, 'date', withTime ? (day) => ask(day, 'time', onPick) : onPick);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}: ${text}`}
      onPress={open}
      style={{ flex: 1, paddingVertical: 12 }}
    >
      <Text style={{ fontSize: 17 }}>{text}</Text>
      {choosing && <FirstDate withTime={withTime} onPick={onPick} onClose={() => setChoosing(false)} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  outside: { flex: 1, backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  sheet: { paddingBottom: 24, backgroundColor: 'white' },
  buttons: { flexDirection: 'row' },
  button: { flex: 1, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  cancel: { fontSize: 17, color: '#555' },
  confirm: { fontSize: 17, fontWeight: 'bold' },
});
