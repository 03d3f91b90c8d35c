/*
 * Draws one receivable invoice as a paper card: customer and seller with a menu on top, the
 * payment plan and the amounts below. The row comes in as a prop and goes back whole through the
 * two callbacks, so the parent decides what a menu choice opens. The card keeps no state; the days
 * of the plan, the kind of sale and the colour of the balance are worked out from the row at each
 * render.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { decimal, isSet, whole } from '../api/answers';
import { UploadPaths } from '../api/paths';
import type { ReceivableRow } from '../api/report';
import { moneyText, textOf } from '../core/shown';
import { Avatar } from '../ui/Avatar';
import { Ink } from '../ui/palette';
import { RowMenu } from '../ui/RowMenu';
import { CommonStyles } from '../ui/styles';
import { Fact, PaperCard } from './card';

/** The days on which something is to be paid; empty without a plan. */
function planDays({ date_type, week_day, weekly_day_1, weekly_day_2, monthly_day }: ReceivableRow): string {
  // The date type picks which day fields count: 1 the week day, 2 the two weekly days, 3 the day
  // of the month. Day fields of the other types are ignored even when they are filled.
  const days: Record<number, unknown[]> = { 1: [week_day], 2: [weekly_day_1, weekly_day_2], 3: [monthly_day] };
  // A type outside 1 to 3 finds no entry and ends as an empty string. Blanks go before the join,
  // so a half-filled plan leaves no stray comma: the texts "Lunes" and "" give "Lunes", not
  // "Lunes, ".
  return (days[whole(date_type)] ?? []).map(textOf).filter(Boolean).join(', ');
}

interface Props {
  sale: ReceivableRow;
  onDetail: (sale: ReceivableRow) => void;
  onPayments: (sale: ReceivableRow) => void;
}

/**
 * `memo` compares the props by identity. The parent has to pass the same row object and the same
 * two callbacks again, or each of its renders draws the card anew.
 */
export const ReceivableInvoiceCard = memo(function ReceivableInvoiceCard({ sale, onDetail, onPayments }: Props) {
  // Empty days mark the whole "Tipo de pago" fact as missing, so the credit type isn't shown
  // without them either.
  const days = planDays(sale);
  const owes = decimal(sale.sale_current_credit_balance) > 0;
  // Only id 1 reads as cash; any other number falls to "Crédito".
  const kind = whole(sale.sale_payment_type_id) === 1 ? 'Contado' : 'Crédito';
  return (
    <PaperCard>
      <View style={styles.head}>
        <Avatar folder={UploadPaths.CUSTOMER_URL} file={sale.client_photo} name={sale.client_name} size={46} round />
        <View style={CommonStyles.fill}>
          <Text style={CommonStyles.textBold}>
            Factura #{sale.sale_invoice_number} {isSet(sale.is_paid) && <Text style={styles.stop}>Cancelado</Text>}
          </Text>
          <Fact label="Cliente: " value={sale.client_name} />
          <Fact label="Vendedor: " value={sale.sale_seller_name} />
        </View>
        <RowMenu
          title={`No. ${textOf(sale.sale_invoice_number)} - ${kind}`}
          entries={[
            {
              label: 'Ver detalles',
              note: 'Ver los detalles de la factura',
              icon: 'file-document-outline',
              onPress: () => onDetail(sale),
            },
            {
              label: 'Lista de abonos',
              note: 'Ver la lista de los abonos realizados',
              icon: 'format-list-bulleted',
              onPress: () => onPayments(sale),
            },
          ]}
        />
      </View>
      <View style={styles.columns}>
        <View style={styles.plan}>
          <Fact label="Fecha: " value={sale.sale_date} />
          <Fact label="Consecutivo: " value={sale.sale_invoice_number_hacienda} />
          <Fact label="Tipo de pago: " value={`${textOf(sale.sale_credit_type)} (${days})`} missing={!days} />
          <Fact label="Próximo de abono: " value={sale.pay_date} />
        </View>
        <View style={styles.amounts}>
          <Amount label="Subtotal:" sale={sale} amount={sale.sale_subtotal} />
          <Amount label="Descuento:" sale={sale} amount={sale.sale_discount} />
          <Amount label="IVA:" sale={sale} amount={sale.sale_total_tax} />
          <Amount label="Total:" sale={sale} amount={sale.sale_total} strong />
          <Amount label="Pago inicial:" sale={sale} amount={sale.sale_initial_payment} />
          <Amount
            label="Saldo:"
            sale={sale}
            amount={sale.sale_current_credit_balance}
            color={owes ? Ink.go : Ink.stop}
          />
        </View>
      </View>
    </PaperCard>
  );
});

interface AmountProps {
  label: string;
  sale: ReceivableRow;
  amount: unknown;
  strong?: boolean;
  color?: string;
}

/**
 * Formats an amount in the currency of its invoice, which is why the row comes along. Later styles
 * win: a given colour replaces the black of `strong` and brings its own bold.
 */
const Amount = ({ label, sale, amount, strong, color }: AmountProps) => (
  <View style={styles.amount}>
    <Text style={[styles.label, strong && styles.strong]}>{label}</Text>
    <Text style={[styles.number, strong && styles.strong, color !== undefined && { color, fontWeight: 'bold' }]}>
      {moneyText(sale.currency, amount)}
    </Text>
  </View>
);

/**
 * Plan and amounts each start from a width of 220 with a gap of 20, so they stand side by side
 * from 460 on. Below that the amounts wrap under the plan, and both grow to the full width.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 12, marginBottom: 8 },
  stop: { color: Ink.stop },
  columns: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 20, rowGap: 8 },
  plan: { flexGrow: 1, flexShrink: 1, flexBasis: 220 },
  amounts: { flexGrow: 1, flexShrink: 1, flexBasis: 220 },
  amount: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  label: { fontSize: 15, lineHeight: 22, color: Ink.faint },
  number: { fontSize: 15, lineHeight: 22 },
  strong: { fontWeight: 'bold', color: 'black' },
});
