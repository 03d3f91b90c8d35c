import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Coupon } from '../../api/coupon';
import { currencyFormat } from '../../core/money';
import { router } from '../../core/router';
import { useBackButton } from '../../platform/backButton';
import { CompanyBar } from '../../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { ListRow } from '../../ui/ListRow';
import { ListView } from '../../ui/ListView';
import { CommonStyles } from '../../ui/styles';
import { Coupons } from './Coupons';

const leave = () => {
  router.replace('home');
  return true;
};

export default observer(function CouponsScreen() {
  const [coupons] = useState(() => new Coupons());
  const { list } = coupons;
  useEffect(() => void list.start(), [list]);
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="Cupones" onBack={leave}>
        <HeaderButton label="Agregar" icon="plus" onPress={coupons.add} />
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={coupons.selectCompany} />
      <ListView
        list={list}
        keyOf={({ id }) => id}
        icon="ticket-percent-outline"
        empty="¡No hay cupones registrados!"
        renderRow={(coupon) => <Row coupon={coupon} coupons={coupons} />}
      />
    </View>
  );
});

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
  screen: { backgroundColor: 'white' },
  swatch: { width: 44, height: 44, borderRadius: 22 },
});
