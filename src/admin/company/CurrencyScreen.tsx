import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import type { CompanyCurrency } from '../../api/currency';
import { isBase } from '../../core/money';
import { textOf } from '../../core/shown';
import { DialogCard } from '../../ui/DialogCard';
import { FormField } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { ListScreen } from '../../ui/ListScreen';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { SearchPicker } from '../../ui/SearchPicker';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { Currencies, shownRate, type WorldCurrency } from './Currencies';

export default observer(function CurrencyScreen() {
  const [currencies] = useState(() => new Currencies());
  const { catalogue } = currencies;
  return (
    <ListScreen
      title="Administrador Monedas"
      onAdd={currencies.showPicker}
      list={currencies.list}
      keyOf={({ id }) => id}
      columns={1}
      icon="cash-multiple"
      empty="No hay monedas registradas"
      header={<Explanation />}
      renderRow={(currency) => <Row currency={currency} currencies={currencies} />}
    >
      <RateDialog currencies={currencies} />
      <SearchPicker<WorldCurrency>
        visible={currencies.picking}
        title="Monedas"
        items={catalogue.value}
        failed={catalogue.failed}
        onRetry={() => void catalogue.start()}
        renderRow={({ name, symbol }) => (
          <Text style={[CommonStyles.text, CommonStyles.fill]}>
            {name} <Text style={CommonStyles.note}>({symbol})</Text>
          </Text>
        )}
        onSelect={(currency) => void currencies.addCurrency(currency)}
        onClose={currencies.hidePicker}
      />
    </ListScreen>
  );
});

const Explanation = () => (
  <>
    <View style={styles.explanation}>
      <Icon name="alert-circle-outline" size={20} color={Ink.soft} />
      <Text style={styles.explanationText}>
        Los tipos de cambio mostrados a continuación son basados en el DOLAR, tomado de una base datos internacional.
        {'\n'}
        Para manejar el tipo de cambio de tú pais, puedes editar la moneda que desees en cualquier momento.
      </Text>
    </View>
    <View style={styles.heads}>
      <Text style={styles.inUse}>En uso</Text>
      <Text style={styles.head}>Moneda</Text>
    </View>
  </>
);

const Row = ({ currency, currencies }: { currency: CompanyCurrency; currencies: Currencies }) => (
  <ToggleRow style={styles.row}>
    <View style={styles.switch}>
      <Toggle
        label={`En uso: ${textOf(currency.name)}`}
        value={isSet(currency.is_selected)}
        onChange={(on) => void currencies.selectCurrency(currency, on)}
      />
    </View>
    <View style={CommonStyles.fill}>
      <Text style={isBase(currency) ? CommonStyles.textBold : CommonStyles.text} numberOfLines={2}>
        {currency.name}
      </Text>
      <Text style={styles.rate}>Tipo de cambio: {shownRate(currency)}</Text>
    </View>
    <RowMenu
      title={currency.name}
      entries={[
        // Only where somebody has set the rate of the base currency, it can be put right.
        (!isBase(currency) || shownRate(currency) !== '1') && {
          label: 'Editar tipo de cambio',
          icon: 'pencil',
          onPress: () => currencies.edit(currency),
        },
        !isBase(currency) && {
          label: 'Eliminar moneda',
          icon: 'delete',
          danger: true,
          onPress: () => void currencies.deleteCurrency(currency),
        },
      ]}
    />
  </ToggleRow>
);

const RateDialog = observer(function RateDialog({ currencies }: { currencies: Currencies }) {
  const { currency, rate } = currencies;
  const save = () => void currencies.updateCurrency();
  return (
    <DialogCard
      visible={currency !== null}
      title={currency?.name ?? ''}
      onClose={currencies.hideEditCurrency}
      action={{ label: 'Guardar', icon: 'content-save', onPress: save, disabled: rate.locked }}
    >
      <FormField
        form={rate}
        name="exchange_rate"
        amount
        label="Tipo de cambio"
        placeholder="Tipo de cambio"
        autoFocus
        onSubmitEditing={save}
      />
    </DialogCard>
  );
});

const styles = StyleSheet.create({
  explanation: { flexDirection: 'row', gap: 10, padding: 14, backgroundColor: Palette.alert_info },
  explanationText: { flex: 1, fontSize: 14, lineHeight: 20, color: Ink.soft },
  heads: { flexDirection: 'row', paddingTop: 14, paddingBottom: 6, paddingHorizontal: 14 },
  head: { fontSize: 14, fontWeight: 'bold', color: Ink.soft },
  inUse: { width: 76, fontSize: 14, fontWeight: 'bold', color: Ink.soft },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    flexGrow: 1,
    minHeight: 68,
    paddingLeft: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  switch: { width: 76, alignItems: 'flex-start' },
  rate: { fontSize: 15, color: Ink.faint, marginTop: 2 },
});
