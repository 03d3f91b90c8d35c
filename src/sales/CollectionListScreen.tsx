/*
 * Puts an `Agenda` on screen as a list of days, each with a sale to be collected or a note that
 * there is none. One `Agenda` is made per mount and handed down to the calendar, the rows and the
 * filter fields. Taps in those parts call its methods, and the observers among them draw again
 * when its state changes. A payment begun from a row's menu shows up as `agenda.payment.checkout`,
 * which the modal beside the list takes as its request. The seller picker likewise opens and
 * closes by `agenda.choosingSeller`.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { SaleRow } from '../api/salesHistory';
import { CheckoutModal } from '../checkout/CheckoutModal';
import { getPermission } from '../core/session';
import { moneyText, textOf } from '../core/shown';
import { AgendaDay, NothingOnDay } from '../ui/AgendaDay';
import { Avatar } from '../ui/Avatar';
import { Button } from '../ui/Button';
import { CurrencyField } from '../ui/CurrencyField';
import { fieldStyles, Labelled } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { AgendaCalendar } from '../ui/MonthCalendar';
import { Ink, Palette } from '../ui/palette';
import { RowMenu } from '../ui/RowMenu';
import { useReturned } from '../ui/returned';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SelectField } from '../ui/SelectField';
import { CommonStyles, linesFor } from '../ui/styles';
import { UserPicker } from '../ui/UserPicker';
import { Agenda, type Due, OPTIONS } from './Agenda';
import { Line } from './SaleCard';
import { balanceOf, isActive, paymentType } from './saleState';

/**
 * The `chosen` texts describe the filter of the list, not the draft being edited in the fields. A
 * part that is not filtered gives false or undefined instead of a text: option 0 gives false,
 * option 2 gives "Abonados". The row key joins the day with the sale's id, so a day without a sale
 * still has a key of its own.
 */
export default observer(function CollectionListScreen() {
  // The initializer function runs on the first render only, so later renders keep the same agenda
  // with its answer, filter and running payment.
  const [agenda] = useState(() => new Agenda());
  const { searched, currencies } = agenda;
  const { option, seller, currency_id } = searched.list.filter;
  // Passed without its object, which works because `Agenda` binds its methods with `autoBind`. The
  // same holds for the other `agenda` methods given as props here.
  useReturned<'collectionList'>(agenda.returned);
  return (
    <SearchedListScreen
      searched={searched}
      title="Lista de cobros"
      onCompany={agenda.selectCompany}
      chosen={[
        option > 0 && OPTIONS[option].name,
        seller?.name,
        currency_id > 0 && currencies.find(({ id }) => id === currency_id)?.name,
      ]}
      placeholder="Buscar factura"
      keyOf={({ day, item }) => `${day} ${item?.sale_id}`}
      renderRow={(due) => <DueRow due={due} agenda={agenda} />}
      icon="calendar-check-outline"
      empty="No posee cobros para este día"
      columns={1}
      start={agenda.start}
      onRefresh={() => agenda.selectDay(searched.draft.date)}
      side={<Calendar agenda={agenda} />}
      fields={<Fields agenda={agenda} />}
    >
      <UserPicker
        visible={agenda.choosingSeller}
        company={searched.company}
        selectUser={agenda.selectSeller}
        close={agenda.hideSellers}
      />
      <CheckoutModal request={agenda.payment.checkout} />
    </SearchedListScreen>
  );
});

/**
 * Reads the chosen date and the answer inside its own observer, so a new answer can redraw the
 * marks without the parent passing anything but the agenda.
 */
const Calendar = observer(function Calendar({ agenda }: { agenda: Agenda }) {
  const { list, answer, today } = agenda.searched;
  // Marks a day only if the present answer holds at least one sale for it: two sales give true,
  // while an empty list, a missing day or no answer yet give false.
  const marked = (day: string) => !!answer?.items[day]?.length;
  return <AgendaCalendar date={list.chosen.date} onSelect={agenda.selectDay} marked={marked} today={today} />;
});

/**
 * Spreads the whole row into `AgendaDay`, so the day and its neighbours' data reach it unchanged;
 * only a row with an `item` gets a card.
 */
const DueRow = ({ due, agenda }: { due: Due; agenda: Agenda }) => (
  <AgendaDay {...due}>
    {due.item ? <Card sale={due.item} agenda={agenda} /> : <NothingOnDay text="No posee cobros para este día" />}
  </AgendaDay>
);

/**
 * The balance is worked out once and decides three things: whether a payment can be offered, the
 * colour of the amount, and the "Cancelado" mark, which needs exactly 0. A negative balance gets
 * the go colour but no mark.
 */
const Card = ({ sale, agenda }: { sale: SaleRow; agenda: Agenda }) => {
  const balance = balanceOf(sale);
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Avatar folder={UploadPaths.CUSTOMER_URL} file={sale.client_photo} name={sale.client_name} size={40} />
        <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={linesFor(2)}>
          {sale.client_name}
        </Text>
        <RowMenu
          title={`No. ${textOf(sale.sale_invoice_number)} - ${paymentType(sale)}`}
          entries={[
            {
              label: 'Ver detalles',
              note: 'Ver los detalles de la factura',
              icon: 'receipt-text-outline',
              onPress: () => agenda.show(sale),
            },
            {
              label: 'Ver Cliente',
              note: 'Ver la información del cliente',
              icon: 'account',
              // The customer's screen answers with `refresh` when it is left, and
              // `agenda.returned` then loads the list again.
              onPress: () => agenda.showCustomer(sale),
            },
            {
              label: 'Lista de abonos',
              note: 'Ver la lista de los abonos realizados',
              icon: 'format-list-bulleted',
              onPress: () => agenda.showPayments(sale),
            },
            isActive(sale) &&
              balance > 0 && {
                label: 'Aplicar abono',
                note: 'Aplicarle un abono a la venta',
                icon: 'hand-coin-outline',
                needs: 'addaccountsreceivablesale',
                // The entry exists only for an active sale with a balance above 0; otherwise
                // `false` stands in its place. These are the listed figures, so `CreditPayment`
                // checks both again on the sale it has just fetched.
                onPress: () => void agenda.pay(sale),
              },
          ]}
        />
      </View>
      <View style={styles.body}>
        <Line label="No Factura: " text={`${textOf(sale.sale_invoice_number)} - ${paymentType(sale)}`} />
        <Line label="Consecutivo: " text={sale.sale_invoice_number_hacienda || '-'} />
        <Line label="Vendedor: " text={sale.sale_cashier_name} />
        <Text style={styles.balance}>
          Saldo: <Text style={{ color: balance > 0 ? Ink.stop : Ink.go }}>{moneyText(sale.currency, balance)}</Text>
          {balance === 0 && <Text style={{ color: Ink.go }}> (Cancelado)</Text>}
        </Text>
      </View>
    </View>
  );
};

const Fields = observer(function Fields({ agenda }: { agenda: Agenda }) {
  const { searched, currencies } = agenda;
  // `set` is called apart from `searched`, so it has to keep working without its object in front.
  const { draft, set } = searched;
  return (
    <>
      <SelectField label="Estado" items={OPTIONS} index={draft.option} onSelect={(option) => set({ option })} />
      {getPermission('viewsellerlistinreceivablelist') && (
        <Labelled label="Vendedor">
          <Pressable
            accessibilityRole="combobox"
            accessibilityLabel={`Vendedor: ${draft.seller?.name ?? 'Todos'}`}
            onPress={agenda.showSellers}
            style={({ pressed }) => [fieldStyles.box, pressed && CommonStyles.pressed]}
          >
            <Icon name="account" size={22} color={Ink.faint} />
            <Text style={[CommonStyles.text, CommonStyles.fill]} numberOfLines={1}>
              {draft.seller?.name ?? 'Todos'}
            </Text>
            {draft.seller && <Button label="Todos" kind="text" onPress={() => agenda.selectSeller(null)} />}
          </Pressable>
        </Labelled>
      )}
      <CurrencyField currencies={currencies} id={draft.currency_id} onSelect={(id) => set({ currency_id: id })} />
    </>
  );
});

const styles = StyleSheet.create({
  card: { flex: 1, backgroundColor: 'white', borderBottomWidth: 1, borderBottomColor: Palette.divider },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingLeft: 10, backgroundColor: 'whitesmoke' },
  body: { padding: 10, gap: 2 },
  balance: { fontSize: 16, fontWeight: 'bold' },
});
