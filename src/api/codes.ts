import { whole } from './answers';

/** `sale_from_id`: what a sale was made from; 0 is a cart that was filled by hand. */
export const SaleOrigin = {
  REPAIR_ORDER: 1,
  ORDER: 2,
  /** Of a table, or to take away. */
  RESTAURANT_ORDER: 3,
  PROFORMA: 4,
  CONSULTATION: 5,
  DEVICE_REPAIR: 6,
  OFFLINE: 7,
};

/** The electronic documents that a sale can have. */
export const INVOICE = 1;
export const TICKET = 4;

export const isOnCredit = (payment_type: unknown): boolean => whole(payment_type) === 2;

/** Tabs of the sale screen, as its requests name them. `tabs.ts` has the others. */
export const PRODUCTS = 1;
export const TABLES = 3;
export const TAKE_AWAY = 4;
export const CONSULTATIONS = 5;
export const REPAIRS = 7;
