/*
 * Shows one moment as two boxes, its day and its time, and lets each be changed in a prompt of its
 * own. The value belongs to the parent: it is split by dayOf and timeOf, and pressing a box copies
 * both parts into a draft. The calendar and the clock change that draft alone. Confirming closes
 * the prompt and hands the one drafted part to onDay or onTime, so the parent has to join it to
 * the rest; cancelling hands over nothing.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { timeFormat } from '../../core/dates';
import { filled } from '../../ui/contrast';
import { fieldStyles, Labelled } from '../../ui/Field';
import { Icon, type IconName } from '../../ui/Icon';
import { MonthCalendar } from '../../ui/MonthCalendar';
import { Prompt } from '../../ui/Prompt';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { dayOf, timeOf } from './moment';

/**
 * The value has to be in the form "YYYY-MM-DD HH:MM:SS". One without its time part still works, as
 * timeOf then gives 00:00:00.
 */
interface Props {
  label: string;
  value: string;
  today: string;
  onDay: (day: string) => void;
  onTime: (time: string) => void;
}

/** A day and an hour, chosen in the app itself: the device's own pickers would think in its zone. */
export function MomentField({ label, value, today, onDay, onTime }: Props) {
  // Taken from the value at each render, so the boxes show what the parent holds and not the
  // draft. The day is turned round for display only: "2024-05-03" reads "03-05-2024".
  const day = dayOf(value);
  const time = timeOf(value);
  const [draft, setDraft] = useState({ day, time });
  const [open, setOpen] = useState<'day' | 'time'>();
  // The draft is filled anew before the prompt opens. Otherwise a choice that was cancelled would
  // come back: with the 3rd as value, picking the 10th, cancelling and opening again has to start
  // at the 3rd.
  const choose = (what: 'day' | 'time') => {
    setDraft({ day, time });
    setOpen(what);
  };
  const close = () => setOpen(undefined);
  // Built again at each render, so the function it is given reads the draft as it stands when the
  // button is pressed.
  const confirm = (set: () => void) => ({
    label: 'Confirmar',
    onPress: () => {
      close();
      set();
    },
  });
  const refuse = { label: 'Cancelar', onPress: close };
  return (
    <Labelled label={label} required>
      <View style={styles.boxes}>
        <Box
          label={`${label}: día`}
          icon="calendar-month-outline"
          text={day.split('-').reverse().join('-')}
          onPress={() => choose('day')}
        />
        <Box label={`${label}: hora`} icon="clock-outline" text={timeFormat(time)} onPress={() => choose('time')} />
      </View>
      <Prompt visible={open === 'day'} title={label} refuse={refuse} action={confirm(() => onDay(draft.day))}>
        <View style={styles.month}>
          <MonthCalendar date={draft.day} today={today} onSelect={(next) => setDraft({ day: next, time })} />
        </View>
      </Prompt>
      <Prompt visible={open === 'time'} title={label} refuse={refuse} action={confirm(() => onTime(draft.time))}>
        <Clock time={draft.time} onSelect={(next) => setDraft({ day, time: next })} />
      </Prompt>
    </Labelled>
  );
}

/**
 * The spoken label says which half this is, since the text shown is the bare day or hour.
 */
const Box = ({ label, icon, text, onPress }: { label: string; icon: IconName; text: string; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [fieldStyles.box, styles.box, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={22} color={Ink.faint} />
    <Text style={CommonStyles.text}>{text}</Text>
  </Pressable>
);

/**
 * Counted from 0 to 11, so that adding 12 for the afternoon gives the hour of a 24-hour clock. The
 * 0 is shown as 12.
 */
const HOURS = Array.from({ length: 12 }, (_, hour) => hour);
/**
 * Compared as text with the minutes. A time such as 10:20 marks none of them, and keeps its 20
 * minutes when only the hour is changed.
 */
const QUARTERS = ['00', '15', '30', '45'];
const two = (number: number) => String(number).padStart(2, '0');

/**
 * Takes and gives 24-hour text, though it shows two halves of twelve. "14:30:00" marks the 2 of PM
 * and :30; pressing the 12 of AM then gives "00:30:00", the 12 of PM "12:30:00". Seconds are
 * dropped, and each press writes 00 for them.
 */
const Clock = ({ time, onSelect }: { time: string; onSelect: (time: string) => void }) => {
  const [chosen, minutes] = time.split(':');
  return (
    <>
      {['AM', 'PM'].map((half, position) => (
        <View key={half} style={styles.half}>
          <Text style={styles.name}>{half}</Text>
          <View style={styles.grid}>
            {HOURS.map((hour) => {
              // Padded to two digits, as it is compared with the hour cut from the time: 7 in the
              // morning must be "07" to be found.
              const own = two(hour + 12 * position);
              return (
                <Piece
                  key={own}
                  text={String(hour || 12)}
                  label={`${hour || 12} ${half}`}
                  chosen={own === chosen}
                  onPress={() => onSelect(`${own}:${minutes}:00`)}
                />
              );
            })}
          </View>
        </View>
      ))}
      <View style={styles.half}>
        <Text style={styles.name}>Min</Text>
        <View style={styles.grid}>
          {QUARTERS.map((quarter) => (
            <Piece
              key={quarter}
              text={`:${quarter}`}
              label={`${quarter} minutos`}
              chosen={quarter === minutes}
              onPress={() => onSelect(`${chosen}:${quarter}:00`)}
            />
          ))}
        </View>
      </View>
    </>
  );
};

/**
 * The label tells apart what the text cannot: a "2" stands in both halves, but is spoken as "2 AM"
 * or "2 PM".
 */
interface PieceProps {
  text: string;
  label: string;
  chosen: boolean;
  onPress: () => void;
}

const Piece = ({ text, label, chosen, onPress }: PieceProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    aria-selected={chosen}
    onPress={onPress}
    style={({ pressed }) => [styles.piece, chosen && { backgroundColor: surface }, pressed && CommonStyles.pressed]}
  >
    <Text style={[CommonStyles.text, chosen && { color: ink, fontWeight: 'bold' }]}>{text}</Text>
  </Pressable>
);

/**
 * Worked out once, when the module loads. Piece stands above it but reads both colours only when
 * it is drawn, by which time they exist.
 */
const { surface, ink } = filled(Palette.main);

/**
 * Six pieces of 16% fill 96% of a line and a seventh would not fit, so twelve hours make two lines
 * of six. The four quarters grow to share one line.
 */
const styles = StyleSheet.create({
  // One below the other where enlarged letters leave no room for both.
  boxes: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  box: { flexGrow: 1 },
  month: { borderRadius: 10, overflow: 'hidden' },
  half: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingVertical: 6 },
  name: { width: 32, fontSize: 14, fontWeight: 'bold', color: Ink.faint },
  grid: { flex: 1, flexDirection: 'row', flexWrap: 'wrap' },
  piece: {
    flexBasis: '16%',
    flexGrow: 1,
    minHeight: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
  },
});
