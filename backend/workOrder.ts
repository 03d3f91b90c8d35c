import { documentRows } from './documents';
import { documentLine } from './lines';
import { dropDocument, openDocument } from './order';
import type { Shop } from './records';
import type { Routes } from './route';

/** A workshop's list tells what services and products come to, and that of repaired devices has the lines themselves. */
const rowsOf = (shop: Shop, company_id: unknown, kind: 'repair_orders' | 'device_repair_orders', search?: unknown) =>
  documentRows(shop, company_id, kind, search).map(({ subtotal: _net, total_tax: _tax, total: _total, ...row }) => row);

/** What workshops, clinics and repair shops hand to the sale screen to be billed. */
export const workOrder: Routes = {
  signedIn: {
    'repairOrders/getRepairOrders': ({ company_id, search }, shop) => rowsOf(shop, company_id, 'repair_orders', search),
    'repairOrders/getRepairOrder': ({ order_id }, shop) =>
      openDocument(shop, 'repair_orders', order_id)?.lines.map(documentLine) ?? { error: 'not_found' },
    'repairOrders/deleteRepairOrder': ({ order_id, company_id, search }, shop) => ({
      state: dropDocument(shop, 'repair_orders', order_id),
      repair_orders: rowsOf(shop, company_id, 'repair_orders', search),
    }),

    'deviceRepair/getDeviceRepairOrderPos': ({ company_id }, shop) => rowsOf(shop, company_id, 'device_repair_orders'),
    'deviceRepair/deleteDeviceRepairOrderPos': ({ id, company_id }, shop) => ({
      state: dropDocument(shop, 'device_repair_orders', id),
      device_repair_orders: rowsOf(shop, company_id, 'device_repair_orders'),
    }),
  },
};
