/*
 * Draws the inside of a table's card: a coloured head with picture, name and buttons, and below it
 * the seats, the waiter, the client and the total. It keeps no state and loads nothing; the row
 * comes in as a prop, and taps on the name or the pencil go back through callbacks. The text for
 * screen readers is built apart from the card, so that a surrounding element can speak the same
 * state as the name button does.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { decimal, isSet, whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { RestaurantTable } from '../../api/table';
import type { Money } from '../../sale/Money';
import { tableName } from '../../sale/tableName';
import { Icon } from '../../ui/Icon';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { spoken } from '../../ui/spoken';
import { CommonStyles, linesFor } from '../../ui/styles';

/** What a screen reader says of it. */
export const stateOf = (table: RestaurantTable, money: Money): string =>
  isSet(table.has_order) ? `Ocupada, ${money.show(decimal(table.total))}` : 'Disponible';

interface Props {
  table: RestaurantTable;
  money: Money;
  /**
   * Called by the name button alone. A tap elsewhere on the card is for whoever wraps it to
   * handle.
   */
  onSelect: () => void;
  /** Only an occupied table can have a passing name; left out while products wait for a table. */
  onRename?: () => void;
  /** Beside the name. */
  corner?: ReactNode;
}

/** Who sits at a table, who serves it, and what it comes to. */
export const TableCard = observer(function TableCard({ table, money, onSelect, onRename, corner }: Props) {
  // One flag decides the colour of the head, the pencil, the stamp and which details are filled
  // in. A free table shows a total of 0 and no waiter or client, whatever its row still carries.
  const occupied = isSet(table.has_order);
  // Used only to choose the word: 1 gives "persona", 4 gives "personas". The number shown is the
  // field as it came.
  const seats = whole(table.fields);
  // Beside its buttons the name needs the room.
  const { tablet } = useShape();
  // A fragment, so frame, margin and rounded corners belong to the caller. The picture gives way
  // only on a narrower screen with a corner; a corner of false counts as none, so the picture
  // stays. The stamp lies over the details and lets touches through, so a tap on it still reaches
  // what is underneath.
  return (
    <>
      <View style={[CommonStyles.row, styles.top, { backgroundColor: occupied ? '#FFECB3' : '#C8E6C9' }]}>
        {(tablet || !corner) && (
          <Picture
            folder={UploadPaths.TABLE_URL}
            file={table.photo_url}
            fallback="table-furniture"
            size={44}
            style={styles.picture}
          />
        )}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={spoken(tableName(table), stateOf(table, money))}
          onPress={onSelect}
          style={({ pressed }) => [styles.name, pressed && CommonStyles.pressed]}
        >
          <Text style={styles.nameText} numberOfLines={2}>
            {tableName(table)}
          </Text>
        </Pressable>
        {occupied && onRename && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`Editar nombre de ${tableName(table)}`}
            onPress={onRename}
            style={({ pressed }) => [styles.pencil, pressed && CommonStyles.pressed]}
          >
            <Icon name="pencil" color="#9a6200" />
          </Pressable>
        )}
        {corner}
      </View>
      <View style={styles.details}>
        <Detail label="Capacidad: " value={`${table.fields} ${seats === 1 ? 'persona' : 'personas'}`} />
        <Detail label="Salonero: " value={occupied ? table.seller_name : ''} />
        <Detail label="Cliente: " value={occupied ? table.client_name : ''} missing={occupied ? 'No definido' : ''} />
        <Text style={styles.total}>
          Total:{' '}
          <Text style={occupied ? styles.amount : styles.nothing}>
            {money.show(occupied ? decimal(table.total) : 0)}
          </Text>
        </Text>
        {!occupied && (
          <View style={styles.stampBox} pointerEvents="none">
            <Text style={styles.stamp}>DISPONIBLE</Text>
          </View>
        )}
      </View>
    </>
  );
});

/**
 * Null, an empty string and mere spaces all count as no value, and then the missing text stands in
 * the stop colour. An occupied table without a client thus reads "No definido", while a missing
 * waiter leaves only the label, since no such text is passed for it.
 */
const Detail = ({ label, value, missing }: { label: string; value: string | null; missing?: string }) => (
  <Text style={styles.label} numberOfLines={linesFor(1)}>
    {label}
    {value?.trim() ? <Text style={styles.value}>{value}</Text> : <Text style={styles.missing}>{missing}</Text>}
  </Text>
);

/**
 * Nested texts inherit from the text around them, so value, missing and nothing must set the
 * weight back to normal under a bold label or total. The stamp's box is positioned absolutely and
 * takes no room: free and occupied cards keep the same layout.
 */
const styles = StyleSheet.create({
  top: { gap: 8, padding: 8 },
  picture: { borderRadius: 5 },
  name: {
    flex: 1,
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: 'rgba(0, 0, 0, 0.25)',
    borderRadius: 8,
    backgroundColor: 'rgba(255, 255, 255, 0.5)',
  },
  nameText: { fontSize: 16, fontWeight: '600', color: 'black' },
  pencil: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  details: { paddingHorizontal: 12, paddingVertical: 8, gap: 2, backgroundColor: 'white' },
  label: { fontSize: 15, fontWeight: 'bold', color: Ink.soft },
  value: { fontWeight: 'normal', color: Ink.faint },
  missing: { fontWeight: 'normal', color: Ink.stop },
  total: { fontSize: 16, fontWeight: 'bold', textAlign: 'right' },
  amount: { color: Ink.go },
  nothing: { fontWeight: 'normal', color: Ink.faint },
  stampBox: { position: 'absolute', left: 0, right: 0, top: 22, alignItems: 'center' },
  stamp: {
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderWidth: 2,
    borderRadius: 5,
    borderColor: Palette.success,
    color: Ink.go,
    fontSize: 17,
    fontWeight: 'bold',
    opacity: 0.4,
    transform: [{ rotate: '-20deg' }],
  },
});
