/*
 * Lists the tables as cards, with a column of rooms at the left when there are several to choose
 * from. Rows, rooms and the filter for occupied tables are read from the shared lists of the
 * restaurant, so a refresh or a toggle redraws without any state kept here. Choosing a room starts
 * the list anew, and the button at the foot fetches the next page. Selecting, renaming and
 * cancelling an order are handed to the restaurant.
 */
import { observer } from 'mobx-react-lite';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import type { RestaurantTable } from '../../api/table';
import { getPermission } from '../../core/session';
import type { Sale } from '../../sale/Sale';
import { tableName } from '../../sale/tableName';
import { EmptyState } from '../../ui/EmptyState';
import { Icon } from '../../ui/Icon';
import { LoadingOrFailed } from '../../ui/ListView';
import { MoreButton } from '../../ui/MoreButton';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { spoken } from '../../ui/spoken';
import { CommonStyles, searchedList } from '../../ui/styles';
import type { Restaurant } from '../Restaurant';
import { stateOf, TableCard } from './TableCard';

interface Props {
  restaurant: Restaurant;
  /**
   * Needed here only for its money, which formats the totals.
   */
  sale: Sale;
}

/** The tables one under the other, beside their rooms. */
export const TableList = observer(function TableList({ restaurant, sale }: Props) {
  const { lists } = restaurant;
  // The rows to draw come from tableRows, where each id stands once; the list uses the id as key,
  // and a row that slid onto the next page would otherwise appear twice. The paged list itself is
  // still needed for its failure, its loading state and its further pages.
  const { tables, tableRows, showsUsed } = lists;
  const { tablet } = useShape();
  // "Todas" and one room are the same tables.
  const rooms = (lists.lounges?.length ?? 0) > 2;
  // The count is also the key of the list: a FlatList cannot change its number of columns while
  // mounted, so a change between one and two has to build a new one.
  const columns = tablet ? 2 : 1;
  // Rows that are still null mean loading or failed, not empty. The empty message looks at the
  // rows before the filter: if 15 loaded tables are all occupied and hidden, nothing claims that
  // there are none, and the button for more stays available. Beside the rooms the list takes three
  // quarters of the width on a tablet and two thirds otherwise.
  return (
    <View style={styles.body}>
      {rooms && <Rooms restaurant={restaurant} />}
      <View style={{ flex: tablet ? 3 : 2 }}>
        {!tableRows ? (
          <LoadingOrFailed failed={tables.failed} onRetry={tables.restart} />
        ) : (
          <FlatList
            {...searchedList}
            key={columns}
            numColumns={columns}
            data={tableRows.filter(({ has_order }) => showsUsed || !isSet(has_order))}
            keyExtractor={({ id }) => String(id)}
            initialNumToRender={8}
            windowSize={5}
            contentContainerStyle={styles.rows}
            ListEmptyComponent={
              tableRows.length === 0 ? <EmptyState icon="table-furniture" text="No hay mesas para mostrar" /> : null
            }
            ListFooterComponent={
              <MoreButton visible={tables.more} loading={tables.loading} onPress={() => void tables.next()} />
            }
            renderItem={({ item }) => <Card table={item} restaurant={restaurant} sale={sale} />}
          />
        )}
      </View>
    </View>
  );
});

const Card = observer(function Card({ table, restaurant, sale }: Props & { table: RestaurantTable }) {
  // Shared by the whole card and the name button inside it, so both do the same.
  const select = () => void restaurant.selectTable(table);
  const handled = restaurant.isHandled(table);
  // The innermost pressable takes the touch, so the pencil and the cross do not select the table
  // as well. The corner becomes false for a free table or without the permission, and the card
  // then keeps its picture. While products wait for a table no rename is passed, which hides the
  // pencil.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken(`Seleccionar ${tableName(table)}`, stateOf(table, sale.money))}
      aria-selected={handled}
      onPress={select}
      style={({ pressed }) => [styles.card, handled && styles.handled, pressed && CommonStyles.pressed]}
    >
      <TableCard
        table={table}
        money={sale.money}
        onSelect={select}
        onRename={restaurant.assigning ? undefined : () => void restaurant.rename(table)}
        corner={
          isSet(table.has_order) &&
          getPermission('deleterestorderstotable') && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`Anular orden de ${tableName(table)}`}
              onPress={() => void restaurant.remove('¿Esta seguro de eliminar la orden?', table.order_id)}
              style={({ pressed }) => [styles.remove, pressed && CommonStyles.pressed]}
            >
              <Icon name="close" color="white" />
            </Pressable>
          )
        }
      />
    </Pressable>
  );
});

/**
 * Mounted from three entries on: "Todas" and at least two rooms.
 */
const Rooms = observer(function Rooms({ restaurant }: { restaurant: Restaurant }) {
  // The function can be taken off its object because the store binds its actions. It expects a
  // position in lounges, not an id, and does nothing for the position already chosen.
  const { lounges, loungeIndex, selectLounge } = restaurant.lists;
  // Choosing a room leaves the data as it was, so extraData tells the list that its rows depend on
  // the chosen position too.
  return (
    <View style={styles.rooms}>
      <Text style={styles.roomsTitle}>SALONES</Text>
      <FlatList
        data={lounges}
        extraData={loungeIndex}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item, index }) => (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={item.name}
            aria-selected={index === loungeIndex}
            onPress={() => selectLounge(index)}
            style={({ pressed }) => [
              styles.room,
              index === loungeIndex && styles.chosen,
              pressed && CommonStyles.pressed,
            ]}
          >
            <Text style={[styles.roomName, index === loungeIndex && styles.chosenName]} numberOfLines={2}>
              {item.name}
            </Text>
          </Pressable>
        )}
      />
    </View>
  );
});

/**
 * Cards and rooms have their borders at full width from the start, in white; being handled or
 * chosen changes only the colour, so nothing shifts. The hidden overflow keeps the coloured head
 * within the rounded corners.
 */
const styles = StyleSheet.create({
  body: { flex: 1, flexDirection: 'row', backgroundColor: Palette.background },
  rows: { flexGrow: 1, padding: 4 },
  card: { flex: 1, margin: 4, borderWidth: 3, borderColor: 'white', borderRadius: 10, overflow: 'hidden' },
  handled: { borderColor: Palette.main },
  remove: {
    width: 44,
    height: 44,
    borderRadius: 5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.stop,
  },
  rooms: { flex: 1, borderRightWidth: 1, borderColor: Palette.divider, backgroundColor: 'white' },
  roomsTitle: {
    padding: 8,
    fontSize: 12,
    fontWeight: 'bold',
    textAlign: 'center',
    color: 'white',
    backgroundColor: Palette.footer,
  },
  room: {
    minHeight: 52,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderLeftWidth: 6,
    borderLeftColor: 'white',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  chosen: { borderLeftColor: Palette.secondary },
  roomName: { fontSize: 15, fontWeight: '500' },
  chosenName: { fontWeight: 'bold' },
});
