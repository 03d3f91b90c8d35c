import { documentRows } from './documents';
import { documentLine } from './lines';
import { dropDocument, openDocument } from './order';
import type { Shop } from './records';
import type { Routes } from './route';
import { cancelOrder } from './workshop/bill';

/** The list tells what services and products come to, each by itself. */
const rowsOf = (shop: Shop, company_id: unknown, search: unknown) =>
  documentRows(shop, company_id, 'repair_orders', search).map(
    ({ subtotal: _net, total_tax: _tax, total: _total, ...row }) => row,
  );

/** What workshops hand to the sale screen to be billed. */
export const workOrder: Routes = {
  signedIn: {
    'repairOrders/getRepairOrders': ({ company_id, search }, shop) => rowsOf(shop, company_id, search),
    'repairOrders/getRepairOrder': ({ order_id }, shop) =>
      openDocument(shop, 'repair_orders', order_id)?.lines.map(documentLine) ?? { error: 'not_found' },
    'repairOrders/deleteRepairOrder'({ order_id, company_id, search }, shop) {
      const state = dropDocument(shop, 'repair_orders', order_id);
      if (state) cancelOrder(shop, order_id);
      return { state, repair_orders: rowsOf(shop, company_id, search) };
    },
  },
};
