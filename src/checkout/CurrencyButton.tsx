/*
 * Lets the cashier switch the currency of a sale, with a warning first when a document brought the
 * sale in its own currency.
 */
import { observer } from 'mobx-react-lite';
import { whole } from '../api/answers';
import { CurrencyButton as Button } from '../ui/CurrencyButton';
import type { Payment } from './payment';

/** The currency that the customer pays in; a credit sale keeps its own. */
export const CurrencyButton = observer(function CurrencyButton({ checkout }: { checkout: Payment }) {
  const { request, due } = checkout;
  if (request.pay_type === 2) return null;
  // Ids are compared through whole, as Due does. A document currency that has left the list gives
  // index -1.
  return (
    <Button
      symbol={due.currency.symbol}
      currencies={due.currencies}
      index={due.currencies.findIndex(({ id }) => whole(id) === whole(due.currency.id))}
      onSelect={checkout.setCurrency}
      warning={
        request.document_currency
          ? '¡Si realiza el cambio de moneda, se facturará con el tipo de cambio actual!'
          : undefined
      }
    />
  );
});
