/*
 * Renders one sale as a card, and exports the label-and-value line that other sales screens reuse.
 * The card holds no state: colours, stamp, payment type and balance are derived from the sale row
 * at each render through the helpers in saleState. The menu and the action buttons come from the
 * caller, which therefore decides what can be done with a sale.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { SaleRow } from '../api/salesHistory';
import { moneyText, textOf } from '../core/shown';
import { Icon, type IconName } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles, linesFor } from '../ui/styles';
import { balanceOf, colorsOf, isActive, isCredit, paymentType, STAMPS, stateOf } from './saleState';

/**
 * The menu is a ready-made node placed in the card's head; the card adds no behaviour to it.
 */
interface Props {
  sale: SaleRow;
  /** The three dots. */
  menu: ReactNode;
  /**
   * Labels must be unique within a card because they are the React keys. They are also read out by
   * screen readers, joined with the invoice number.
   */
  actions: readonly { label: string; icon: IconName; onPress: () => void }[];
}

/** One sale of the history: what it was, what became of it, and what is done with it most. */
export function SaleCard({ sale, menu, actions }: Props) {
  const { ground, border } = colorsOf(sale);
  // Not every state has a stamp; without one, nothing is laid over the body. When there is one, it
  // ignores touches, so it can't block what lies beneath.
  const stamp = STAMPS[stateOf(sale)];
  // The test for more than zero settles three things: the pending mark, the colour of the balance
  // and its text. A credit sale owing 500 shows that sum in the stop colour, while one at 0 or -3
  // shows a plain 0 in the go colour. The pending mark also needs the sale to be active, so an
  // inactive credit sale shows its balance without it.
  const owed = balanceOf(sale);
  return (
    <View style={[styles.card, { backgroundColor: ground, borderLeftColor: border }]}>
      <View style={styles.head}>
        <View style={CommonStyles.fill}>
          <Text style={CommonStyles.textBold}>
            No. {sale.sale_invoice_number} - {paymentType(sale)}
            {isCredit(sale) && isActive(sale) && owed > 0 && <Text style={styles.pending}> (Pendiente)</Text>}
          </Text>
          <Text style={CommonStyles.note}>Fecha: {sale.sale_date}</Text>
        </View>
        {menu}
      </View>
      <View style={styles.body}>
        <Line label="Cliente: " text={sale.client_name} />
        <Line label="Compañía: " text={sale.company_name} />
        <Line label="Consecutivo: " text={sale.sale_invoice_number_hacienda || '-'} />
        <View style={styles.amounts}>
          <Text style={styles.total}>Total: {moneyText(sale.currency, sale.sale_total)}</Text>
          {isCredit(sale) && (
            <Text style={[styles.total, { color: owed > 0 ? Ink.stop : Ink.go }]}>
              Saldo: {owed > 0 ? moneyText(sale.currency, owed) : `${textOf(sale.currency)} 0`}
            </Text>
          )}
        </View>
        {stamp && (
          <View style={styles.stampPlace} pointerEvents="none">
            <Text style={[styles.stamp, { color: stamp.color, borderColor: stamp.color }]}>{stamp.text}</Text>
          </View>
        )}
      </View>
      <View style={styles.actions}>
        {actions.map(({ label, icon, onPress }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            accessibilityLabel={`${label} factura No. ${textOf(sale.sale_invoice_number)}`}
            onPress={onPress}
            style={({ pressed }) => [styles.action, pressed && CommonStyles.pressed]}
          >
            <Icon name={icon} size={20} color={Ink.soft} />
            <Text style={styles.actionText}>{label}</Text>
          </Pressable>
        ))}
      </View>
    </View>
  );
}

/**
 * By default the text is soft in colour and limited to the number of lines that linesFor(1) gives.
 * With inFull both the limit and the soft colour go, so a long name can wrap.
 */
interface LineProps {
  label: string;
  /**
   * Null, undefined, empty and blank text all end as "No definido". Other text is trimmed, so "
   * Ana " shows as "Ana". A caller that wants another filler must pass it, as the card does with
   * "-" for an empty consecutivo.
   */
  text: string | null | undefined;
  /** In a record of its own; a list has one line for it. */
  inFull?: boolean;
}

/** A value that is missing is said to be. */
export const Line = ({ label, text, inFull = false }: LineProps) => (
  <Text style={[styles.line, !inFull && styles.soft]} numberOfLines={inFull ? undefined : linesFor(1)}>
    {label}
    {text?.trim() ? text.trim() : <Text style={{ color: Ink.stop }}>No definido</Text>}
  </Text>
);

/**
 * The body grows, so when a card is stretched the spare height goes there and the buttons stay at
 * the bottom edge. The stamp is positioned absolutely and takes no room from the lines, and the
 * card's hidden overflow clips whatever the rotation pushes past its border.
 */
const styles = StyleSheet.create({
  card: {
    flexGrow: 1,
    marginHorizontal: 6,
    marginTop: 10,
    borderRadius: 10,
    borderLeftWidth: 5,
    overflow: 'hidden',
  },
  head: { flexDirection: 'row', alignItems: 'flex-start', paddingLeft: 12, paddingTop: 10 },
  pending: { color: '#8a5200' },
  body: { flexGrow: 1, paddingHorizontal: 12, paddingBottom: 8, gap: 2 },
  line: { fontSize: 15 },
  soft: { color: Ink.soft },
  amounts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 18, marginTop: 2 },
  total: { fontSize: 16, fontWeight: 'bold' },
  stampPlace: { ...StyleSheet.absoluteFill, alignItems: 'flex-end', justifyContent: 'center', paddingRight: 20 },
  stamp: {
    fontSize: 24,
    fontWeight: 'bold',
    borderWidth: 3,
    borderRadius: 8,
    paddingHorizontal: 10,
    paddingVertical: 2,
    opacity: 0.6,
    transform: [{ rotate: '-25deg' }],
  },
  actions: { flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: Palette.divider },
  action: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6, minHeight: 48 },
  actionText: { fontSize: 15, color: Ink.soft },
});
