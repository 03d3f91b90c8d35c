/*
 * Draws the form fields that both kinds of printer share, and the button that prints a test. Each
 * component gets the whole draft and takes its form from it through formOf, so typed values go to
 * the form, while the choice of paper and the test go to methods of the draft. Nothing is kept
 * here: what is shown comes from the draft.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { Choice } from '../api/reference';
import type { Form } from '../core/Form';
import { Button } from '../ui/Button';
import { FormField, FormSelect } from '../ui/FormScreen';
import { Ink } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import type { Asked } from './PrinterDraft';

/** Either kind of printer, of which these fields need to know only what both have. */
interface Draft {
  form: unknown;
  selectPaperSize: (position: number) => void;
  test: () => Promise<void>;
}

/**
 * A bare assertion with no check at run time: whoever passes a draft must see that its form holds
 * the fields named below.
 */
const formOf = ({ form }: Pick<Draft, 'form'>) => form as Form<Asked>;

/** The number pad of some phones has a comma where the address has its points. */
export function AddressField({ draft }: { draft: Draft }) {
  // Each change of the text is stored with its commas already turned into points: "10,5" goes into
  // the form as "10.5".
  const form = formOf(draft);
  return (
    <FormField
      form={form}
      name="ethernet_printer_ip"
      label="Dirección ip de la impresora"
      placeholder="Dirección ip de la impresora"
      icon="lan"
      inputMode="decimal"
      autoCorrect={false}
      required
      onChangeText={(text) => form.set('ethernet_printer_ip', text.replaceAll(',', '.'))}
    />
  );
}

/**
 * The chosen size reaches draft.selectPaperSize as a position, so sizes must stand in the order by
 * which the draft looks it up.
 */
export const PaperFields = ({ draft, sizes }: { draft: Draft; sizes: Choice[] }) => (
  <View style={CommonStyles.columns}>
    <FormSelect
      form={formOf(draft)}
      name="printer_size_index"
      label="Tamaño de papel"
      placeholder="Seleccione tamaño de papel"
      icon="receipt-text-outline"
      required
      half
      items={sizes}
      onSelect={draft.selectPaperSize}
    />
    <FormField
      form={formOf(draft)}
      name="printer_length"
      label="Cantidad de caracteres"
      placeholder="Cantidad de caractéres"
      icon="format-letter-spacing"
      inputMode="numeric"
      maxLength={3}
      required
      half
    />
  </View>
);

/** Stands below a printer's fields: paper in the hand says more than they do. */
export const TestButton = ({ draft }: { draft: Draft }) => (
  <View style={styles.test}>
    <Button label="Imprimir prueba" icon="printer-check" kind="outline" onPress={() => void draft.test()} />
    <Text style={styles.note}>
      La prueba muestra si la impresora responde y si la cantidad de caracteres es la de su papel.
    </Text>
  </View>
);

const styles = StyleSheet.create({
  test: { alignItems: 'center', gap: 8, marginTop: 8 },
  note: { maxWidth: 420, fontSize: 14, textAlign: 'center', color: Ink.faint },
});
