import type { Customer } from '../api/pos';
import type { Company } from '../api/session';

interface Props {
  visible: boolean;
  /** Opens the form at once, because the customer lacks data that the sale needs. */
  update: boolean;
  /** Allows new customers. */
  add: boolean;
  company: Company;
  customer: Customer | null;
  selectCustomer: (customer: Customer) => void;
  deleteCustomer: () => void;
  close: () => void;
}

/** Picks the customer of a sale, or makes a new one. */
export function CustomerPicker(_props: Props) {
  return null;
}
