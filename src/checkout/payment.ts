import type { Checkout } from './Checkout';
import type { Payable } from './Due';

/** What the payment form draws, wherever the payment is registered: at the back end or on the device. */
export type Payment = Omit<
  Checkout,
  'request' | 'plan' | 'signature' | 'picker' | 'selectCustomer' | 'hideCustomers'
> & { request: Payable };

/** What the payment ends with: the customer's change, or what stays owed. */
export const restOf = ({ atOnce, tenders }: Payment): number => (atOnce ? tenders.change : tenders.balance);
