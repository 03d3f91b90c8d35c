/*
 * Draws the service charge report by waiter, with fields to narrow it and a footer of totals.
 * ClientService owns the data and the actions; the screen reads its getters and passes its bound
 * methods on as callbacks. The fields work on report.draft and the summary of choices on
 * list.filter. Pressing a card leads through openWaiter to the detail screen.
 */
import { observer } from 'mobx-react-lite';
import { memo, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { WaiterServiceSummary } from '../api/report';
import { positionOf } from '../core/positions';
import { moneyText, textOf } from '../core/shown';
import { renderCurrencyButtonText, renderCurrencyDropdownRow } from '../ui/DropdownRenderers';
import { Icon } from '../ui/Icon';
import { Picture } from '../ui/Picture';
import { Ink } from '../ui/palette';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { ClientService } from './ClientService';
import { Card, Fact } from './card';
import { Totals } from './Totals';

export default observer(function ClientServiceReportScreen() {
  // Created once per mounted screen, so filter and rows survive its renders.
  const [service] = useState(() => new ClientService());
  const { report, currencies, base } = service;
  const { list, draft } = report;
  const { user_id, currency_id } = list.filter;
  // No row for everybody is added here, so id 0 has a name in the summary only if the answer
  // itself holds such a row. The same list serves positionOf and onSelect, and a position stands
  // for the same waiter in both.
  const users = report.answer?.users ?? [];
  return (
    <SearchedListScreen
      searched={report}
      title="Servicio al cliente"
      onCompany={service.selectCompany}
      chosen={[users.find(({ id }) => id === user_id)?.name, currencies.find(({ id }) => id === currency_id)?.name]}
      keyOf={({ id }) => id}
      renderRow={(waiter) => <WaiterCard waiter={waiter} base={base} onPress={service.openWaiter} />}
      icon="account-tie"
      empty="No hay datos que mostrar"
      footer={<ServiceTotals service={service} />}
      fields={
        <>
          <SelectField
            label="Saloneros"
            placeholder="Seleccione un salonero"
            items={users}
            index={positionOf(users, draft.user_id)}
            onSelect={(position) => report.set({ user_id: users[position].id })}
          />
          <SelectField
            label="Moneda"
            placeholder="Seleccione una moneda"
            items={currencies}
            index={positionOf(currencies, draft.currency_id)}
            buttonText={renderCurrencyButtonText}
            renderRow={renderCurrencyDropdownRow}
            onSelect={(position) => report.set({ currency_id: currencies[position].id })}
          />
        </>
      }
    />
  );
});

/**
 * An observer of its own, so that a change in the sums redraws the footer; the screen itself reads
 * neither totals nor total.
 */
const ServiceTotals = observer(function ServiceTotals({ service }: { service: ClientService }) {
  return (
    <Totals
      opened={false}
      currencies={service.totals}
      lines={[{ label: 'Total:', symbol: service.base, amount: service.total }]}
    />
  );
});

interface Props {
  waiter: WaiterServiceSummary;
  base: string;
  onPress: (waiter: WaiterServiceSummary) => void;
}

/**
 * The memo holds because onPress and base keep their identity: service.openWaiter is bound once
 * and base is a string. An inline arrow handed over as onPress would redraw the cards at each
 * render of the screen.
 */
const WaiterCard = memo(function WaiterCard({ waiter, base, onPress }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Ordenes de ${textOf(waiter.user_name)}`}
      onPress={() => onPress(waiter)}
      style={({ pressed }) => pressed && CommonStyles.pressed}
    >
      <Card>
        <View style={styles.row}>
          <Picture
            folder={UploadPaths.USER_URL}
            file={waiter.photo_url}
            fallback="account"
            size={52}
            style={styles.photo}
          />
          <View style={CommonStyles.fill}>
            <Text style={CommonStyles.textBold}>{waiter.user_name}</Text>
            <Fact label="Vendido:  " value={moneyText(base, waiter.total_sales)} />
            <Fact label="Imp serv: " value={moneyText(base, waiter.total_service_tax)} />
          </View>
          <Icon name="format-list-bulleted" size={28} color={Ink.soft} />
        </View>
      </Card>
    </Pressable>
  );
});

/**
 * The radius of 26 is half the picture's size of 52 and makes it round; change both together.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  photo: { borderRadius: 26 },
});
