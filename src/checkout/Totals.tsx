/*
 * Shows the sums of a payment and the button that confirms it, as a strip on an upright screen and
 * as a side panel on a wide one. Totals settles the layout from the shape of the screen and hands
 * the checkout on to small observers, which read their amounts from it and redraw when those
 * change. They print through Line, except for the detail, which has smaller rows of its own. The
 * same parts serve a sale and a payment towards an older balance; isSale picks the wording.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isSet } from '../api/answers';
import { AppConfig, COSTA_RICA, Edition } from '../core/config';

import { Button } from '../ui/Button';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, fitting } from '../ui/styles';
import { type Payment, restOf } from './payment';

interface Props {
  checkout: Payment;
}

/** From this height on the detail has room beside the totals. */
const HIGH = 600;

interface TotalsProps extends Props {
  /** The keyboard of a phone held sideways leaves room for the change and the button only. */
  cramped?: boolean;
  /** Whether a sale can be freed from a part of its taxes. */
  exonerates?: boolean;
}

/** What is due, what was given and the change, with the button that pays: always in sight. */
export const Totals = observer(function Totals({ checkout, cramped = false, exonerates = true }: TotalsProps) {
  const { landscape: wide, height } = useShape();
  const { bottom } = useSafeAreaInsets();
  // Starts folded, and matters only where the detail folds at all.
  const [folded, setFolded] = useState(true);
  // A landscape screen 700 high shows the detail for good; one 400 high, or any upright one, folds
  // it. A payment on a balance has no detail, hence nothing to fold.
  const folds = checkout.isSale && !(wide && height >= HIGH);
  // Cramped wins over an unfolded detail, but leaves the folded state alone: the detail is back
  // once there is room.
  const detail = checkout.isSale && !(folds && folded) && !cramped;
  return (
    <View style={[styles.strip, wide && styles.panel, { paddingBottom: 10 + (cramped ? 0 : bottom) }]}>
      {detail && (
        <ScrollView style={styles.detail}>
          <Detail checkout={checkout} exonerates={exonerates} />
        </ScrollView>
      )}
      {wide && <View style={CommonStyles.fill} />}
      {!cramped && (
        <>
          <Pressable
            accessibilityRole={folds ? 'button' : undefined}
            disabled={!folds}
            onPress={() => setFolded(!folded)}
            style={styles.first}
          >
            {folds && (
              // The amount beside it is read too.
              <View accessibilityLabel={`${folded ? 'Mostrar' : 'Ocultar'} detalle:`}>
                <Icon name={folded ? 'chevron-up' : 'chevron-down'} color="white" />
              </View>
            )}
            <View style={CommonStyles.fill}>
              <Total checkout={checkout} />
            </View>
          </Pressable>
          <Paid checkout={checkout} />
        </>
      )}
      <Rest checkout={checkout} cramped={cramped} />
      <Button
        label={checkout.isSale ? 'Facturar' : 'Abonar'}
        icon="receipt-text-outline"
        color={Ink.go}
        onPress={checkout.payInvoice}
        style={styles.pay}
      />
    </View>
  );
});

/**
 * The breakdown of a sale. Rows that don't apply are left out, except for the taxes of an exempt
 * buyer, which stay and are struck through.
 */
const Detail = observer(function Detail({ checkout, exonerates }: TotalsProps) {
  const { due, buyer, request } = checkout;
  const { subtotal, discount, service_tax, taxes, exoneration_total } = due.parts;
  // The service charge has a row if the shop applies it or the document brings one. The comparison
  // is with null, so a charge of 0 % that came with an order still shows its row.
  const charges =
    request.pay_type === 1 &&
    AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT &&
    (isSet(request.setting.apply_service_tax) || request.terms.service_charge !== null);
  // The third member strikes a row through. The country is turned into a number first, so that an
  // id that comes as text matches too.
  const rows: [label: string, amount: unknown, struck?: boolean][] = [
    ['Subtotal:', subtotal],
    ['Descuentos:', discount],
    ...(charges ? [['Imp de Serv:', service_tax] as [string, unknown]] : []),
    [Number(request.company.country_id) === COSTA_RICA ? 'IVA: ' : 'Impuestos: ', taxes, buyer.isExempt],
    ...(exonerates ? [['Exoneración: ', exoneration_total] as [string, unknown]] : []),
  ];
  // The label doubles as the key, so two rows must not share one.
  return rows.map(([label, amount, struck]) => (
    <View key={label} style={styles.row}>
      <Text style={[styles.small, struck && styles.struck]}>{label}</Text>
      <Text style={[styles.small, struck && styles.struck]}>{due.show(amount)}</Text>
    </View>
  ));
});

/**
 * The amount to be covered: the balance so far when there is no sale, or the total of the sale,
 * which on credit needn't be paid now.
 */
const Total = observer(function Total({ checkout }: Props) {
  const label = !checkout.isSale ? 'Saldo anterior:' : checkout.onCredit ? 'Total:' : 'Total a pagar:';
  return <Line label={label} text={checkout.due.show(checkout.due.total)} large testID="checkout-total" />;
});

/**
 * The sum of the tenders, which on credit is only the first payment.
 */
const Paid = observer(function Paid({ checkout }: Props) {
  const label = !checkout.isSale ? 'Total a abonar:' : checkout.onCredit ? 'Pago Inicial:' : 'Paga con:';
  return <Line label={label} text={checkout.due.show(checkout.tenders.paid)} testID="checkout-paid" />;
});

/** Tints that stand out on the dark strip. */
const SHORT = '#ff9b94';
/**
 * For a rest of 0 or more.
 */
const COVERED = '#8fe08f';

/**
 * Change if the sale is paid at once, otherwise what stays owed. Only change is tinted: −20 is
 * still short, while 0 already counts as covered. For a balance the colour is undefined, which
 * makes Line fall back on its white.
 */
const Rest = observer(function Rest({ checkout, cramped }: TotalsProps) {
  const { due, atOnce } = checkout;
  const rest = restOf(checkout);
  return (
    <Line
      label={atOnce ? 'Total Cambio:' : 'Saldo:'}
      text={due.show(rest)}
      color={!atOnce ? undefined : rest < 0 ? SHORT : COVERED}
      large
      cramped={cramped}
      testID="checkout-rest"
    />
  );
});

interface LineProps {
  label: string;
  text: string;
  color?: string;
  large?: boolean;
  cramped?: boolean;
  testID: string;
}

/**
 * A label with its amount. The computed font size goes to large amounts only; the others keep the
 * size in the styles.
 */
function Line({ label, text, color = 'white', large, cramped, testID }: LineProps) {
  const { width, landscape: wide } = useShape();
  // On the panel a large amount has a line of its own.
  const stacked = large && wide && !cramped;
  // Room for the amount, with the cap on its size last: 360 − 56 = 304 on a line of its own, 360 −
  // 165 = 195 beside a label on the panel, and 390 − 165 = 225 on a phone 390 wide.
  const fontSize = stacked ? fitting(text, PANEL - 56, 38) : fitting(text, (wide ? PANEL : width) - 165, 25);
  return (
    <View style={stacked ? styles.stacked : styles.row}>
      <Text style={[styles.label, { color }]}>{label}</Text>
      <Text style={[styles.amount, { color }, large && [styles.bold, { fontSize }]]} numberOfLines={1} testID={testID}>
        {text}
      </Text>
    </View>
  );
}

/**
 * Has to stand above the styles, which read it as the module loads; Line needs it only when it
 * draws.
 */
const PANEL = 360;

/**
 * When space is short the label gives way and the amount keeps its width. In height the detail
 * shrinks and scrolls, so that the totals and the button stay visible.
 */
const styles = StyleSheet.create({
  strip: { flexShrink: 1, backgroundColor: Palette.footer, paddingHorizontal: 14, paddingTop: 4 },
  panel: { flexShrink: 0, width: PANEL, paddingTop: 14 },
  detail: { flexGrow: 0, flexShrink: 1, maxHeight: 220 },
  first: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8, minHeight: 28 },
  stacked: { marginTop: 10 },
  small: { color: 'white', fontSize: 16 },
  struck: { textDecorationLine: 'line-through' },
  label: { fontSize: 16, flexShrink: 1 },
  amount: { flexShrink: 0, fontSize: 17, textAlign: 'right' },
  bold: { fontWeight: 'bold' },
  pay: { marginTop: 10, minHeight: 56 },
});
