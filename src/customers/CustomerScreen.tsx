/*
 * Lists the customers of one company, with search, and offers to add, edit and delete them. A
 * single Customers object, made at the first render, holds the paged list; ListScreen gets that
 * list and the object's methods as plain callbacks, which works because Customers binds them. Each
 * row hands its own customer back to the same object.
 */
import { useEffect, useState } from 'react';
import type { Client } from '../api/customer';
import { UploadPaths } from '../api/paths';
import { router } from '../core/router';
import { getPermission } from '../core/session';
import { ListRow } from '../ui/ListRow';
import { ListScreen } from '../ui/ListScreen';
import { Customers } from './Customers';
import { Person, person } from './person';

export default function CustomerScreen() {
  const [customers] = useState(() => new Customers());
  // Once per mount, after the first render, so that the form is asked for before anybody presses
  // add or edit.
  useEffect(() => router.preload('addCustomer'), []);
  return (
    <ListScreen
      title={`${Person()}s`}
      onAdd={getPermission('addcustomer') && customers.add}
      addIcon="account-plus"
      onCompany={customers.selectCompany}
      onSaved={customers.refresh}
      search
      list={customers.list}
      keyOf={({ id }) => id}
      many
      icon="account-search"
      empty={`No hay ${person()}s registrados`}
      renderRow={(customer) => <Row customer={customer} customers={customers} />}
    />
  );
}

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
        // The label opens no dialog here: remove asks for the confirmation itself before anything
        // is sent.
        onPress: () => void customers.remove(customer),
      },
    ]}
  />
);
