import type { Customer } from '../api/pos';

const RECORD = Symbol('record');

/**
 * A customer as a sale takes him. It may write another name or address for him, which is a change of his record as soon
 * as that is corrected: so the record goes along. Copies have it too, and no request does.
 */
export const withRecord = (record: Customer): Customer => Object.assign({ ...record }, { [RECORD]: record });

/** As he came, without what was written for the sale. */
export const recordOf = <Known extends object>(customer: Known): Known =>
  (customer as { [RECORD]?: Known })[RECORD] ?? customer;
