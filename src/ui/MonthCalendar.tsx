/*
 * Draws a month or a single week as rows of days to tap, with a mark under each day. Two dates are
 * kept apart: the chosen one belongs to the caller, while the one that decides which page is drawn
 * is state in here, moved by the arrows and set back whenever the caller's date changes. Days are
 * YYYY-MM-DD strings throughout, so plain string comparison puts them in order of time. The
 * variant for agendas picks between week and month by how the device is held.
 */
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { addDays, addMonths, MONTHS, monthOf, SHORT_DAYS, weekOf } from '../core/calendar';
import { getDate } from '../core/dates';
import { Icon } from './Icon';
import { Palette } from './palette';
import { useShape } from './shape';
import { spoken } from './spoken';
import { CommonStyles } from './styles';

interface Props {
  /** The chosen day, YYYY-MM-DD. */
  date: string;
  /**
   * The tap changes nothing in here: the new day is highlighted only once the caller hands it back
   * as `date`.
   */
  onSelect: (date: string) => void;
  /** Days with something on them have a dot; a number tells how much it is, and null that nobody knows. */
  marked?: (date: string) => boolean | number | null;
  /** Where it is not the device's own. */
  today?: string;
  /** No day after it can be chosen. */
  last?: string;
  /** Shows one week until it is unfolded; else always the whole month. */
  folds?: boolean;
}

/** Chooses a day. Turning the pages only looks around: nothing is asked for until a day is tapped. */
export function MonthCalendar({ date, onSelect, marked, today = getDate(), last = '9999', folds = false }: Props) {
  // Any day of the page will do; the week or month around it is what gets drawn.
  const [shown, setShown] = useState(date);
  const [unfolded, setUnfolded] = useState(!folds);
  // A tap on a grey day of the neighbouring month thus turns the page to that month, as soon as
  // the caller passes the day back.
  useEffect(() => setShown(date), [date]);
  // `unfolded` takes `folds` into account only at the first render, so a calendar that can't fold
  // is whole whatever the state says.
  const whole = unfolded || !folds;
  // Steps by months or by 7 days, whichever is drawn, and stops at `last`: from 2024-05-20 one
  // week on would be 2024-05-27, but with a `last` of 2024-05-24 the page stands at that day. The
  // default '9999' sorts after every day of an earlier year, so it limits nothing.
  const turn = (pages: number) => {
    const next = whole ? addMonths(shown, pages) : addDays(shown, 7 * pages);
    setShown(next < last ? next : last);
  };
  // The month counts from 1 and MONTHS from 0: '2024-03-09' gives 2024 and 3, and its name is
  // MONTHS[2].
  const [year, month] = shown.split('-').map(Number);
  return (
    <View style={styles.calendar}>
      <View style={CommonStyles.spread}>
        <Turn label="Anterior" icon="chevron-left" onPress={() => turn(-1)} />
        <Text style={styles.title}>
          {MONTHS[month - 1]} {year}
        </Text>
        <Turn label="Siguiente" icon="chevron-right" onPress={() => turn(1)} />
      </View>
      <View style={CommonStyles.row}>
        {[...SHORT_DAYS.slice(1), SHORT_DAYS[0]].map((name) => (
          <Text key={name} style={styles.name}>
            {name}
          </Text>
        ))}
      </View>
      {(whole ? monthOf(shown) : [weekOf(shown)]).map((week) => (
        <View key={week[0]} style={CommonStyles.row}>
          {week.map((day) => (
            <Pressable
              key={day}
              accessibilityRole="button"
              accessibilityLabel={spoken(dayName(day), noteOf(marked?.(day)))}
              aria-selected={day === date}
              disabled={day > last}
              onPress={() => onSelect(day)}
              style={({ pressed }) => [
                styles.day,
                day > last && CommonStyles.disabled,
                pressed && CommonStyles.pressed,
              ]}
            >
              <View style={[styles.circle, day === date && styles.chosen]}>
                <Text
                  style={[
                    styles.number,
                    !day.startsWith(shown.slice(0, 7)) && styles.outside,
                    day === today && styles.today,
                    day === date && styles.chosenNumber,
                  ]}
                >
                  {Number(day.slice(8))}
                </Text>
              </View>
              <Mark of={marked?.(day)} />
            </Pressable>
          ))}
        </View>
      ))}
      {folds && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={unfolded ? 'Ver la semana' : 'Ver el mes'}
          onPress={() => setUnfolded(!unfolded)}
          style={({ pressed }) => [styles.knob, pressed && CommonStyles.pressed]}
        >
          <Icon name={unfolded ? 'chevron-up' : 'chevron-down'} size={28} color="white" />
        </Pressable>
      )}
    </View>
  );
}

/**
 * Cuts the day and month out of the string, so no Date and no time zone can shift them; Number
 * also drops the leading zero, '09' becoming 9.
 */
const dayName = (day: string): string => `${Number(day.slice(8))} de ${MONTHS[Number(day.slice(5, 7)) - 1]}`;

/** What its mark says. */
const noteOf = (mark?: boolean | number | null) => (mark === true ? 'ocupado' : mark);

/**
 * A number is written out, 0 included. For null the text stays empty but keeps its minimum height,
 * and for false or undefined the dot is there without a colour, so the circles above don't move
 * when marks arrive.
 */
const Mark = ({ of: mark }: { of?: boolean | number | null }) =>
  typeof mark === 'number' || mark === null ? (
    <Text style={styles.count}>{mark}</Text>
  ) : (
    <View style={[styles.dot, mark && styles.marked]} />
  );

/** Over an agenda, one week until it is unfolded; held sideways, a phone is not as high as a month. */
export function AgendaCalendar(props: Omit<Props, 'folds'>) {
  // The key changes when the device is turned, which builds the calendar anew: `unfolded` starts
  // afresh from `folds`, and a page that was turned to goes back to the chosen day.
  const { landscape } = useShape();
  const month = <MonthCalendar key={String(landscape)} {...props} folds={!landscape} />;
  return landscape ? <ScrollView style={styles.beside}>{month}</ScrollView> : month;
}

interface TurnProps {
  /**
   * Only for screen readers, as the button shows nothing but its icon.
   */
  label: string;
  icon: 'chevron-left' | 'chevron-right';
  onPress: () => void;
}

const Turn = ({ label, icon, onPress }: TurnProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.turn, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={30} color="white" />
  </Pressable>
);

/**
 * Both `name` and `day` share out the width with flex 1, which keeps the headings above their
 * columns.
 */
const styles = StyleSheet.create({
  calendar: { backgroundColor: Palette.footer, paddingHorizontal: 8, paddingBottom: 4 },
  title: { color: 'white', fontSize: 18, fontWeight: 'bold' },
  turn: { width: 56, height: 48, alignItems: 'center', justifyContent: 'center' },
  name: { flex: 1, textAlign: 'center', color: 'white', fontSize: 13 },
  day: { flex: 1, alignItems: 'center', minHeight: 48, justifyContent: 'center' },
  circle: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  chosen: { backgroundColor: 'white' },
  number: { color: 'white', fontSize: 17 },
  outside: { color: '#a8a8a8' },
  today: { fontWeight: 'bold', textDecorationLine: 'underline' },
  chosenNumber: { color: Palette.footer, fontWeight: 'bold' },
  dot: { width: 6, height: 6, borderRadius: 3 },
  marked: { backgroundColor: 'white' },
  count: { color: 'white', fontSize: 12, lineHeight: 14, minHeight: 14, fontWeight: '600' },
  beside: { width: 360, flexGrow: 0, backgroundColor: Palette.footer },
  knob: { alignItems: 'center', minHeight: 44, justifyContent: 'center' },
});
