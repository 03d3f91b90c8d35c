/*
 * Lists the take-away orders that `restaurant.lists` holds, one card each. A tap on a card hands
 * its row to `restaurant.selectTakeAway`, the button in its corner asks `restaurant.remove` to
 * delete the order, and the footer loads further rows. Both components are observers, so the cards
 * redraw when the rows, the open order or the sale's currency change.
 */
import { observer } from 'mobx-react-lite';
import { FlatList, StyleSheet } from 'react-native';
import { decimal, whole } from '../api/answers';
import type { TakeAwayOrder } from '../api/table';
import { textOf } from '../core/shown';
import type { Restaurant } from '../restaurant/Restaurant';
import type { Sale } from '../sale/Sale';
import { EmptyState } from '../ui/EmptyState';
import { LoadingOrFailed } from '../ui/ListView';
import { MoreButton } from '../ui/MoreButton';
import { useShape } from '../ui/shape';
import { searchedList } from '../ui/styles';
import { Amounts, Client, DocumentCard, Fact, RemoveButton } from './documents/DocumentCard';

interface Props {
  restaurant: Restaurant;
  sale: Sale;
}

/** The orders to take away that wait to be billed. */
export const TakeAwayTab = observer(function TakeAwayTab({ restaurant, sale }: Props) {
  const { takeAway, takeAwayRows } = restaurant.lists;
  const { tablet, landscape, low } = useShape();
  // This is also the list's `key`: a mounted FlatList can't change `numColumns`, so turning the
  // device from 1 to 2 columns has to build a new list.
  const columns = tablet || (landscape && !low) ? 2 : 1;
  // Missing rows are not an empty list: an empty array passes this check and ends at
  // `ListEmptyComponent`.
  if (!takeAwayRows) return <LoadingOrFailed failed={takeAway.failed} onRetry={takeAway.restart} />;
  return (
    <FlatList
      {...searchedList}
      key={columns}
      numColumns={columns}
      data={takeAwayRows}
      keyExtractor={({ id }) => String(id)}
      contentContainerStyle={styles.rows}
      ListEmptyComponent={<EmptyState icon="food-takeout-box-outline" text="No hay órdenes para mostrar" />}
      ListFooterComponent={
        <MoreButton visible={takeAway.more} loading={takeAway.loading} onPress={() => void takeAway.next()} />
      }
      renderItem={({ item }) => <Card row={item} restaurant={restaurant} sale={sale} />}
    />
  );
});

const Card = observer(function Card({ row, restaurant, sale }: Props & { row: TakeAwayOrder }) {
  const { rate, symbol } = sale.money;
  const title = `Orden No.${row.order_id}`;
  // Converts for display alone and leaves the row as it is: at a rate of 0.002, an amount of 5000
  // shows as 10.
  const shown = (amount: unknown) => decimal(amount) * rate;
  return (
    <DocumentCard
      icon="food-takeout-box-outline"
      title={title}
      note={`Fecha: ${textOf(row.date)}`}
      chosen={whole(restaurant.order.table?.order_id) === whole(row.order_id)}
      onPress={() => void restaurant.selectTakeAway(row)}
      corner={
        <RemoveButton
          label={`Eliminar ${title}`}
          onPress={() => void restaurant.remove('¿Esta seguro de eliminar la orden?', row.order_id)}
        />
      }
    >
      <Client name={row.client_name} />
      <Fact icon="account-tie" label="SALONERO: " value={row.seller_name?.trim().toUpperCase()} missing="No definido" />
      <Amounts
        symbol={symbol}
        rows={[
          ['Subtotal: ', shown(row.subtotal)],
          ['Impuestos: ', shown(row.total_tax)],
          ['Total: ', shown(row.total)],
        ]}
      />
    </DocumentCard>
  );
});

/**
 * Without `flexGrow` the content is only as tall as what it holds, and the empty state has no
 * spare height to fill.
 */
const styles = StyleSheet.create({ rows: { flexGrow: 1, padding: 5 } });
