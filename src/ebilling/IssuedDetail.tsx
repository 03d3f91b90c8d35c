/*
 * Presents one issued document in three tabs: the sale with its goods and totals, the notes made
 * about it, and the tax authority's response. The caller passes a Load that is already started,
 * and a null one keeps the overlay closed. Once the Load has its answer, Panel splits it into the
 * parts and shows the one for the selected tab. The tabs only display; the sole state kept here is
 * which tab is open.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { decimal, isSet, whole } from '../api/answers';
import type { IssuedDocumentDetail, IssuedNote, IssuedSale } from '../api/electronicInvoice';
import { UploadPaths } from '../api/paths';
import { AppConfig, COSTA_RICA, Edition } from '../core/config';
import type { Load } from '../core/Load';
import { amountText, moneyText, priceText, quantityText } from '../core/shown';
import { EmptyState } from '../ui/EmptyState';
import { HeaderBar } from '../ui/HeaderBar';
import { Loaded } from '../ui/Loaded';
import { Overlay } from '../ui/Overlay';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { TabStrip } from '../ui/TabStrip';
import { StateInk } from './card';
import { breaksAnywhere } from './DocumentStrip';

/**
 * `detail` being null means closed. `country_id` is left unknown because it is read through
 * `whole` before it is compared.
 */
interface Props {
  detail: Load<IssuedDocumentDetail> | null;
  country_id: unknown;
  onClose: () => void;
}

/** An issued document over the whole screen: its sale, its notes and what the tax authority said. */
export const IssuedDetail = ({ detail, country_id, onClose }: Props) => (
  <Overlay visible={detail !== null} side="right" onClose={onClose}>
    {detail && <Panel detail={detail} country_id={country_id} onClose={onClose} />}
  </Overlay>
);

/**
 * The order must match the array of pages in Panel, as both are indexed by the same `tab` number.
 */
const TABS = [
  { title: 'FACTURA', icon: 'receipt-text-outline' },
  { title: 'NOTAS', icon: 'file-document-edit-outline' },
  { title: 'RESPUESTA HACIENDA', icon: 'bank-outline' },
] as const;

/**
 * The intersection with a non-null `detail` lets the body skip null checks. Since the panel is
 * mounted only while there is a detail, closing it drops the tab choice and the next opening
 * starts at 'FACTURA'.
 */
function Panel({ detail, country_id, onClose }: Props & { detail: Load<IssuedDocumentDetail> }) {
  const { width } = useShape();
  const [tab, setTab] = useState(0);
  // All three elements are created, but only the one at `tab` is returned and rendered. A
  // `note_detail` of null becomes an empty list, so Notes can rely on an array.
  return (
    <View style={[CommonStyles.screen, { width }]}>
      <HeaderBar title="Documento" onBack={onClose} />
      <TabStrip index={tab} data={TABS} onSelect={setTab} />
      <View style={styles.content}>
        <Loaded of={detail}>
          {({ sale, note_detail, response }) =>
            [
              <Sale key="sale" sale={sale} cabys={whole(country_id) === COSTA_RICA} />,
              <Notes key="notes" notes={note_detail ?? []} />,
              <Response key="response" text={response} />,
            ][tab]
          }
        </Loaded>
      </View>
    </View>
  );
}

/**
 * The bottom inset is added to the usual 16, so that the last line can be scrolled clear of the
 * system bar: an inset of 34 gives a padding of 66 - 16, that is 50.
 */
function Page({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  return <ScrollView contentContainerStyle={[styles.page, { paddingBottom: 16 + bottom }]}>{children}</ScrollView>;
}

/**
 * A null sale leaves the tab blank. The `cabys` flag is passed on to Goods and is true only when
 * the company's country is Costa Rica.
 */
const Sale = ({ sale, cabys }: { sale: IssuedSale | null; cabys: boolean }) =>
  sale && (
    <Page>
      <View style={[styles.block, styles.issuer]}>
        <Picture
          folder={UploadPaths.COMPANY_URL}
          file={sale.photo_url}
          fallback="store"
          size={48}
          style={CommonStyles.imageContainer}
        />
        <View style={CommonStyles.fill}>
          <Text style={CommonStyles.textBold}>{sale.company_name}</Text>
          <Text style={CommonStyles.note}>{sale.company_email}</Text>
        </View>
      </View>
      <View style={styles.block}>
        <Text style={CommonStyles.textBold}>Factura No. {sale.invoice_number}</Text>
        <Text style={styles.text}>Fecha: {sale.date}</Text>
        <Text style={styles.text}>Cliente: {sale.client_name || <Missing />}</Text>
      </View>
      <Goods sale={sale} cabys={cabys} />
      <Totals sale={sale} />
    </Page>
  );

/**
 * Stands inside another Text, so it takes over that text's size and changes only the colour.
 */
const Missing = () => <Text style={{ color: Ink.stop }}>No definido</Text>;

/**
 * The total of a line is worked out here as quantity times price: 2 at 1500.5 gives 3001. A null
 * product list shows just the headings. A code made of blanks counts as missing, since it is
 * trimmed first.
 */
function Goods({ sale: { product_list, local_currency }, cabys }: { sale: IssuedSale; cabys: boolean }) {
  const { wide } = useShape();
  const money = (amount: unknown) => moneyText(local_currency, amount);
  // The headings and the lines use the same `wide` test and the same column styles. Changing one
  // without the other would put the amounts under the wrong heading.
  return (
    <View style={styles.block}>
      <View style={styles.row}>
        <Text style={[styles.bold, styles.quantity]}>Cant</Text>
        <Text style={[styles.bold, CommonStyles.fill]}>Detalle</Text>
        {wide && <Text style={[styles.bold, styles.amount]}>Prec. Unitario</Text>}
        <Text style={[styles.bold, styles.amount]}>Total</Text>
      </View>
      {(product_list ?? []).map(({ quantity, name, cabys_code, price }, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines never change, and one item may be there twice
        <View key={position} style={styles.row}>
          <Text style={[styles.text, styles.quantity]}>{quantityText(quantity)}</Text>
          <View style={CommonStyles.fill}>
            <Text style={styles.text}>{name}</Text>
            {cabys && <Text style={CommonStyles.note}>Cabys: {cabys_code?.trim() || <Missing />}</Text>}
          </View>
          {wide && <Text style={[styles.text, styles.amount]}>{priceText(local_currency, price, quantity)}</Text>}
          <Text style={[styles.text, styles.amount]}>{money(decimal(quantity) * decimal(price))}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * The amounts are those of the sale itself and are not added up from the lines of Goods.
 */
function Totals({ sale }: { sale: IssuedSale }) {
  const { wide } = useShape();
  // Both conditions are needed: the restaurant edition and a sale that has the service tax
  // applied.
  const served = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && isSet(sale.apply_service_tax);
  // The service tax goes in just before the total, giving five rows instead of four. Each label is
  // also the React key, so labels must stay distinct, and 'Total:' is compared by its text to get
  // the larger font.
  const rows = [
    ['SubTotal:', sale.subtotal],
    ['Descuento:', sale.discount],
    ['Impuestos:', sale.total_tax],
    ...(served ? [['Impuesto de servicio:', sale.total_service_tax] as const] : []),
    ['Total:', sale.total],
  ] as const;
  return (
    <View style={[styles.totals, wide && styles.half]}>
      {rows.map(([label, amount]) => (
        <View key={label} style={CommonStyles.spread}>
          <Text style={styles.bold}>{label}</Text>
          <Text style={[styles.bold, label === 'Total:' && styles.total]}>
            {moneyText(sale.local_currency, amount)}
          </Text>
        </View>
      ))}
    </View>
  );
}

/**
 * Reasons by `sub_type_id`. Any other value is described as annulling the referenced document, so
 * a new kind of correction needs an entry here.
 */
const REFERENCES: Record<number, string> = {
  2: '(Corrige texto de documento de referencia).',
  3: '(Corrige monto).',
};

const Notes = ({ notes }: { notes: IssuedNote[] }) =>
  notes.length === 0 ? (
    <EmptyState icon="file-document-edit-outline" text="No hay notas realizadas" />
  ) : (
    <Page>
      {notes.map((note) => {
        // As on the card, 1 is accepted and every other state is shown as rejected.
        const accepted = whole(note.state_id) === 1;
        // Only a credit note says what it does to its document: with sub type 3 it reads '(Corrige
        // monto).', while a debit note goes straight to its date.
        return (
          <View key={note.id} style={styles.block}>
            <Text style={CommonStyles.textBold}>
              Nota de {isSet(note.is_credit) ? 'Crédito' : 'Débito'} Electrónica
            </Text>
            {isSet(note.is_credit) && (
              <Text style={styles.text}>
                {REFERENCES[whole(note.sub_type_id)] ?? '(Anula documento de referencia).'}
              </Text>
            )}
            <Fact label="Fecha: " value={note.note_date} />
            <Fact label="Consecutivo: " value={note.invoice_number} />
            <Fact label="Clave: " value={note.key_number} />
            <Fact label="Doc. Relacionado: " value={note.sale_number_hacienda} />
            <Fact
              label="Estado: "
              value={accepted ? 'Aceptado' : 'Rechazado'}
              color={accepted ? StateInk.good : StateInk.bad}
            />
            <Fact label="Total Nota: " value={amountText(note.total)} />
          </View>
        );
      })}
    </Page>
  );

/**
 * The label is bold and the value sits inside it, so `plain` has to set the weight back to normal.
 * Without a colour the value keeps the inherited one.
 */
const Fact = ({ label, value, color }: { label: string; value: string | null; color?: string }) => (
  <Text style={styles.bold}>
    {label}
    <Text style={[styles.plain, !!color && { color }]}>{value}</Text>
  </Text>
);

/** Shown as a text, whatever markup it holds: nothing in it is read or loaded. */
const Response = ({ text }: { text: string | null }) =>
  text?.trim() ? (
    <Page>
      <Text style={styles.response} selectable>
        {text}
      </Text>
    </Page>
  ) : (
    <EmptyState icon="bank-outline" text="No hay respuesta de Hacienda" />
  );

/**
 * `page` fills a narrow screen and stops at 900 on a wider one, where it is centred. `minWidth` on
 * the quantity and amount columns keeps short values aligned, with the detail taking the remaining
 * space. `breaksAnywhere` is spread last, so it wins over the entries before it.
 */
const styles = StyleSheet.create({
  content: { flex: 1, backgroundColor: 'white' },
  page: { width: '100%', maxWidth: 900, alignSelf: 'center' },
  block: { padding: 14, gap: 4, borderBottomWidth: 1, borderBottomColor: Palette.divider },
  issuer: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  row: { flexDirection: 'row', gap: 10, paddingVertical: 4 },
  text: { fontSize: 15 },
  bold: { fontSize: 15, fontWeight: 'bold' },
  plain: { fontWeight: 'normal' },
  quantity: { minWidth: 40 },
  amount: { minWidth: 96, textAlign: 'right' },
  totals: { padding: 14, gap: 6 },
  half: { width: '50%', alignSelf: 'flex-end' },
  total: { fontSize: 18 },
  response: { padding: 14, fontSize: 18, lineHeight: 25, ...breaksAnywhere },
});
