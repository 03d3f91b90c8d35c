/*
 * Shows the services of an order through `OrderServicesScreen`, with `WORKSHOP` as the trade.
 */
import type { SceneInputs } from '../../core/scenes';
import { OrderServicesScreen } from './OrderServicesScreen';
import { WORKSHOP } from './trade';

export default function CarRepairScreen({ order }: SceneInputs['carRepair']) {
  return <OrderServicesScreen order={order} trade={WORKSHOP} />;
}
