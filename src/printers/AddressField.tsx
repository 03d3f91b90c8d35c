import type { Form } from '../core/Form';
import { FormField } from '../ui/FormScreen';

/** The number pad of some phones has a comma where the address has its points. */
export const AddressField = <Values extends { ethernet_printer_ip: string }>({ form }: { form: Form<Values> }) => {
  const address = form as unknown as Form<{ ethernet_printer_ip: string }>;
  return (
    <FormField
      form={address}
      name="ethernet_printer_ip"
      label="Dirección ip de la impresora"
      placeholder="Dirección ip de la impresora"
      icon="lan"
      inputMode="decimal"
      autoCorrect={false}
      required
      onChangeText={(text) => address.set('ethernet_printer_ip', text.replaceAll(',', '.'))}
    />
  );
};
