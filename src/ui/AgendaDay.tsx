/*
 * Draws one agenda row: a coloured column for the day and the caller's content beside it. Number
 * and weekday appear on the first row of a day alone; later rows keep the column blank, so that
 * the rows of a day read as one block. NothingOnDay is a row's content when there is just a
 * message to show.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { type DayRow, weekday } from '../core/calendar';
import { filled } from './contrast';
import { Icon } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles } from './styles';

interface Props extends Omit<DayRow<unknown>, 'item'> {
  /** Of the column with the days. */
  color?: string;
  children: ReactNode;
}

/** A row of an agenda, beside its day. */
export function AgendaDay({ day, first, color = Palette.footer, children }: Props) {
  // Surface and ink come as a pair, so that the letters suit whatever colour the caller gives.
  // Further down, `slice(8)` counts on a day written as year, month and day with two dashes: an
  // ending of "-07" gives "07", and Number makes it 7.
  const { surface, ink } = filled(color);
  return (
    <View style={[styles.row, first && styles.first]}>
      <View style={[styles.day, { backgroundColor: surface }]}>
        {first && (
          <>
            <Text style={[styles.number, { color: ink }]}>{Number(day.slice(8))}</Text>
            <Text style={[styles.weekday, { color: ink }]}>{weekday(day)}</Text>
          </>
        )}
      </View>
      {children}
    </View>
  );
}

interface NothingProps {
  text: string;
  icon?: 'calendar-check-outline' | 'alert-outline';
  onPress?: () => void;
}

/**
 * Without `onPress` it is disabled and not announced as a button, so it serves as plain text too.
 */
export const NothingOnDay = ({ text, icon = 'calendar-check-outline', onPress }: NothingProps) => (
  <Pressable
    accessibilityRole={onPress && 'button'}
    disabled={!onPress}
    onPress={onPress}
    style={({ pressed }) => [styles.nothing, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} color={Ink.faint} />
    <Text style={styles.text}>{text}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  first: { marginTop: 10 },
  day: { width: 62, alignItems: 'center', paddingTop: 10 },
  number: { fontSize: 28, fontWeight: 'bold' },
  weekday: { fontSize: 14 },
  nothing: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    minHeight: 76,
    backgroundColor: 'white',
    borderBottomWidth: 1,
    borderBottomColor: Palette.divider,
  },
  text: { fontSize: 15, color: Ink.faint, flexShrink: 1 },
});
