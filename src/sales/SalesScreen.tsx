/*
 * Draws the sales history on top of the general screen for searched lists, adding a band that
 * names the type shown, a card for each sale, and dialogs for the colour legend, e-mail and
 * payments. A `SalesHistory` made on mounting holds the state: the panel's fields read and write
 * its draft, while the band shows the filter in force. The cards call its methods directly, and
 * the e-mail and payment dialogs follow its `mailing` and `payment.checkout`; only the legend's
 * visibility is kept here.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import type { SaleRow } from '../api/salesHistory';
import { CheckoutModal } from '../checkout/CheckoutModal';
import { router } from '../core/router';
import { textOf } from '../core/shown';
import { isIOS } from '../platform/device';
import { CurrencyField } from '../ui/CurrencyField';
import { EmailDialog } from '../ui/EmailDialog';
import { Icon } from '../ui/Icon';
import { Overlay } from '../ui/Overlay';
import { Palette } from '../ui/palette';
import { RowMenu } from '../ui/RowMenu';
import { useReturned } from '../ui/returned';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { SaleCard } from './SaleCard';
import { type HistoryFilter, SalesHistory, TYPES } from './SalesHistory';
import { isActive, isCredit, LEGEND, paymentType } from './saleState';

type Inputs = Pick<HistoryFilter, 'company_index' | 'option' | 'start_date' | 'end_date'>;

export default observer(function SalesScreen(inputs: Inputs) {
  // The inputs only set the first filter. Later ones are ignored, since by then the filter belongs
  // to what the user has chosen.
  const [history] = useState(() => new SalesHistory(inputs));
  const { searched, list, mailing, currencies } = history;
  const { draft } = searched;
  const { currency_id } = list.filter;
  const [legend, setLegend] = useState(false);
  // Can be passed bare because `SalesHistory` binds its methods.
  useReturned<'sales'>(history.returned);
  // Runs once after mounting, ahead of the first press on "Ver detalles", which opens this scene.
  useEffect(() => router.preload('salesDetail'), []);
  // Entries of `chosen` may be false or undefined. The type is named only when a loaded list is
  // empty and not changing, and the currency only for an id above 0 that is among `currencies`.
  return (
    <SearchedListScreen
      searched={searched}
      title="Histórico de ventas"
      onCompany={(index) => void history.selectCompany(index)}
      chosen={[
        // Else the band says it.
        list.rows?.length === 0 && !list.changing && history.label,
        currency_id > 0 && currencies.find(({ id }) => id === currency_id)?.name,
      ]}
      placeholder="Buscar factura"
      keyOf={({ sale_id }) => sale_id}
      renderRow={(sale) => <Card sale={sale} history={history} />}
      icon="receipt-text-outline"
      empty="No hay ventas registradas"
      header={<Band history={history} onLegend={() => setLegend(true)} />}
      fields={
        <>
          <SelectField
            label="Tipo de factura"
            items={TYPES}
            index={draft.option}
            onSelect={(option) => searched.set({ option })}
          />
          <CurrencyField
            currencies={currencies}
            id={draft.currency_id}
            onSelect={(id) => searched.set({ currency_id: id })}
          />
        </>
      }
    >
      <Legend visible={legend} onClose={() => setLegend(false)} />
      <EmailDialog
        visible={mailing !== null}
        title="Enviar a:"
        email={mailing?.client_email}
        onSend={(email) => void history.send(email)}
        onClose={() => history.mail(null)}
      />
      <CheckoutModal request={history.payment.checkout} />
    </SearchedListScreen>
  );
});

/** What the list shows, and what its colours mean. */
const Band = observer(function Band({ history, onLegend }: { history: SalesHistory; onLegend: () => void }) {
  // The whole band is one button; its spoken label tells what a press explains, in place of the
  // invoice type written on it.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Significado de los colores"
      onPress={onLegend}
      style={({ pressed }) => [styles.band, pressed && CommonStyles.pressed]}
    >
      <Text style={styles.bandText}>{history.label}</Text>
      <Icon name="information-outline" color="white" />
    </Pressable>
  );
});

const Card = observer(function Card({ sale, history }: { sale: SaleRow; history: SalesHistory }) {
  const credit = isCredit(sale);
  const active = isActive(sale);
  // Refunding and voiding are offered under the same condition: the sale is still active and not
  // marked as refunded.
  const changeable = active && !isSet(sale.sale_is_refund_applied);
  // Shared by the card's buttons and its menu. `as const` keeps the icon's name a literal type
  // instead of a plain string.
  const print = { label: 'Imprimir', icon: 'printer', onPress: () => void history.print(sale) } as const;
  // Has no label of its own because the card says "Email" and the menu "Enviar email".
  const mail = { icon: 'email-outline', onPress: () => history.mail(sale) } as const;
  // False on iOS. The card's list of actions has to leave that out by spreading, whereas the menu
  // takes false in place of an entry, as it does for the other conditions.
  const share =
    !isIOS && ({ label: 'Compartir', icon: 'share-variant', onPress: () => void history.share(sale) } as const);
  return (
    <SaleCard
      sale={sale}
      actions={[print, { ...mail, label: 'Email' }, ...(share ? [share] : [])]}
      menu={
        <RowMenu
          title={`No. ${textOf(sale.sale_invoice_number)} - ${paymentType(sale)}`}
          entries={[
            { label: 'Ver detalles', icon: 'receipt-text-outline', onPress: () => history.show(sale) },
            credit && {
              label: 'Lista de abonos',
              icon: 'format-list-bulleted',
              // Stays available for a credit sale that is paid or voided, unlike "Aplicar abono",
              // which needs one that is active and unpaid.
              onPress: () => history.showPayments(sale),
            },
            credit &&
              active &&
              !isSet(sale.sale_is_paid) && {
                label: 'Aplicar abono',
                icon: 'hand-coin-outline',
                needs: 'addaccountsreceivablesale',
                onPress: () => history.pay(sale),
              },
            changeable && {
              label: 'Aplicar devolución',
              icon: 'keyboard-return',
              needs: 'addrefunds',
              // When that scene reports a refund, `history.returned` clears the search words and
              // loads the list again.
              onPress: () => history.refund(sale),
            },
            changeable && {
              label: 'Anular factura',
              icon: 'delete',
              danger: true,
              // The first `void` is the operator that drops the promise; the second is the method,
              // which asks before it voids anything.
              onPress: () => void history.void(sale),
            },
            { ...mail, label: 'Enviar email' },
            share,
            print,
          ]}
        />
      }
    />
  );
});

/**
 * A press on the card closes it as well as one outside. The rows are keyed by their text, so no
 * two entries of `LEGEND` may share one.
 */
const Legend = ({ visible, onClose }: { visible: boolean; onClose: () => void }) => (
  <Overlay visible={visible} onClose={onClose} closesOutside>
    <Pressable
      onPress={onClose}
      style={[CommonStyles.card, styles.legend]}
      role="dialog"
      aria-label="Significado de los colores"
    >
      {LEGEND.map(({ ground, border, text }) => (
        <View key={text} style={styles.meaning}>
          <View style={[styles.swatch, { backgroundColor: ground, borderColor: border }]} />
          <Text style={CommonStyles.text}>{text}</Text>
        </View>
      ))}
    </Pressable>
  </Overlay>
);

/**
 * The swatch is a circle because its radius of 15 is half its side of 30; the border has to be
 * wide enough to show its own colour, as the legend explains ground and border together.
 */
const styles = StyleSheet.create({
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 48,
    paddingHorizontal: 14,
    backgroundColor: Palette.footer,
  },
  bandText: { color: 'white', fontSize: 16, fontWeight: 'bold' },
  legend: { padding: 18, gap: 14, maxWidth: '92%' },
  meaning: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  swatch: { width: 30, height: 30, borderRadius: 15, borderWidth: 3 },
});
