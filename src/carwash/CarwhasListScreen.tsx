/*
 * Lists the orders of the car wash through the shared OrderListScreen. The trade tells that list
 * which orders are meant and which scenes take in a car or sum up an order.
 */
import { useEffect } from 'react';
import { WorkshopConstants as Is } from '../api/workshop/constants';
import { router } from '../core/router';
import type { SceneInputs } from '../core/scenes';
import type { Trade } from '../workshop/reception/OrderList';
import { OrderListScreen } from '../workshop/reception/OrderListScreen';

/**
 * This is the Trade of OrderList, a different object from the CAR_WASH in the work module.
 */
const CAR_WASH: Trade = {
  is_carwash: Is.IS_CARWASH,
  receive: (order, company) => router.open('carReceptionCarwash', { order, company }),
  summarize: (order) => router.open('summaryCarwash', { order }),
};

export default function CarwhasListScreen(inputs: SceneInputs['carwhasList']) {
  // A car is taken in at the entrance, where there may be no signal.
  useEffect(() => router.preload('carReceptionCarwash', 'summaryCarwash'), []);
  return <OrderListScreen trade={CAR_WASH} {...inputs} />;
}
