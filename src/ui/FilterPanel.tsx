/*
 * Slides a search dialog in over the screen and offers a pair of day fields to put in it. Neither
 * component keeps state: the values come in as props, and each change goes back through a callback
 * for the caller to store. "Cancelar" and the overlay share `onClose`, while "Buscar" calls
 * `onSearch` alone, so hiding the panel after a search is up to the caller.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from './Button';
import { DateField } from './DateField';
import { Overlay } from './Overlay';
import { Ink } from './palette';
import { useShape } from './shape';
import { CommonStyles, searchedList } from './styles';
import { WindowTitle } from './WindowTitle';

interface Props {
  visible: boolean;
  title?: string;
  onClose: () => void;
  onSearch: () => void;
  children: ReactNode;
}

/** Comes in from the right with what a list can be searched by. Put it last in the screen. */
export function FilterPanel({ visible, title = 'Buscar', onClose, onSearch, children }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  // A wide window gives two thirds of its width up to 480: 660 makes 440, 900 stops at 480.
  // Otherwise the panel takes 88 percent, so 400 makes 352.
  const { wide, width } = useShape();
  return (
    <Overlay visible={visible} side="right" onClose={onClose} closesOutside>
      <View
        style={[styles.panel, { paddingTop: top, width: wide ? Math.min(480, (width * 2) / 3) : width * 0.88 }]}
        role="dialog"
        aria-label={title}
      >
        <WindowTitle style={styles.title}>{title}</WindowTitle>
        <ScrollView {...searchedList} contentContainerStyle={styles.body}>
          {children}
        </ScrollView>
        <View style={[styles.buttons, { paddingBottom: 12 + bottom }]}>
          <Button label="Cancelar" kind="outline" color={Ink.faint} onPress={onClose} style={styles.button} />
          <Button label="Buscar" icon="magnify" onPress={onSearch} style={styles.button} />
        </View>
      </View>
    </Overlay>
  );
}

interface RangeProps {
  /**
   * Compared with `to` as text, so both need a form whose text order is day order, year first. An
   * empty one sets no limit.
   */
  from: string;
  to: string;
  /**
   * Gets both days in one call. With the 10th to the 12th, choosing the 20th as the first gives
   * the 20th twice.
   */
  onChange: (from: string, to: string) => void;
  labels?: [from: string, to: string];
}

/** Two days, the first never after the second: the one that was not touched follows. */
export const DateRange = ({ from, to, onChange, labels = ['Desde', 'Hasta'] }: RangeProps) => (
  <View style={CommonStyles.columns}>
    <View style={CommonStyles.column}>
      <DateField label={labels[0]} value={from} onChange={(day) => onChange(day, to && day > to ? day : to)} />
    </View>
    <View style={CommonStyles.column}>
      <DateField label={labels[1]} value={to} onChange={(day) => onChange(from && day < from ? day : from, day)} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  panel: { height: '100%', backgroundColor: 'white' },
  title: { fontSize: 20, fontWeight: 'bold', padding: 16, color: Ink.soft },
  body: { paddingHorizontal: 16, paddingBottom: 16 },
  // Large letters need the room.
  button: { flex: 1, paddingHorizontal: 8 },
  buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingTop: 12 },
});
