/*
 * Draws the dialog that keeps the cart as an order or a proforma, and the customer picker that
 * goes with it. The state lives in the KeepCart that is passed down as dialog: the fields show its
 * form's values and marks, and the button starts its save. Due date, payment and switches write
 * straight to the form, while name and email go through the dialog's own methods, because the
 * cart's customer has to change with them.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { CustomerPicker } from '../../customers/CustomerPicker';
import { ItemCard } from '../../sale/views/ItemCard';
import { DateField } from '../../ui/DateField';
import { emailInput } from '../../ui/Field';
import { FormField, Place } from '../../ui/FormScreen';
import { Segments } from '../../ui/Segments';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { ClientField } from './ClientField';
import type { KeepCart } from './KeepCart';
import { ORDER } from './keptAs';

/**
 * "as const" keeps the values typed as 0 and 1 instead of number. A new form starts with 0, so
 * "Contado" is preselected.
 */
const PAYMENTS = [
  { value: 0 as const, label: 'Contado' },
  { value: 1 as const, label: 'Crédito' },
];

interface Part {
  dialog: KeepCart;
}

/** "Crear Orden" and "Crear Proforma": for whom, and until when. */
export const KeepCartDialog = observer(function KeepCartDialog({ dialog, visible }: Part & { visible: boolean }) {
  // Below, keptAs is compared with ORDER by identity: a copy of that object would get the fields
  // of a proforma.
  const { form, sale, keptAs } = dialog;
  // The picker also depends on visible, since showsCustomers can still be true when the dialog is
  // hidden. The dialog's methods can be passed bare because KeepCart binds them to itself.
  return (
    <>
      <ItemCard
        visible={visible}
        title={keptAs.title(dialog.id === 0)}
        draft={dialog}
        label="Agregar"
        onPress={() => void dialog.save()}
      >
        {keptAs === ORDER ? <OrderFields dialog={dialog} /> : <ProformaFields dialog={dialog} />}
        <FormField form={form} name="observation" label="Observaciones" placeholder="Observaciones" multiline />
      </ItemCard>
      <CustomerPicker
        visible={visible && dialog.showsCustomers}
        update={false}
        add
        company={sale.company}
        customer={sale.cart.customer}
        selectCustomer={dialog.selectCustomer}
        deleteCustomer={dialog.forgetCustomer}
        close={dialog.hideCustomers}
      />
    </>
  );
});

/**
 * Credit is asked for here alone; the form of a proforma has no field for it and starts with 0.
 */
const OrderFields = observer(function OrderFields({ dialog }: Part) {
  const { form } = dialog;
  return (
    <>
      <Segments
        choices={PAYMENTS}
        value={form.values.is_credit}
        onChange={(is_credit) => form.set('is_credit', is_credit)}
      />
      <Client dialog={dialog} />
      <DueDate dialog={dialog} />
    </>
  );
});

/**
 * Typing an email while the cart has no customer makes one with id 0 from the name and that
 * address.
 */
const ProformaFields = observer(function ProformaFields({ dialog }: Part) {
  const { form } = dialog;
  return (
    <>
      <DueDate dialog={dialog} />
      <Client dialog={dialog} />
      <FormField
        form={form}
        name="email"
        label="Correo electrónico del cliente"
        placeholder="Correo electrónico"
        icon="email-outline"
        {...emailInput}
        onChangeText={dialog.setEmail}
      />
      <Switched dialog={dialog} name="send_by_email" label="¿Enviar proforma por correo electrónico?" />
      <Switched dialog={dialog} name="consignment" label="Proforma de consignación" />
    </>
  );
});

/**
 * Typing turns a chosen customer into a new one: change one letter of the customer with id 7, and
 * the cart gets one with id 0. Rubbing out the whole name leaves none.
 */
const Client = observer(function Client({ dialog }: Part) {
  const { values, marks } = dialog.form;
  return (
    <Place name="name">
      <ClientField name={values.name} error={marks.name} onType={dialog.setName} onChoose={dialog.showCustomers} />
    </Place>
  );
});

const DueDate = observer(function DueDate({ dialog }: Part) {
  const { form } = dialog;
  return (
    <Place name="due_date">
      <DateField
        label="Fecha de vencimiento"
        value={form.values.due_date}
        error={form.marks.due_date}
        onChange={(day) => form.set('due_date', day)}
      />
    </Place>
  );
});

/**
 * The name is limited to the two fields of the form that hold a boolean, which is what the toggle
 * hands back.
 */
const Switched = observer(
  ({ dialog, name, label }: Part & { name: 'send_by_email' | 'consignment'; label: string }) => (
    <ToggleRow style={[CommonStyles.spread, styles.switched]}>
      <Text style={[CommonStyles.text, CommonStyles.fill]}>{label}</Text>
      <Toggle label={label} value={dialog.form.values[name]} onChange={(on) => dialog.form.set(name, on)} />
    </ToggleRow>
  ),
);

const styles = StyleSheet.create({
  switched: { minHeight: 48, gap: 12, marginBottom: 8 },
});
