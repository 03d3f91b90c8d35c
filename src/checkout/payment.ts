import type { Checkout } from './Checkout';
import type { Payable } from './Due';

/** What the payment form draws, wherever the payment is registered: at the back end or on the device. */
export type Payment = Omit<
  Checkout,
  'request' | 'plan' | 'signature' | 'picker' | 'selectCustomer' | 'hideCustomers' | 'activity' | 'documentType'
> & { request: Payable };
