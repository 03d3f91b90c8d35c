/*
 * Draws a SendToCash as a card, with a customer picker that opens from the client field. The name
 * shown is read from the customer in the cart, so typing and picking both appear there without a
 * copy in the form. Payment, date and note go through form.set. A locked form disables the action
 * and ignores closing.
 */
import { observer } from 'mobx-react-lite';
import { CustomerPicker } from '../../customers/CustomerPicker';
import { DateField } from '../../ui/DateField';
import { DialogCard } from '../../ui/DialogCard';
import { FormField, Place } from '../../ui/FormScreen';
import { Segments } from '../../ui/Segments';
import { ClientField } from './ClientField';
import type { SendToCash } from './SendToCash';

/**
 * `as const` keeps the values typed as 0 and 1; widened to number they would not fit is_credit.
 */
const PAYMENTS = [
  { value: 0 as const, label: 'Contado' },
  { value: 1 as const, label: 'Crédito' },
];

/** "Crear Orden": how it will be paid, by whom and until when. */
export const SendToCashDialog = observer(function SendToCashDialog({
  dialog,
  visible,
}: {
  dialog: SendToCash;
  /**
   * Hides the picker along with the card, whatever showsCustomers says.
   */
  visible: boolean;
}) {
  // send can stand alone here because SendToCash binds its methods.
  const { form, sale, send, close } = dialog;
  return (
    <>
      <DialogCard
        visible={visible}
        title="Crear Orden"
        onClose={() => !form.locked && close()}
        action={{ label: 'Agregar', onPress: () => void send(), disabled: form.locked }}
      >
        <Segments
          choices={PAYMENTS}
          value={form.values.is_credit}
          onChange={(is_credit) => form.set('is_credit', is_credit)}
        />
        <ClientField
          name={sale.cart.customer?.name ?? ''}
          onType={dialog.nameCustomer}
          onChoose={dialog.showCustomers}
        />
        <Place name="due_date">
          <DateField
            label="Fecha de vencimiento"
            value={form.values.due_date}
            error={form.marks.due_date}
            onChange={(day) => form.set('due_date', day)}
          />
        </Place>
        <FormField form={form} name="observation" label="Observaciones" placeholder="Observaciones" multiline />
      </DialogCard>
      <CustomerPicker
        visible={visible && dialog.showsCustomers}
        update={false}
        add
        company={sale.company}
        customer={sale.cart.customer}
        selectCustomer={dialog.selectCustomer}
        deleteCustomer={() => sale.cart.selectCustomer(null)}
        close={dialog.hideCustomers}
      />
    </>
  );
});
