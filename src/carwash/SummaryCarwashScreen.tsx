/*
 * Sums up a car wash order through the shared OrderSummary, and turns its vehicle tiles into
 * buttons that open the two editors with the same order.
 */
import type { RepairOrder } from '../api/workshop/records';
import { router } from '../core/router';
import type { SceneInputs } from '../core/scenes';
import { type Tile, vehicleTiles } from '../workshop/jobs/InfoTile';
import { OrderSummary } from '../workshop/jobs/OrderSummary';
import { CAR_WASH } from './work';

/** The vehicle is corrected from here: the editors change the order itself. */
function tilesOf(order: RepairOrder): Tile[] {
  const { plate, style, brand, model, year } = vehicleTiles(order);
  const editDetails = () => router.open('carDetailsMain', { order });
  const editStyle = () => router.open('carStyleMain', { order });
  // The tiles are compared by identity, so this must test the objects from vehicleTiles and not
  // their copies. The body opens the style editor, the other four open the details.
  return [plate, style, brand, model, year].map((tile) => ({
    ...tile,
    onPress: tile === style ? editStyle : editDetails,
  }));
}

export default function SummaryCarwashScreen({ order }: SceneInputs['summaryCarwash']) {
  return <OrderSummary order={order} trade={CAR_WASH} tiles={tilesOf} />;
}
