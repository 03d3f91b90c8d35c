/*
 * Shows an order's services on the screen shared between trades, with the car wash as trade.
 */
import type { SceneInputs } from '../core/scenes';
import { OrderServicesScreen } from '../workshop/jobs/OrderServicesScreen';
import { CAR_WASH } from './work';

export default function CarwashScreen({ order }: SceneInputs['carwash']) {
  return <OrderServicesScreen order={order} trade={CAR_WASH} />;
}
