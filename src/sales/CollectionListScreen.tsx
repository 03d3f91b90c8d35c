import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { UploadPaths } from '../api/paths';
import type { SaleRow } from '../api/sales';
import { CheckoutModal } from '../checkout/CheckoutModal';
import { weekday } from '../core/calendar';
import { router } from '../core/router';
import { getPermission } from '../core/session';
import { useBackButton } from '../platform/backButton';
import { Avatar } from '../ui/Avatar';
import { Button } from '../ui/Button';
import { CompanyBar } from '../ui/CompanyBar';
import { renderCurrencyButtonText, renderCurrencyDropdownRow } from '../ui/DropdownRenderers';
import { Field, fieldStyles, Labelled } from '../ui/Field';
import { FilterPanel } from '../ui/FilterPanel';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { Icon } from '../ui/Icon';
import { Loaded } from '../ui/Loaded';
import { MonthCalendar } from '../ui/MonthCalendar';
import { Ink, Palette } from '../ui/palette';
import { RowMenu } from '../ui/RowMenu';
import { useReturned } from '../ui/returned';
import { SelectField } from '../ui/SelectField';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { UserPicker } from '../ui/UserPicker';
import { Agenda, OPTIONS } from './Agenda';
import { Line } from './SaleCard';
import { balanceOf, isActive, money, paymentType } from './saleState';

const leave = () => {
  router.back();
  return true;
};

export default observer(function CollectionListScreen() {
  const [agenda] = useState(() => new Agenda());
  const { landscape } = useShape();
  useEffect(() => void agenda.days.start(), [agenda]);
  useReturned(agenda.returned);
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Lista de cobros" onBack={leave}>
        <HeaderButton label="Buscar" icon="magnify" onPress={agenda.showSearch} />
      </HeaderBar>
      <CompanyBar index={agenda.company_index} onSelect={agenda.selectCompany} />
      <View style={landscape ? styles.beside : CommonStyles.fill}>
        <View style={landscape && styles.calendar}>
          <Calendar agenda={agenda} folds={!landscape} />
        </View>
        <View style={CommonStyles.fill}>
          <Loaded of={agenda.days}>{() => <Days agenda={agenda} />}</Loaded>
        </View>
      </View>
      <SearchPanel agenda={agenda} />
      <UserPicker
        visible={agenda.choosingSeller}
        company={agenda.company}
        selectUser={agenda.selectSeller}
        close={agenda.hideSellers}
      />
      <CheckoutModal request={agenda.payment.checkout} />
    </View>
  );
});

const Calendar = observer(function Calendar({ agenda, folds }: { agenda: Agenda; folds: boolean }) {
  const { marks } = agenda;
  return (
    <MonthCalendar
      key={String(folds)}
      date={agenda.date}
      onSelect={agenda.selectDay}
      marked={(day) => !!marks[day]?.length}
      folds={folds}
    />
  );
});

interface Row {
  day: string;
  first: boolean;
  sale: SaleRow | null;
}

/** From the chosen day on. */
const Days = observer(function Days({ agenda }: { agenda: Agenda }) {
  const { bottom } = useSafeAreaInsets();
  const rows: Row[] = agenda.list
    .filter(({ day }) => day >= agenda.date)
    .flatMap<Row>(({ day, sales }) =>
      sales.length
        ? sales.map((sale, position) => ({ day, first: position === 0, sale }))
        : [{ day, first: true, sale: null }],
    );
  return (
    <FlatList
      data={rows}
      keyExtractor={({ day, sale }) => `${day} ${sale?.sale_id}`}
      contentContainerStyle={{ paddingBottom: 16 + bottom }}
      onRefresh={() => agenda.selectDay(agenda.date)}
      refreshing={false}
      renderItem={({ item: { day, first, sale } }) => (
        <View style={[styles.row, first && styles.first]}>
          <View style={styles.day}>
            {first && (
              <>
                <Text style={styles.number}>{Number(day.slice(8))}</Text>
                <Text style={styles.weekday}>{weekday(day)}</Text>
              </>
            )}
          </View>
          {sale ? <Card sale={sale} agenda={agenda} /> : <NothingDue />}
        </View>
      )}
    />
  );
});

const NothingDue = () => (
  <View style={[styles.card, styles.nothing]}>
    <Icon name="calendar-check-outline" color={Ink.faint} />
    <Text style={styles.nothingText}>No posee cobros para este día</Text>
  </View>
);

const Card = ({ sale, agenda }: { sale: SaleRow; agenda: Agenda }) => {
  const balance = balanceOf(sale);
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Avatar folder={UploadPaths.CUSTOMER_URL} file={sale.client_photo} name={sale.client_name} size={40} />
        <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={2}>
          {sale.client_name}
        </Text>
        <RowMenu
          title={`No. ${sale.sale_invoice_number} - ${paymentType(sale)}`}
          entries={[
            { label: 'Ver detalles', icon: 'receipt-text-outline', onPress: () => agenda.show(sale) },
            { label: 'Ver Cliente', icon: 'account', onPress: () => agenda.showCustomer(sale) },
            { label: 'Lista de abonos', icon: 'format-list-bulleted', onPress: () => agenda.showPayments(sale) },
            isActive(sale) &&
              balance > 0 && {
                label: 'Aplicar abono',
                icon: 'hand-coin-outline',
                needs: 'addaccountsreceivablesale',
                onPress: () => agenda.pay(sale),
              },
          ]}
        />
      </View>
      <View style={styles.body}>
        <Line label="No Factura: " text={`${sale.sale_invoice_number} - ${paymentType(sale)}`} />
        <Line label="Consecutivo: " text={sale.sale_invoice_number_hacienda || '-'} />
        <Line label="Vendedor: " text={sale.sale_cashier_name} />
        <Text style={styles.balance}>
          Saldo: <Text style={{ color: balance > 0 ? Ink.stop : Ink.go }}>{money(sale.currency, balance)}</Text>
          {balance === 0 && <Text style={{ color: Ink.go }}> (Cancelado)</Text>}
        </Text>
      </View>
    </View>
  );
};

const SearchPanel = observer(function SearchPanel({ agenda }: { agenda: Agenda }) {
  const { draft, edit, currencies } = agenda;
  const currency = currencies.findIndex(({ id }) => id === draft.currency_id);
  return (
    <FilterPanel visible={agenda.searching} onClose={agenda.hideSearch} onSearch={agenda.search}>
      <Field
        label="Buscar"
        icon="magnify"
        placeholder="Buscar factura"
        autoCorrect={false}
        returnKeyType="search"
        value={draft.search}
        onChangeText={(search) => edit({ search })}
        onSubmitEditing={agenda.search}
      />
      <SelectField label="Estado" items={OPTIONS} index={draft.option} onSelect={(option) => edit({ option })} />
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
      <SelectField
        label="Moneda"
        items={currencies}
        index={Math.max(0, currency)}
        buttonText={renderCurrencyButtonText}
        renderRow={renderCurrencyDropdownRow}
        onSelect={(index) => edit({ currency_id: currencies[index].id })}
      />
    </FilterPanel>
  );
});

const styles = StyleSheet.create({
  beside: { flex: 1, flexDirection: 'row' },
  calendar: { width: 360, backgroundColor: Palette.footer },
  row: { flexDirection: 'row' },
  first: { marginTop: 10 },
  day: { width: 62, alignItems: 'center', paddingTop: 10, backgroundColor: Palette.footer },
  number: { fontSize: 28, fontWeight: 'bold', color: 'white' },
  weekday: { fontSize: 14, color: 'white' },
  card: { flex: 1, backgroundColor: 'white', borderBottomWidth: 1, borderBottomColor: Palette.divider },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingLeft: 10, backgroundColor: 'whitesmoke' },
  body: { padding: 10, gap: 2 },
  balance: { fontSize: 16, fontWeight: 'bold' },
  nothing: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 10, minHeight: 76 },
  nothingText: { fontSize: 15, color: Ink.faint },
});
