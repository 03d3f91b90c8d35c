/*
 * Shows the coupons of one company as rows with their colour, partner and value, and offers to
 * add, edit or delete them. The screen holds one Coupons object, which owns the list and carries
 * out what is pressed.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Coupon } from '../../api/coupon';
import { currencyFormat } from '../../core/money';
import type { SceneInputs } from '../../core/scenes';
import { ListRow } from '../../ui/ListRow';
import { ListScreen } from '../../ui/ListScreen';
import { Coupons } from './Coupons';

export default function CouponsScreen({ company_index }: SceneInputs['coupons']) {
  // Made on the first render only: a company_index that changes later does not reach it.
  const [coupons] = useState(() => new Coupons(company_index));
  return (
    <ListScreen
      title="Cupones"
      onAdd={coupons.add}
      list={coupons.list}
      keyOf={({ id }) => id}
      icon="ticket-percent-outline"
      empty="¡No hay cupones registrados!"
      renderRow={(coupon) => <Row coupon={coupon} coupons={coupons} />}
    />
  );
}

/**
 * A missing partner or currency leaves its place in the note empty instead of printing
 * "undefined".
 */
const Row = ({ coupon, coupons }: { coupon: Coupon; coupons: Coupons }) => (
  <ListRow
    name={coupon.name}
    picture={<View style={[styles.swatch, { backgroundColor: coupon.color }]} />}
    notes={[
      `Soc comercial: ${coupon.partner_name ?? ''}`,
      `Valor: ${coupon.currency ?? ''} ${currencyFormat(coupon.value)}`,
    ]}
    entries={[
      { label: 'Editar', icon: 'pencil', onPress: () => coupons.edit(coupon) },
      { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void coupons.deleteCoupon(coupon) },
    ]}
  />
);

const styles = StyleSheet.create({
  swatch: { width: 44, height: 44, borderRadius: 22 },
});
