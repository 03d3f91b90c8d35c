/*
 * Lays out a sale or proforma as a paper receipt between two torn edges. The sale comes in
 * complete, and the screen only formats it: letterhead and customer first, then the goods, then
 * the totals. The goods have their taxes taken out here, line by line, whereas the totals are
 * printed from stored fields. The two parts are therefore independent, and the lines are not
 * summed to check the subtotal.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { decimal, isSet } from '../api/answers';
import { AppConfig, Edition } from '../core/config';
import type { ShownSale } from '../core/inputsOfShop';
import { removeTaxesList } from '../core/money';
import { router } from '../core/router';
import { moneyText, priceText, quantityText, shortAmount } from '../core/shown';
import { HeaderBar } from '../ui/HeaderBar';
import { Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { TornEdge } from '../ui/TornEdge';
import { Letterhead } from './Letterhead';
import { Line } from './SaleCard';

interface Inputs {
  /**
   * One shape serves sales from the server and from the device, so optional parts such as the
   * product list or a line's taxes may be absent and are given defaults where they are read.
   */
  sale: ShownSale;
  /** Comes from the device's own store. */
  offline: boolean;
  /**
   * Changes just the word before the number; goods and totals are laid out the same way for both.
   */
  proform: boolean;
}

/** A sale or proforma as its customer knows it: a receipt. */
export default function SalesDetailScreen({ sale, offline, proform }: Inputs) {
  // Added to the padding inside the scroll area, so the lower torn edge can be scrolled clear of
  // the system's bar: an inset of 34 gives 50.
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Detalles de factura" dark={offline} onBack={() => router.back()} />
      <ScrollView contentContainerStyle={[styles.scroll, { paddingBottom: 16 + bottom }]}>
        <TornEdge />
        <View style={styles.paper}>
          <Letterhead {...sale} />
          <View style={styles.block}>
            <Text style={CommonStyles.textBold}>
              {proform ? 'Proforma' : 'Factura'} No. {sale.sale_invoice_number}
            </Text>
            <Text style={styles.text}>Fecha: {sale.sale_date}</Text>
            <Line label="Cliente: " text={sale.client_name} inFull />
          </View>
          <Goods sale={sale} />
          <Totals sale={sale} />
        </View>
        <TornEdge lower />
      </ScrollView>
    </View>
  );
}

/** Prices without taxes, which stand below. */
function Goods({ sale: { sale_product_list, currency } }: Pick<Inputs, 'sale'>) {
  // The unit price has a column on wide screens only. Its heading and its cells test the same flag
  // and must change together, or the columns shift.
  const { wide } = useShape();
  return (
    <View style={styles.block}>
      <View style={styles.row}>
        <Text style={[styles.bold, styles.quantity]}>Cant</Text>
        <Text style={[styles.bold, CommonStyles.fill]}>Detalle</Text>
        {wide && <Text style={[styles.bold, styles.amount]}>Prec. Unitario</Text>}
        <Text style={[styles.bold, styles.amount]}>Total</Text>
      </View>
      {(sale_product_list ?? []).map(({ quantity, name, price, selected_taxes }, position) => {
        // Taxes come off the unit price first, and the line total is then the quantity times that
        // net price: 2 at a net 1000 shows 2000. A line without taxes is passed an empty list.
        // Multiplying the stored price instead would put taxes into a column that stands above a
        // separate IVA row.
        const unit = decimal(removeTaxesList(price, selected_taxes ?? []));
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the lines never change, and one item may be there twice
          <View key={position} style={styles.row}>
            <Text style={[styles.text, styles.quantity]}>{quantityText(quantity)}</Text>
            <Text style={[styles.text, CommonStyles.fill]}>{name}</Text>
            {wide && <Text style={[styles.text, styles.amount]}>{priceText(currency, unit, quantity)}</Text>}
            <Text style={[styles.text, styles.amount]}>{moneyText(currency, decimal(quantity) * unit)}</Text>
          </View>
        );
      })}
    </View>
  );
}

/** As they were stored: nothing is worked out again. */
function Totals({ sale }: Pick<Inputs, 'sale'>) {
  const { wide } = useShape();
  // The service tax row needs both the restaurant edition and the sale's own flag. Without either
  // one the row is left out, not shown as zero.
  const served = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && isSet(sale.sale_apply_service_tax);
  // Labels double as React keys, so they must stay distinct. "Total:" is also compared literally
  // below to give that amount larger type, so rewording it here means rewording it there.
  const rows = [
    ['SubTotal:', sale.sale_subtotal],
    ['Descuento:', sale.sale_discount],
    ['IVA:', sale.sale_total_tax],
    [`Exoneración (${shortAmount(sale.sale_exoneration_percent)}%):`, sale.sale_exoneration_total],
    ...(served ? [['Impuesto de servicio:', sale.sale_total_service_tax] as const] : []),
    ['Total:', sale.sale_total],
  ] as const;
  return (
    <View style={[styles.totals, wide && styles.half]}>
      {rows.map(([label, amount]) => (
        <View key={label} style={CommonStyles.spread}>
          <Text style={styles.bold}>{label}</Text>
          <Text style={[styles.bold, label === 'Total:' && styles.total]}>{moneyText(sale.currency, amount)}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * Heading and product rows share the quantity and amount styles. Their minimum widths keep short
 * figures in line from row to row, while the description takes the space that is left.
 */
const styles = StyleSheet.create({
  scroll: { padding: 10, alignSelf: 'center', width: '100%', maxWidth: 900 },
  paper: { backgroundColor: 'white' },
  block: { padding: 14, gap: 4, borderBottomWidth: 1, borderBottomColor: Palette.divider },
  row: { flexDirection: 'row', gap: 10, paddingVertical: 4 },
  text: { fontSize: 15 },
  bold: { fontSize: 15, fontWeight: 'bold' },
  quantity: { minWidth: 40 },
  amount: { minWidth: 96, textAlign: 'right' },
  totals: { padding: 14, gap: 6 },
  half: { width: '50%', alignSelf: 'flex-end' },
  total: { fontSize: 18 },
});
