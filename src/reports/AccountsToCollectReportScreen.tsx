/*
 * Draws the report of credit sales with its filter fields, its totals and two pickers beside the
 * list. One AccountsToCollect lives as long as the screen, and the observer redraws from it. The
 * fields show report.draft, while the summary of choices and the company come from list.filter;
 * the answer brings the sellers, currencies and balances.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { ReceivablePage } from '../api/report';
import { storedCompanies } from '../core/session';
import { CustomerPicker } from '../customers/CustomerPicker';
import { CurrencyField } from '../ui/CurrencyField';
import { fieldStyles, Labelled } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Picture } from '../ui/Picture';
import { Ink } from '../ui/palette';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SearchPicker } from '../ui/SearchPicker';
import { CommonStyles } from '../ui/styles';
import { AccountsToCollect } from './AccountsToCollect';
import { ReceivableInvoiceCard } from './ReceivableInvoiceCard';
import { Totals } from './Totals';

type Seller = ReceivablePage['sellers'][number];

/**
 * Its id 0 is the filter's value for no particular seller, so picking this row lifts the
 * restriction without a special case in onSelect.
 */
const EVERYBODY: Seller = { id: 0, name: 'Todos', photo_url: null };

export default observer(function AccountsToCollectReportScreen() {
  // Passed as a function so that the store is created on the first render alone; a new one per
  // render would lose the filter and the open pickers.
  const [accounts] = useState(() => new AccountsToCollect());
  const { report } = accounts;
  const { list, draft, answer } = report;
  // Undefined when no company is stored at that position, hence the empty currency symbols and the
  // omitted customer picker below.
  const company = storedCompanies()[list.filter.company_index];
  const sellers = [EVERYBODY, ...(answer?.sellers ?? [])];
  const currencies = [{ id: 0, symbol: '', name: 'Todos' }, ...(answer?.currencies ?? [])];
  const nameOf = (rows: { id: number; name: string }[], wanted: number) =>
    wanted > 0 && rows.find(({ id }) => id === wanted)?.name;
  const { filter } = list;
  return (
    <>
      <SearchedListScreen
        searched={report}
        title="Cuentas por cobrar"
        onCompany={accounts.selectCompany}
        chosen={[nameOf(sellers, filter.seller_id), filter.customer?.name, nameOf(currencies, filter.currency_id)]}
        placeholder="Buscar factura"
        keyOf={({ sale_id }) => sale_id}
        renderRow={(sale) => (
          <ReceivableInvoiceCard sale={sale} onDetail={accounts.openDetail} onPayments={accounts.openPayments} />
        )}
        icon="cash-check"
        empty="No hay ventas para mostrar"
        footer={
          <Totals
            lines={[
              { label: 'Total vendido: ', symbol: company?.currency ?? '', amount: answer?.balance.total },
              { label: 'Total pendiente: ', symbol: company?.currency ?? '', amount: answer?.balance.balance },
            ]}
          />
        }
        fields={
          <>
            <Opener
              label="Vendedor"
              text={nameOf(sellers, draft.seller_id) || 'Todos'}
              onPress={() => accounts.showSellers(true)}
            />
            <Opener
              label="Cliente"
              text={draft.customer?.name ?? 'Todos'}
              onPress={() => accounts.showCustomers(true)}
            />
            <CurrencyField
              currencies={currencies}
              id={draft.currency_id}
              onSelect={(id) => report.set({ currency_id: id })}
            />
          </>
        }
      />
      <SearchPicker
        visible={accounts.show_sellers}
        title="Vendedores"
        items={sellers}
        isSelected={({ id }) => id === draft.seller_id}
        renderRow={renderSeller}
        onSelect={({ id }) => report.set({ seller_id: id })}
        onClose={() => accounts.showSellers(false)}
      />
      {company && (
        <CustomerPicker
          visible={accounts.show_customers}
          update={false}
          add={false}
          company={company}
          customer={draft.customer}
          selectCustomer={accounts.setClient}
          deleteCustomer={accounts.deleteClient}
          close={() => accounts.showCustomers(false)}
        />
      )}
    </>
  );
});

/**
 * Borrows the box of the input fields, but opens a picker instead of taking text. A long name is
 * cut to one line, so the box keeps its height.
 */
const Opener = ({ label, text, onPress }: { label: string; text: string; onPress: () => void }) => (
  <Labelled label={label}>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [fieldStyles.box, pressed && CommonStyles.pressed]}
    >
      <Text style={[CommonStyles.text, CommonStyles.fill]} numberOfLines={1}>
        {text}
      </Text>
      <Icon name="chevron-right" color={Ink.faint} />
    </Pressable>
  </Labelled>
);

/**
 * Declared outside the screen, so SearchPicker receives the same function at each render.
 * EVERYBODY passes through here too, with null as its photo_url.
 */
const renderSeller = ({ name, photo_url }: Seller) => (
  <View style={[CommonStyles.row, CommonStyles.fill, { gap: 12 }]}>
    <Picture
      folder={UploadPaths.USER_URL}
      file={photo_url}
      fallback="account"
      size={36}
      style={CommonStyles.imageContainer}
    />
    <Text style={[CommonStyles.text, CommonStyles.fill]}>{name}</Text>
  </View>
);
