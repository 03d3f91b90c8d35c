import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Coupon } from '../../api/coupon';
import { currencyFormat } from '../../core/money';
import { router } from '../../core/router';
import { useBackButton } from '../../platform/backButton';
import { CompanyBar } from '../../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { ListView } from '../../ui/ListView';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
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
  <View style={styles.row}>
    <View style={[styles.swatch, { backgroundColor: coupon.color }]} />
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.textBold} numberOfLines={1}>
        {coupon.name}
      </Text>
      <Text style={styles.note} numberOfLines={1}>
        Soc comercial: {coupon.partner_name}
      </Text>
      <Text style={styles.note}>
        Valor: {coupon.currency} {currencyFormat(coupon.value)}
      </Text>
    </View>
    <RowMenu
      title={coupon.name}
      entries={[
        { label: 'Editar', icon: 'pencil', onPress: () => coupons.edit(coupon) },
        { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void coupons.deleteCoupon(coupon) },
      ]}
    />
  </View>
);

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    flexGrow: 1,
    minHeight: 84,
    paddingLeft: 14,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  swatch: { width: 44, height: 44, borderRadius: 22 },
  note: { fontSize: 15, color: Ink.faint, marginTop: 1 },
});
