/*
 * Shows the order summary for the WORKSHOP trade, with the vehicle tiles chosen here.
 */
import type { RepairOrder } from '../../api/workshop/records';
import type { SceneInputs } from '../../core/scenes';
import { type Tile, vehicleTiles } from './InfoTile';
import { OrderSummary } from './OrderSummary';
import { WORKSHOP } from './trade';

/**
 * Oil and chassis come straight from the vehicle, so the order must carry one; the other tiles are
 * shared through vehicleTiles.
 */
function tilesOf(order: RepairOrder): Tile[] {
  const { plate, style, brand, model, year } = vehicleTiles(order);
  const { oil_type, chassis } = order.vehicle;
  return [
    plate,
    style,
    brand,
    model,
    { label: 'Aceite', icon: 'oil', text: oil_type },
    year,
    { label: 'Chasis', icon: 'car-cog', text: chassis, double: true },
  ];
}

export default function SummaryScreen({ order }: SceneInputs['summary']) {
  return <OrderSummary order={order} trade={WORKSHOP} tiles={tilesOf} />;
}
