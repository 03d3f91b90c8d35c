import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Client } from '../api/customer';
import { UploadPaths } from '../api/paths';
import { router } from '../core/router';
import { getPermission } from '../core/session';
import { useBackButton } from '../platform/backButton';
import { CompanyBar } from '../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { ListRow } from '../ui/ListRow';
import { ListView } from '../ui/ListView';
import { useReturned } from '../ui/returned';
import { SearchField } from '../ui/SearchField';
import { CommonStyles } from '../ui/styles';
import { Customers } from './Customers';
import { Person, person } from './person';

const leave = () => {
  router.back();
  return true;
};

export default observer(function CustomerScreen() {
  const [customers] = useState(() => new Customers());
  const { list } = customers;
  useEffect(() => void list.start(), [list]);
  useReturned<'customer'>(customers.returned);
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title={`${Person()}s`} onBack={leave}>
        {getPermission('addcustomer') && <HeaderButton label="Agregar" icon="account-plus" onPress={customers.add} />}
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={customers.selectCompany} />
      <SearchField list={list} />
      <ListView
        list={list}
        keyOf={({ id }) => id}
        many
        icon="account-search"
        empty={`No hay ${person()}s registrados`}
        renderRow={(customer) => <Row customer={customer} customers={customers} />}
      />
    </View>
  );
});

const Row = ({ customer, customers }: { customer: Client; customers: Customers }) => (
  <ListRow
    name={customer.name}
    picture={{ folder: UploadPaths.CUSTOMER_URL, file: customer.photo_url, fallback: 'account' }}
    notes={[customer.identification]}
    entries={[
      { label: 'Editar cliente', icon: 'pencil', needs: 'editcustomer', onPress: () => customers.edit(customer) },
      {
        label: 'Eliminar cliente',
        icon: 'delete',
        needs: 'deletecustomer',
        danger: true,
        onPress: () => void customers.remove(customer),
      },
    ]}
  />
);

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
});
