/*
 * Draws a SaveProform as a card, with a customer picker that opens from the client field. It keeps
 * no state: values and error marks come from the form, and most changes go straight back with
 * form.set. Name and e-mail go through the dialog's own methods instead, because the customer in
 * the cart has to change with them. While the form is locked, closing does nothing and the action
 * is disabled.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { CustomerPicker } from '../../customers/CustomerPicker';
import { DateField } from '../../ui/DateField';
import { DialogCard } from '../../ui/DialogCard';
import { emailInput } from '../../ui/Field';
import { FormField, Place } from '../../ui/FormScreen';
import { CommonStyles } from '../../ui/styles';
import { Toggle } from '../../ui/Toggle';
import { ClientField } from './ClientField';
import type { SaveProform } from './SaveProform';

/** "Crear Proforma": for whom, until when, and whether it is e-mailed at once. */
export const SaveProformDialog = observer(function SaveProformDialog({
  dialog,
  visible,
}: {
  dialog: SaveProform;
  /**
   * Counts for the picker too: it shows while this and showsCustomers are both true, so it
   * disappears with the card even if nobody has closed it.
   */
  visible: boolean;
}) {
  // save can be taken off its object because SaveProform binds its methods, and close is a plain
  // function that was handed to its constructor.
  const { form, sale, save, close } = dialog;
  const { values, marks } = form;
  return (
    <>
      <DialogCard
        visible={visible}
        title={dialog.id ? 'Actualizar Proforma' : 'Crear Proforma'}
        onClose={() => !form.locked && close()}
        action={{ label: 'Agregar', onPress: () => void save(), disabled: form.locked }}
      >
        <Place name="due_date">
          <DateField
            label="Fecha de vencimiento"
            value={values.due_date}
            error={marks.due_date}
            onChange={(day) => form.set('due_date', day)}
          />
        </Place>
        <Place name="name">
          <ClientField name={values.name} error={marks.name} onType={dialog.setName} onChoose={dialog.showCustomers} />
        </Place>
        <FormField
          form={form}
          name="email"
          label="Correo electrónico del cliente"
          placeholder="Correo electrónico"
          icon="email-outline"
          {...emailInput}
          onChangeText={dialog.setEmail}
        />
        <Switched
          label="¿Enviar proforma por correo electrónico?"
          on={values.send_by_email}
          onChange={(on) => form.set('send_by_email', on)}
        />
        <Switched
          label="Proforma de consignación"
          on={values.consignment}
          onChange={(on) => form.set('consignment', on)}
        />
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

/**
 * A row for a yes-or-no value. It shows `on` and reports the wanted state, so the switch moves
 * only when the caller stores the new value.
 */
const Switched = ({ label, on, onChange }: { label: string; on: boolean; onChange: (on: boolean) => void }) => (
  <View style={[CommonStyles.spread, styles.switched]}>
    <Text style={[CommonStyles.text, CommonStyles.fill]}>{label}</Text>
    <Toggle label={label} value={on} onChange={onChange} />
  </View>
);

/**
 * A least height and not a fixed one, so a label that wraps makes its row taller.
 */
const styles = StyleSheet.create({
  switched: { minHeight: 48, gap: 12, marginBottom: 8 },
});
