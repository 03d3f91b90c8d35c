/*
 * Shows the readings done and the houses still pending as two tabs of one scrolling list, with the
 * caller's header and the tab strip above the rows. The outer component measures itself and the
 * strip, so that a tab or the search field in use can be brought to the top of the view, and it
 * scrolls back to the start when a house is chosen. Pending rows are given a position instead of a
 * row and look their house up themselves, which lets the first ones answer a search before the
 * list does. Presses go back to the form or the MeterReading.
 */
import { compareStructural, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { memo, type ReactElement, type RefObject, useEffect, useRef, useState } from 'react';
import { FlatList, type LayoutChangeEvent, StyleSheet, Text, View } from 'react-native';
import { Avatar } from '../../ui/Avatar';
import { EmptyState } from '../../ui/EmptyState';
import { Icon, type IconName } from '../../ui/Icon';
import { Legend } from '../../ui/Legend';
import { ListRow } from '../../ui/ListRow';
import { late } from '../../ui/late';
import { MoreButton } from '../../ui/MoreButton';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { SearchField } from '../../ui/SearchField';
import { CommonStyles, searchedList } from '../../ui/styles';
import { TabStrip } from '../../ui/TabStrip';
import type { Houses } from './Houses';
import type { MeterReading } from './MeterReading';
import { type CustomerRow, type ReadingRow, Sync } from './store';

/** The state of a reading, in the order of the legend. */
const STATES: { is_sync: number; icon: IconName; color: string; text: string }[] = [
  { is_sync: Sync.WAITS, icon: 'check', color: Ink.faint, text: 'Registrado pero no guardado' },
  { is_sync: Sync.REFUSED, icon: 'close', color: Ink.stop, text: 'Error al guardar' },
  { is_sync: Sync.SAVED, icon: 'check', color: Ink.go, text: 'Guardó correctamente' },
  { is_sync: Sync.EXISTS, icon: 'check-all', color: '#9a5b00', text: 'Ya había sido registrado' },
  { is_sync: Sync.ZERO, icon: 'refresh', color: '#0b63b0', text: 'Monto en 0, verificar medición' },
];

/**
 * The order is tied to tab_index: 0 is tested for the readings done, 1 for the pending houses and
 * their search field.
 */
const TABS = [
  { icon: 'clipboard-check-outline', title: 'REGISTROS REALIZADOS' },
  { icon: 'clipboard-clock-outline', title: 'REGISTROS PENDIENTES' },
] as const;

interface Props {
  reading: MeterReading;
  /** Above the lists, and scrolled away with them. */
  header?: ReactElement;
}

/** The houses that were read, and those that are still to be read. */
export const MeterLists = ({ reading, header }: Props) => {
  // The form is a fixed field of the MeterReading, so it can be read here without an observer;
  // what changes is read in Choice, Rows and the reaction below.
  const { form } = reading;
  const list = useRef<FlatList>(null);
  const [height, setHeight] = useState(0);
  // Where the tab strip starts within the list's content, 0 when nothing stands above it. With the
  // strip at 300 and a view of 600 the content is at least 900 high, so offset 300 can be reached
  // even without a single row.
  const [top, setTop] = useState(0);
  // Offset 0 brings the form into view, top brings up the tabs. The reaction below skips id 0,
  // which a cleared form has, so the list stays where it is after a save.
  const scroll = (offset: number) => list.current?.scrollToOffset({ offset, animated: false });
  // The form is at the top of it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list stays the same
  useEffect(
    () =>
      reaction(
        () => form.client.id,
        (id) => id && scroll(0),
      ),
    [form],
  );
  return (
    <View style={CommonStyles.fill} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      <Rows
        list={list}
        reading={reading}
        // However few rows there are, they can be brought above a keyboard.
        minHeight={top + height}
        header={
          <>
            {header}
            <Choice
              reading={reading}
              onPlace={({ nativeEvent }) => setTop(nativeEvent.layout.y)}
              onUse={() => scroll(top)}
            />
          </>
        }
      />
    </View>
  );
};

interface ChoiceProps {
  reading: MeterReading;
  /**
   * Called again when the strip moves, for instance because the form above it has grown, so the
   * offset to scroll to stays current.
   */
  onPlace: (event: LayoutChangeEvent) => void;
  onUse: () => void;
}

const Choice = observer(function Choice({ reading, onPlace, onUse }: ChoiceProps) {
  // The scroll may come before the new rows are drawn. The minimum height of the content holds for
  // both tabs, so the offset stays valid even when a long list gives way to an empty one.
  const select = (index: number) => {
    reading.selectTab(index);
    onUse();
  };
  return (
    <View onLayout={onPlace}>
      <View style={styles.tabs}>
        <View style={CommonStyles.fill}>
          <TabStrip index={reading.tab_index} data={TABS} onSelect={select} />
        </View>
        <Legend label="Estados de las lecturas" icon="help-circle" color="white" entries={STATES} />
      </View>
      {reading.tab_index === 1 && <SearchField list={reading.customers} onFocus={onUse} />}
    </View>
  );
});

interface RowsProps {
  list: RefObject<FlatList | null>;
  reading: MeterReading;
  minHeight: number;
  header: ReactElement;
}

/**
 * The key and the component of a row both hang on this test, so a customer's row must not get a
 * field of this name.
 */
const isReading = (row: ReadingRow | CustomerRow): row is ReadingRow => 'is_sync' in row;

/** A letter of a search changes what the rows in sight say; the list itself follows once that is painted. */
const Rows = late(function Rows({ list, reading, minHeight, header }: RowsProps) {
  const { tab_index, register_measurement, customers, form } = reading;
  const done = tab_index === 0;
  // Pending rows are keyed by position, so a search keeps the drawn cells and changes what they
  // say; readings are keyed by their id. A window of 3 is the visible part and one length of it on
  // either side.
  return (
    <FlatList<ReadingRow | CustomerRow>
      ref={list}
      {...searchedList}
      testID="houses"
      data={done ? register_measurement : customers.rows}
      keyExtractor={(row, position) => (isReading(row) ? `reading ${row.id}` : String(position))}
      renderItem={({ item, index }) => {
        if (isReading(item)) return <Reading row={item} reading={reading} />;
        // As the key is the position, a cell stays on its side of FIRST and keeps its component:
        // positions 0 to 3 follow a search at once, those from 4 on later.
        const Row = index < FIRST ? House : LaterHouse;
        return <Row list={customers} position={index} onPress={form.selectCustomer} />;
      }}
      initialNumToRender={8}
      // Who scrolls finds all rows drawn; a letter has only to wait for those near by.
      windowSize={customers.typing ? 3 : undefined}
      ListHeaderComponent={header}
      ListEmptyComponent={
        <EmptyState
          icon="clipboard-text-outline"
          text={done ? 'No hay registros realizados' : 'No hay registros pendientes'}
        />
      }
      ListFooterComponent={<MoreButton visible={!done && customers.more} loading={false} onPress={customers.next} />}
      contentContainerStyle={[styles.rows, { minHeight }]}
    />
  );
});

/** Every save reads the lists anew, and most of their rows are as they were. */
const sameRow = (one: { row: object }, other: { row: object }) => compareStructural(one.row, other.row);

/**
 * Only the contents of the row are compared, not the reading prop, so the menu relies on the
 * MeterReading staying the same one while the row is mounted.
 */
const Reading = memo(function Reading({ row, reading }: { row: ReadingRow; reading: MeterReading }) {
  // A state that isn't listed gets the icon and label of the first entry.
  const { icon, color, text } = STATES.find(({ is_sync }) => is_sync === row.is_sync) ?? STATES[0];
  const name = `Abonado: ${row.customer_name ?? ''}`;
  return (
    <ListRow
      name={name}
      notes={[
        `Zona: ${row.zone_name ?? ''}`,
        `Medidor #${row.meter_number}`,
        `Fecha: ${row.date}`,
        `Medida: ${row.measure} m³`,
      ]}
      // At the end of the row the round button could lie over them.
      picture={
        <View style={styles.start}>
          <View style={[styles.state, { borderColor: color }]} role="img" aria-label={text}>
            <Icon name={icon} size={22} color={color} />
          </View>
          <RowMenu
            title={name}
            entries={[
              { label: 'Editar', icon: 'pencil', onPress: () => reading.edit(row) },
              { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void reading.deleteMeasure(row) },
            ]}
          />
        </View>
      }
      style={styles.white}
    />
  );
}, sameRow);

interface HouseProps {
  list: Houses;
  /**
   * An index into the current rows of the Houses, which during a search can be ahead of the data
   * the FlatList was last given.
   */
  position: number;
  onPress: (row: CustomerRow) => void;
}

/** So many are in sight above a keyboard. */
const FIRST = 4;

const drawHouse = ({ list, position, onPress }: HouseProps) => {
  // Looked up while drawing, so that the component around it notices new rows. When a search
  // shrinks 50 rows to 3, position 3 finds nothing and draws null until the list drops its cell.
  const row = list.rows?.[position];
  return row ? <Pending row={row} onPress={onPress} /> : null;
};

const House = observer(drawHouse);
const LaterHouse = late(drawHouse);

/**
 * Drawn again when the row is another object. Houses hands on the same objects unless an earlier
 * round's reading has to be merged in, and selectCustomer is bound once, so a letter that leaves
 * the same house at this position usually doesn't redraw it.
 */
const Pending = memo(function Pending({ row, onPress }: { row: CustomerRow; onPress: (row: CustomerRow) => void }) {
  return (
    <ListRow
      name={row.name ?? ''}
      picture={<Avatar folder="" file={null} name={row.name ?? ''} size={48} round />}
      notes={[
        `Medidor: ${row.meter_number ?? ''}`,
        row.last_measurement_date ? (
          `Ultima medición: ${row.last_measurement_date}`
        ) : (
          <Text key="none">
            Ultima medición: <Text style={{ color: Ink.stop }}>No posee fecha de medición</Text>
          </Text>
        ),
      ]}
      onPress={() => onPress(row)}
      style={styles.white}
    />
  );
});

const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', alignItems: 'center', backgroundColor: Palette.footer },
  rows: { flexGrow: 1, paddingBottom: 100 },
  start: { alignItems: 'center', gap: 4 },
  white: { backgroundColor: 'white' },
  state: { width: 36, height: 36, borderWidth: 1.5, borderRadius: 5, alignItems: 'center', justifyContent: 'center' },
});
