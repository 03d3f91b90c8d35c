/*
 * Takes the amount counted in the drawer before a shift begins and shows how it differs from the
 * balance the last shift left. One OpenCash holds the form, the difference and the sending, and
 * the screen redraws as it changes. Typing goes through count(), saving through open(), and going
 * back through leave(), which stays put while the form is locked.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { CashRegisterStatus } from '../api/cash';
import type { Company } from '../api/session';
import { moneyText, together } from '../core/shown';
import { FormField, FormScreen } from '../ui/FormScreen';
import { Icon, type IconName } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { Agreement } from './Agreement';
import { OpenCash } from './OpenCash';
import { knownAmount } from './shift';

interface Inputs {
  cash: CashRegisterStatus;
  company: Pick<Company, 'id'>;
}

export default observer(function OpenCashScreen(inputs: Inputs) {
  // The inputs are read on the first render only; later ones do not reach this OpenCash.
  const [opening] = useState(() => new OpenCash(inputs.cash, inputs.company));
  // The register is taken from `opening`, not from the inputs: sending may replace it with a newer
  // status, and the balance shown must be the one the difference was counted against.
  const { cash, form, unbalance, closureBalance } = opening;
  const currency = cash.currency ?? '';
  // The difference is a string here, '' until something is typed. That case gets its own '0',
  // everything else is turned into a number first.
  return (
    <FormScreen
      title="Administración de cajas"
      form={form}
      save="Abrir caja"
      onBack={opening.leave}
      onSave={opening.open}
      required={false}
      bar={
        <View style={styles.band}>
          <Fact icon="account-tie" label="Agente anterior: " value={cash.last_cashier ?? ''} />
          <Fact icon="calculator" label="Saldo de la caja: " value={moneyText(currency, closureBalance)} />
        </View>
      }
    >
      <FormField
        form={form}
        name="open_balance"
        label="Saldo contabilizado"
        placeholder="Saldo Contabilizado"
        amount
        prefix={currency}
        autoFocus
        maxLength={20}
        onChangeText={opening.count}
      />
      <Text style={styles.difference}>
        Descuadre: {currency} {unbalance === '' ? '0' : knownAmount(Number(unbalance))}
      </Text>
      <Agreement agree={form.values.agree} onChange={(agree) => form.set('agree', agree)} />
      <FormField form={form} name="observation" label="Observaciones" placeholder="Observaciones" multiline />
    </FormScreen>
  );
});

/**
 * Needs no observer: the screen reads the observed values and passes finished strings.
 */
const Fact = ({ icon, label, value }: { icon: IconName; label: string; value: string }) => (
  <View style={styles.fact}>
    <Icon name={icon} size={24} color="white" />
    <Text style={[CommonStyles.fill, styles.white]}>
      {label}
      <Text style={styles.value}>{together(value)}</Text>
    </Text>
  </View>
);

const styles = StyleSheet.create({
  band: { padding: 12, gap: 8, backgroundColor: Palette.footer },
  fact: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  white: { fontSize: 16, color: 'white' },
  value: { fontWeight: 'bold', fontVariant: ['tabular-nums'] },
  difference: { fontSize: 17, fontWeight: 'bold', marginBottom: 10, fontVariant: ['tabular-nums'] },
});
