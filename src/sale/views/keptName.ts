import { useRef } from 'react';
import { whole } from '../../api/answers';
import type { Customer } from '../../api/pos';

/**
 * For the field with a customer's name: one who is stored stays the customer when his name is rubbed out, so the name
 * is back when the field is left empty. Nobody may be charged as somebody whom no one sees.
 */
export function useKeptName(customer: Customer | null, setName: (name: string) => void) {
  const before = useRef('');
  return {
    onFocus: () => {
      before.current = customer?.name ?? '';
    },
    onBlur: () => {
      if (whole(customer?.id) > 0 && !customer?.name?.trim()) setName(before.current);
    },
  };
}
