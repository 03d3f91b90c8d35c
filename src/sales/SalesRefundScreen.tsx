/*
 * Draws the form for giving back a sale, as a whole or line by line. One `Refund`, made when the
 * screen mounts, holds the state and does the work; the observer components read from it and hand
 * it the user's choices, so they pass nothing back up to each other. The form waits for
 * `refund.lists`, which supplies the reasons and refund types that a ticked line offers, while the
 * header and the dialogs stand outside that wait. The header's back arrow and the device's back
 * button both go through `refund.leave`.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { decimal, isSet } from '../api/answers';
import type { RefundedProduct } from '../api/refund';
import type { SaleRow } from '../api/salesHistory';
import { AppConfig, Edition } from '../core/config';
import { moneyText, quantityText, textOf } from '../core/shown';
import { useBackButton } from '../platform/backButton';
import { tell } from '../platform/dialogs';
import { AmountField } from '../ui/Field';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { Icon } from '../ui/Icon';
import { Loaded } from '../ui/Loaded';
import { Ink, Palette } from '../ui/palette';
import { useReturned } from '../ui/returned';
import { SelectField } from '../ui/SelectField';
import { useShape } from '../ui/shape';
import { spoken } from '../ui/spoken';
import { CommonStyles, fitting } from '../ui/styles';
import { LARGEST } from '../ui/TabStrip';
import { Toggle, ToggleRow } from '../ui/Toggle';
import { Letterhead } from './Letterhead';
import { Refund } from './Refund';
import { RefundDialogs } from './RefundDialogs';
import { remaining } from './refundedLines';
import { Line } from './SaleCard';
import { paymentType } from './saleState';

interface Inputs {
  sale: SaleRow;
  /**
   * A position among the stored companies, as `SalesHistory` keeps it in its filter, not a
   * company's id.
   */
  company_index: number;
}

export default observer(function SalesRefundScreen({ sale, company_index }: Inputs) {
  // The initialiser runs on mounting alone, so the ticks and quantities entered survive every
  // later render. New props would not replace this refund.
  const [refund] = useState(() => new Refund(sale, company_index));
  const { bottom } = useSafeAreaInsets();
  // `void` drops the promise, since an effect may return nothing but a cleanup function.
  useEffect(() => void refund.lists.start(), [refund]);
  useReturned<'salesRefund'>(refund.returned);
  // True marks the press as handled, so the screen does not close by itself while `leave` is still
  // at work.
  useBackButton(() => {
    void refund.leave();
    return true;
  });
  // While `refund.checking` holds, a spinner takes the place of "Aplicar", so the refund cannot be
  // applied a second time from the header. `Totals` stands below the scroll view and not in it,
  // which keeps the amounts in sight however many lines there are.
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Devolucion" onBack={() => void refund.leave()}>
        {refund.checking ? (
          <ActivityIndicator color="white" style={styles.busy} />
        ) : (
          <HeaderButton label="Aplicar" icon="check" onPress={() => void refund.apply()} />
        )}
      </HeaderBar>
      <Loaded of={refund.lists}>
        {() => (
          <>
            <ScrollView
              keyboardShouldPersistTaps="handled"
              contentContainerStyle={[styles.scroll, { paddingBottom: 16 + bottom }]}
            >
              <Head refund={refund} />
              <WholeSale refund={refund} />
              <Lines refund={refund} />
            </ScrollView>
            <Totals refund={refund} />
          </>
        )}
      </Loaded>
      <RefundDialogs refund={refund} />
    </View>
  );
});

/**
 * The total here is that of the sale as it was made; what the refund comes to stands in `Totals`.
 */
const Head = observer(function Head({ refund: { sale } }: { refund: Refund }) {
  return (
    <View style={styles.card}>
      <Letterhead {...sale} />
      <View style={styles.block}>
        <View style={CommonStyles.spread}>
          <Text style={CommonStyles.textBold}>Factura No. {sale.sale_invoice_number}</Text>
          <Text style={CommonStyles.note}>{sale.sale_date}</Text>
        </View>
        <Text style={styles.text}>Tipo de compra: {paymentType(sale)}</Text>
        <Line label="Cajero: " text={sale.sale_cashier_name} inFull />
        <Line label="Cliente: " text={sale.client_name} inFull />
        <Text style={[styles.text, styles.bold, { color: Ink.go }]}>
          Total: {moneyText(sale.currency, sale.sale_total)}
        </Text>
      </View>
    </View>
  );
});

const SERVICE_TIP =
  'Aplica devolución solamente del impuesto de servicio, si realiza devolución de los items estos van a incluir su ' +
  'respectivo impuesto de servicio';

/** What can be given back at once, each behind its switch. */
const WholeSale = observer(function WholeSale({ refund }: { refund: Refund }) {
  // `begin` is taken off the object and called bare, so `Refund` has to keep it bound, just as it
  // must for `returned`, which the screen passes on in the same way.
  const { sale, confirming, begin } = refund;
  // The switch for the service tax appears only in the restaurant edition, and there only for a
  // sale that was charged with it.
  const served = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && isSet(sale.sale_apply_service_tax);
  // Once the service tax has been given back, its switch stays on and disabled and shows the
  // sale's whole service tax. Until then the amount comes from `refund.serviceTotal`.
  const refunded = isSet(sale.sale_service_tax_refunded);
  // Neither switch keeps a state of its own. Each is on when the sale says that it was refunded,
  // or while `confirming` names it, so it goes off again as soon as `confirming` is cleared
  // without a refund.
  return (
    <View style={[styles.card, styles.block]}>
      {served && (
        <Switch
          label="Devolver solo el impuesto de servicio"
          tip={SERVICE_TIP}
          on={refunded || confirming === 'service'}
          disabled={refunded}
          amount={moneyText(sale.currency, refunded ? sale.sale_total_service_tax : refund.serviceTotal)}
          onPress={() => void begin('service')}
        />
      )}
      <Switch
        label="Aplicar devolución de todos los ítems"
        tip="Aplica la devolución de todos los ítems y sus respectivos impuestos"
        on={isSet(sale.sale_is_refund_applied) || confirming === 'all'}
        disabled={isSet(sale.sale_is_refund_applied)}
        onPress={() => void begin('all')}
      />
    </View>
  );
});

interface SwitchProps {
  label: string;
  tip: string;
  on: boolean;
  disabled: boolean;
  /**
   * Already formatted as money. Without it, as for the switch of all items, the label stands
   * without brackets.
   */
  amount?: string;
  onPress: () => void;
}

/**
 * The caller decides whether it is on: a press only calls `onPress`, and the toggle's new value is
 * not used. Dimming and `disabled` cover the toggle alone, so the explanation can still be opened
 * after the refund was made.
 */
const Switch = ({ label, tip, on, disabled, amount, onPress }: SwitchProps) => (
  <ToggleRow style={styles.switch}>
    <View style={disabled && CommonStyles.disabled}>
      <Toggle label={label} value={on} onChange={onPress} disabled={disabled} />
    </View>
    <Text style={[CommonStyles.text, CommonStyles.fill]}>
      {label}
      {amount && <Text style={{ color: disabled ? Ink.faint : Ink.go }}> ({amount})</Text>}
    </Text>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Información: ${label}`}
      onPress={() => void tell(label, tip)}
      style={({ pressed }) => [styles.tip, pressed && CommonStyles.pressed]}
    >
      <Icon name="information-outline" color={Ink.faint} />
    </Pressable>
  </ToggleRow>
);

/**
 * The headings use the same `box` and `quantity` widths, gap and side padding as the rows, which
 * is what lines the columns up. Their text scaling is capped because those widths do not grow with
 * the font.
 */
const Lines = observer(function Lines({ refund }: { refund: Refund }) {
  return (
    <View style={styles.card}>
      <Text style={styles.title}>Devolución por ítem</Text>
      <View style={styles.columns}>
        <View style={styles.box} />
        <Text style={[styles.bold, styles.quantity]} maxFontSizeMultiplier={LARGEST}>
          Cant
        </Text>
        <Text style={[styles.bold, styles.quantity]} maxFontSizeMultiplier={LARGEST}>
          Dev
        </Text>
        <Text style={[styles.bold, CommonStyles.fill]}>Articulo y código</Text>
      </View>
      {refund.lines.map((line, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines keep their places, and one item may be there twice
        <SoldLine key={position} line={line} refund={refund} shaded={position % 2 === 1} />
      ))}
    </View>
  );
});

interface LineProps {
  line: RefundedProduct;
  refund: Refund;
  /**
   * True at positions 1, 3, 5 and so on, which gives the list its stripes.
   */
  shaded: boolean;
}

const SoldLine = observer(function SoldLine({ line, refund, shaded }: LineProps) {
  // With nothing left to give back, the line can no longer be ticked or unticked, and its box
  // takes the colour of a divider.
  const gone = remaining(line) <= 0;
  // An amount that cannot be read counts as 0, which is shown faint; a positive one takes the stop
  // colour.
  const returned = decimal(line.quantity_refunded) || 0;
  const { wide } = useShape();
  // A line sold as a fragment is marked in its name: " Arroz " becomes "Fracc - Arroz". The screen
  // reader hears the same name.
  const name = `${isSet(line.is_fragment) ? 'Fracc - ' : ''}${textOf(line.name).trim()}`;
  // The Cabys button is a sibling of the pressable row and not inside it, so pressing it does not
  // tick the line. It does not depend on the tick or on what is left, whereas `Details` is there
  // for ticked lines only.
  return (
    <View style={[styles.line, shaded && styles.shaded]}>
      <View style={wide && CommonStyles.row}>
        <Pressable
          accessibilityRole="checkbox"
          accessibilityLabel={spoken(name, quantityText(line.quantity))}
          aria-checked={line.is_selected}
          disabled={gone}
          onPress={() => refund.toggle(line)}
          style={({ pressed }) => [styles.tick, wide && CommonStyles.fill, pressed && CommonStyles.pressed]}
        >
          <View style={styles.box}>
            <Icon
              name={line.is_selected ? 'checkbox-marked' : 'checkbox-blank-outline'}
              size={28}
              color={gone ? Palette.divider : line.is_selected ? Ink.go : Ink.soft}
            />
          </View>
          <Text style={[styles.text, styles.quantity]}>{quantityText(line.quantity)}</Text>
          <Text style={[styles.text, styles.quantity, { color: returned > 0 ? Ink.stop : Ink.faint }]}>
            {quantityText(returned)}
          </Text>
          <Text style={[styles.text, CommonStyles.fill]}>{name}</Text>
        </Pressable>
        {refund.needsCabys && <Code line={line} refund={refund} />}
      </View>
      {line.is_selected && <Details line={line} refund={refund} />}
    </View>
  );
});

const Code = observer(function Code({ line, refund }: Omit<LineProps, 'shaded'>) {
  // A code of blanks trims to an empty text and is treated like a missing one: both read "No
  // definido" in the stop colour.
  const code = line.cabys_code?.trim();
  const { wide } = useShape();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Cabys de ${textOf(line.name)}: ${code || 'No definido'}`}
      onPress={() => refund.selectCabys(line)}
      style={({ pressed }) => [styles.code, wide && styles.codeBeside, pressed && CommonStyles.pressed]}
    >
      <Text style={[CommonStyles.note, !code && { color: Ink.stop }]}>Cabys: {code || 'No definido'}</Text>
      <Icon name="pencil" size={18} color={Ink.go} />
    </Pressable>
  );
});

const Details = observer(function Details({ line, refund }: Omit<LineProps, 'shaded'>) {
  const { wide } = useShape();
  // The fallbacks keep both selects working with empty lists when there is no value.
  // `reason_index` and `refund_type_index` are positions in these lists, so the items must not be
  // sorted or filtered here without translating the positions.
  const { reason_list = [], refund_type = [] } = refund.lists.value ?? {};
  // The quantity goes to `setQuantity` as typed, so reading it and setting `refund_quantity_error`
  // are left to `Refund`. The message names what remains of the line as the upper bound. On a wide
  // screen the three fields share one row in equal parts.
  return (
    <View style={[styles.details, wide && styles.detailsWide]}>
      <View style={wide && CommonStyles.fill}>
        <AmountField
          label="Cantidad"
          placeholder="0"
          value={String(line.refund_quantity)}
          error={line.refund_quantity_error && `Entre 0 y ${quantityText(remaining(line))}`}
          onChangeText={(text) => refund.setQuantity(line, text)}
        />
      </View>
      <View style={wide && CommonStyles.fill}>
        <SelectField
          label="Razón"
          items={reason_list}
          index={line.reason_index}
          onSelect={(position) => refund.setReason(line, position)}
        />
      </View>
      <View style={wide && CommonStyles.fill}>
        <SelectField
          label="Tipo devolución"
          items={refund_type}
          index={line.refund_type_index}
          onSelect={(position) => refund.setType(line, position)}
        />
      </View>
    </View>
  );
});

const Totals = observer(function Totals({ refund }: { refund: Refund }) {
  const { bottom } = useSafeAreaInsets();
  const { width } = useShape();
  const { currency } = refund.sale;
  // Formatted ahead because the text is used twice: it is shown, and `fitting` derives the font
  // size from it, together with the width less 175 (200 on a width of 375) and the size 22.
  const total = moneyText(currency, refund.cashTotal);
  return (
    <View style={[styles.totals, { paddingBottom: 12 + bottom }]}>
      <View style={CommonStyles.spread}>
        <Text style={styles.totalText}>Total crédito: </Text>
        <Text style={styles.totalText}>{moneyText(currency, refund.creditTotal)}</Text>
      </View>
      <View style={CommonStyles.spread}>
        <Text style={[styles.totalText, styles.bold]}>Total devolución: </Text>
        <Text
          style={[styles.totalText, styles.large, { fontSize: fitting(total, width - 175, 22) }]}
          testID="refund-total"
        >
          {total}
        </Text>
      </View>
    </View>
  );
});

/**
 * `code` is indented by 166 because the name in `tick` begins there: a box of 30, two quantities
 * of 56 and three gaps of 8. If one of those changes, the indent has to follow. `box` and
 * `quantity` must not shrink either, or a long name would push the columns out of line.
 */
const styles = StyleSheet.create({
  busy: { marginRight: 20 },
  scroll: { padding: 10, gap: 10, alignSelf: 'center', width: '100%', maxWidth: 900 },
  card: { backgroundColor: 'white', borderRadius: 8, overflow: 'hidden' },
  block: { padding: 14, gap: 4 },
  text: { fontSize: 15 },
  bold: { fontSize: 15, fontWeight: 'bold' },
  switch: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 52 },
  tip: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 17, fontWeight: 'bold', padding: 14, paddingBottom: 8, color: Ink.stop },
  columns: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 10 },
  box: { width: 30, flexShrink: 0 },
  quantity: { width: 56, flexShrink: 0 },
  line: { paddingHorizontal: 10 },
  shaded: { backgroundColor: Palette.light },
  tick: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 52 },
  // On a phone it stands below the name.
  code: { flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 44, paddingLeft: 166 },
  codeBeside: { paddingLeft: 8 },
  details: { paddingBottom: 8 },
  detailsWide: { flexDirection: 'row', gap: 16 },
  totals: { backgroundColor: Palette.footer, paddingHorizontal: 16, paddingTop: 12, gap: 4 },
  totalText: { color: 'white', fontSize: 16 },
  large: { flexShrink: 0, fontWeight: 'bold' },
});
