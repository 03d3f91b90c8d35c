/*
 * Shows the order list set up for workshop orders: `WORKSHOP` tells it which kind of order to list
 * and which scene opens an order to receive or to summarize.
 */
import { useEffect } from 'react';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { router } from '../../core/router';
import type { SceneInputs } from '../../core/scenes';
import type { Trade } from './OrderList';
import { OrderListScreen } from './OrderListScreen';

/**
 * The scenes opened here are the ones preloaded below; keep both in step.
 */
const WORKSHOP: Trade = {
  is_carwash: Is.IS_NOT_CARWASH,
  receive: (order) => router.open('carReceptionMain', { order }),
  summarize: (order) => router.open('summary', { order }),
};

export default function ReceptionScreen(inputs: SceneInputs['reception']) {
  // The yard may have no signal when the vehicle is there.
  useEffect(() => router.preload('carReceptionMain', 'summary'), []);
  return <OrderListScreen trade={WORKSHOP} {...inputs} />;
}
