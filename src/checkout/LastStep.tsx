import { observer } from 'mobx-react-lite';
import { StyleSheet, Switch, Text, View } from 'react-native';
import { Button } from '../core/Button';
import { Field } from '../core/Field';
import { currencyFormat } from '../core/money';
import { Overlay } from '../core/Overlay';
import { Palette } from '../core/palette';
import { CommonStyles } from '../core/styles';
import type { Checkout } from './Checkout';

interface Props {
  checkout: Checkout;
}

/** The change in large figures, where the invoice is sent to, and the button that registers the sale. */
export const LastStep = observer(function LastStep({ checkout }: Props) {
  const { confirming, cancel, pay, busy, isSale } = checkout;
  return (
    <Overlay visible={confirming === 'amount'} onClose={cancel}>
      <View style={[CommonStyles.card, styles.card]} role="dialog" aria-label="Confirmar">
        <Change checkout={checkout} />
        {isSale && <EmailFields checkout={checkout} />}
        <View style={styles.buttons}>
          <Button label="Cancelar" kind="outline" color="#5f6368" onPress={cancel} style={CommonStyles.fill} />
          <Button
            label={isSale ? 'Facturar' : 'Abonar'}
            color="#2e7d32"
            busy={busy}
            onPress={() => pay()}
            style={CommonStyles.fill}
          />
        </View>
      </View>
    </Overlay>
  );
});

const Change = observer(function Change({ checkout }: Props) {
  const { isSale, onCredit, change, balance, due } = checkout;
  const atOnce = isSale && !onCredit;
  return (
    <>
      <Text style={styles.title}>{atOnce ? 'Su cambio es' : 'Su saldo es'}</Text>
      <Text style={styles.amount} numberOfLines={1} adjustsFontSizeToFit testID="last-step-amount">
        {due.currency.symbol} {currencyFormat(atOnce ? change : balance)}
      </Text>
    </>
  );
});

const EmailFields = observer(function EmailFields({ checkout }: Props) {
  const { buyer } = checkout;
  return (
    <>
      <View style={[CommonStyles.spread, styles.switch]}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>¿Enviar factura por correo electrónico?</Text>
        <Switch
          accessibilityLabel="¿Enviar factura por correo electrónico?"
          value={buyer.emails}
          onValueChange={buyer.switchEmail}
          trackColor={{ true: Palette.main, false: Palette.divider }}
          thumbColor="white"
          {...{ activeThumbColor: 'white' }}
        />
      </View>
      <Field
        placeholder="Correo electrónico"
        icon="email-outline"
        inputMode="email"
        autoCapitalize="none"
        autoCorrect={false}
        value={buyer.customer?.email ?? ''}
        error={buyer.emailError && 'Debe escribir un correo electrónico válido'}
        onChangeText={buyer.setEmail}
      />
    </>
  );
});

const styles = StyleSheet.create({
  card: { width: '92%', maxWidth: 440, padding: 20 },
  title: { fontSize: 20, fontWeight: 'bold', textAlign: 'center' },
  amount: { fontSize: 34, fontWeight: 'bold', textAlign: 'center', marginVertical: 6 },
  switch: { gap: 12, minHeight: 48, marginBottom: 6 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 8 },
});
