import type { CheckoutRequest } from './CheckoutRequest';

interface Props {
  /** What is being paid; null closes the checkout. */
  request: CheckoutRequest | null;
}

/** The payment screen. Put it last in the screen that opens it, which it covers. */
export function CheckoutModal({ request }: Props) {
  return request && null;
}
