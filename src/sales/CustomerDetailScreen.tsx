/*
 * Shows one customer's details, the credit sales with their amounts and payment plans, and the
 * totals at the foot. A `CustomerAccount` made on mount loads the data and holds which dialog is
 * open. A card's menu calls its `open` with a sale; the seller picker or the plan dialog then
 * appears, and their choice goes back to the same object, which replaces or reloads the account.
 * Both ways out of the screen go through `leave`, so the list underneath hears of the return.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { decimal, isSet, whole } from '../api/answers';
import type { CustomerCreditAccount, CustomerCreditSale } from '../api/creditAccount';
import { UploadPaths } from '../api/paths';
import type { Company } from '../api/session';
import { router } from '../core/router';
import { moneyText, textOf } from '../core/shown';
import { useBackButton } from '../platform/backButton';
import { Avatar } from '../ui/Avatar';
import { EmptyState } from '../ui/EmptyState';
import { HeaderBar } from '../ui/HeaderBar';
import { Icon, type IconName } from '../ui/Icon';
import { Loaded } from '../ui/Loaded';
import { Ink, Palette } from '../ui/palette';
import { RowMenu } from '../ui/RowMenu';
import { useShape } from '../ui/shape';
import { CommonStyles, fitting } from '../ui/styles';
import { TornEdge } from '../ui/TornEdge';
import { UserPicker } from '../ui/UserPicker';
import { CustomerAccount } from './CustomerAccount';
import { PlanDialog } from './PlanDialog';
import { paymentType } from './saleState';

/** The agenda below may show what was changed here. */
const leave = () => {
  // Sent whether or not anything was changed. `Agenda.returned` does nothing without a set
  // `refresh`; with it, the agenda drops its filters and asks again.
  router.back({ refresh: 1 });
  return true;
};

interface Inputs {
  customer_id: number;
  company: Company;
}

export default observer(function CustomerDetailScreen({ customer_id, company }: Inputs) {
  // Built from the inputs of the first render. A later change of `customer_id` or `company` on a
  // mounted screen would not reach it.
  const [credits] = useState(() => new CustomerAccount(customer_id, company));
  // `credits` stays the same object, so the load starts once per mount. `void` matters here: an
  // effect may return only a cleanup function or nothing, not a promise.
  useEffect(() => void credits.account.start(), [credits]);
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="" onBack={leave} />
      <Loaded of={credits.account}>{(account) => <Account account={account} credits={credits} />}</Loaded>
      <UserPicker
        visible={credits.dialog === 'seller'}
        company={company}
        selectUser={(user) => void credits.selectSeller(user)}
        close={credits.close}
      />
      <PlanDialog credits={credits} />
    </View>
  );
});

interface AccountProps {
  account: CustomerCreditAccount;
  credits: CustomerAccount;
}

/**
 * Gets the loaded account from `Loaded`, but reads the totals from `credits`, which sums the sales
 * after multiplying each by its own exchange rate. The list's cards and the footer therefore
 * follow the same loaded sales.
 */
const Account = observer(function Account({ account, credits }: AccountProps) {
  const { wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  const columns = wide ? 2 : 1;
  // `FlatList` cannot change `numColumns` while mounted, so `key` makes a new list when the shape
  // changes. Each cell takes 100 / 2 = 50% in two columns, so a lone last card keeps half the
  // width instead of stretching.
  return (
    <>
      <FlatList
        key={columns}
        numColumns={columns}
        data={account.sales}
        keyExtractor={({ id }) => String(id)}
        contentContainerStyle={styles.list}
        ListHeaderComponent={<Person account={account} />}
        ListEmptyComponent={<EmptyState icon="receipt-text-outline" text="No hay ventas a crédito" />}
        renderItem={({ item }) => (
          <View style={{ width: `${100 / columns}%` }}>
            <CreditSaleCard sale={item} credits={credits} />
          </View>
        )}
      />
      <View style={[styles.footer, { paddingBottom: 12 + bottom }]}>
        <Total label="Total vendido: " text={moneyText(account.currency, credits.sold)} />
        <Total label="Total pendiente: " text={moneyText(account.currency, credits.pending)} />
      </View>
    </>
  );
});

const Total = ({ label, text }: { label: string; text: string }) => {
  const { width } = useShape();
  // The font size depends on the amount's text and the width left for it: a width of 400 passes
  // 235 to `fitting`. A longer label would need a larger deduction than 165.
  return (
    <View style={CommonStyles.spread}>
      <Text style={styles.totalLabel}>{label}</Text>
      <Text style={[styles.total, { fontSize: fitting(text, width - 165, 19) }]}>{text}</Text>
    </View>
  );
};

/**
 * The facts are rows of icon, label and text. The label is also the React key, so no two rows may
 * share one.
 */
const Person = ({ account }: { account: CustomerCreditAccount }) => {
  const rows: [IconName, string, string | null][] = [
    ['card-account-details-outline', 'Identification', account.identification],
    ['phone', 'Teléfono', account.phone],
    ['email-outline', 'Correo electrónico', account.email],
    ['map-marker-outline', 'Dirección', account.address],
  ];
  // A null, empty or blank text shows as "-", since trimming leaves nothing to display.
  return (
    <View style={[CommonStyles.card, styles.person]}>
      <View style={styles.who}>
        <Avatar folder={UploadPaths.CUSTOMER_URL} file={account.photo_url} name={account.name} size={64} round />
        <View style={CommonStyles.fill}>
          <Text style={CommonStyles.note}>Cliente</Text>
          <Text style={styles.name}>{account.name}</Text>
        </View>
      </View>
      <View style={CommonStyles.columns}>
        {rows.map(([icon, label, text]) => (
          <View key={label} style={[CommonStyles.column, styles.fact]}>
            <Icon name={icon} size={22} color={Ink.soft} />
            <View style={CommonStyles.fill}>
              <Text style={CommonStyles.note}>{label}</Text>
              <Text style={styles.text}>{text?.trim() || '-'}</Text>
            </View>
          </View>
        ))}
      </View>
    </View>
  );
};

/** The plan as people say it. */
function planOf({ date_type, credit_type, week_day, weekly_day_1, weekly_day_2, monthly_day }: CustomerCreditSale) {
  // `date_type` is used as a position: 1 picks the weekday, 2 both dates and 3 the day of the
  // month. These are the numbers `savePlan` sends as `plan.type + 1`. With type 2 and days 1 and
  // 16 the result is "1, 16". Type 0 gives null, and a number past 3 gives undefined.
  const days = [null, week_day, `${weekly_day_1}, ${weekly_day_2}`, monthly_day][whole(date_type)];
  // Null tells the card that no plan is set, and it then writes "No definido" in the stop colour.
  return days === null || days === undefined ? null : `${textOf(credit_type)} (${days})`.trim();
}

/**
 * Draws one sale as a paper slip. It holds no state: both menu entries hand the sale to `credits`,
 * which remembers it until the seller or plan is saved.
 */
function CreditSaleCard({ sale, credits }: { sale: CustomerCreditSale; credits: CustomerAccount }) {
  const { currency, current_credit_balance } = sale;
  const plan = planOf(sale);
  const owed = decimal(current_credit_balance) > 0;
  // The optional third part styles the label and the amount alike. The balance is in the stop
  // colour above 0 and in the go colour otherwise.
  const amounts: [string, unknown, object?][] = [
    ['Subtotal:', sale.subtotal],
    ['Descuento:', sale.discount],
    ['IVA:', sale.total_tax],
    ['Total:', sale.total, styles.bold],
    ['Pago inicial:', sale.initial_payment],
    ['Saldo:', current_credit_balance, [styles.bold, { color: owed ? Ink.stop : Ink.go }]],
  ];
  return (
    <View style={styles.sale}>
      <TornEdge />
      <View style={styles.paper}>
        <View style={styles.saleHead}>
          <Avatar folder={UploadPaths.USER_URL} file={sale.seller_photo_url} name={sale.seller_name} size={40} round />
          <View style={CommonStyles.fill}>
            <Text style={CommonStyles.textBold}>
              Factura #{sale.invoice_number}
              {isSet(sale.is_paid) && <Text style={{ color: Ink.go }}> Cancelado</Text>}
            </Text>
            <Text style={CommonStyles.note}>Vendedor: {sale.seller_name}</Text>
          </View>
          <RowMenu
            title={`No. ${textOf(sale.invoice_number)} - ${paymentType(sale)}`}
            entries={[
              {
                label: 'Cambiar vendedor',
                note: 'Cambiarle el vendedor a esta venta',
                icon: 'account-switch',
                // `open` checks the permission itself and shows a warning without it, so the entry
                // can stay visible to everyone. The plan entry below relies on the same check.
                onPress: () => credits.open('seller', sale),
              },
              {
                label: 'Cambiar fecha de pago',
                note: 'Cambiarle la fecha de pago a esta venta',
                icon: 'calendar-edit',
                // The dialog starts from the first type and first days, not from the plan this
                // sale has now.
                onPress: () => credits.open('plan', sale),
              },
            ]}
          />
        </View>
        <View style={styles.block}>
          <Text style={styles.text}>Fecha: {sale.date}</Text>
          <Text style={styles.text}>Consecutivo: {sale.invoice_number_hacienda || '-'}</Text>
          <Text style={styles.text}>
            Fechas de pago: {plan ?? <Text style={{ color: Ink.stop }}>{sale.credit_type} No definido</Text>}
          </Text>
        </View>
        <View style={styles.block}>
          {amounts.map(([label, amount, style]) => (
            <View key={label} style={CommonStyles.spread}>
              <Text style={[styles.text, style]}>{label}</Text>
              <Text style={[styles.text, style]}>{moneyText(currency, amount as string)}</Text>
            </View>
          ))}
        </View>
      </View>
      <TornEdge lower />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 1, padding: 6 },
  person: { margin: 6, padding: 14, gap: 12 },
  who: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  name: { fontSize: 20, fontWeight: 'bold' },
  fact: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
  text: { fontSize: 15 },
  bold: { fontWeight: 'bold' },
  sale: { margin: 6 },
  paper: { backgroundColor: 'white' },
  saleHead: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingLeft: 12, paddingVertical: 6 },
  block: { padding: 12, gap: 3, borderTopWidth: 1, borderTopColor: Palette.divider },
  footer: { backgroundColor: Palette.footer, paddingHorizontal: 16, paddingTop: 12, gap: 4 },
  totalLabel: { color: 'white', fontSize: 16 },
  total: { flexShrink: 0, color: 'white', fontWeight: 'bold' },
});
