/*
 * Shows the dialog that stands between the payment form and its registration. The Payment's
 * confirming value steers it: null keeps it closed, 'signature' adds the signing column, and other
 * values show the amount and, for a sale, the e-mail fields. Cancel and pay are the Payment's own
 * methods, so the dialog never moves to another step by itself. The parts read the same checkout,
 * and the signature drawing comes from the caller.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { Drawing } from '../platform/drawing';
import { Button } from '../ui/Button';
import { DrawingPad } from '../ui/DrawingPad';
import { emailInput, Field } from '../ui/Field';
import { Overlay } from '../ui/Overlay';
import { Ink } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, fitting } from '../ui/styles';
import { raiseShield } from '../ui/TapShield';
import { Toggle, ToggleRow } from '../ui/Toggle';
import { type Payment, restOf } from './payment';

interface Props {
  checkout: Payment;
}

interface LastStepProps extends Props {
  /** The keyboard of a phone held sideways leaves room for the fields only. */
  cramped: boolean;
  /** Where the customer signs; without it nobody does. */
  signature?: Drawing;
  /** Said below the change. */
  note?: string;
}

/** The change in large figures, where the invoice goes, who signs for it, and the button that registers the sale. */
export const LastStep = observer(function LastStep({ checkout, cramped, signature, note }: LastStepProps) {
  // Sale or credit payment changes only the wording and the e-mail fields here; both go through
  // the same pay.
  const { confirming, busy, isSale, cancel, pay } = checkout;
  const { width, wide, tablet } = useShape();
  // The signing column needs this step and a drawing as well: without a signature prop, the step
  // shows the first column alone.
  const signs = confirming === 'signature';
  // A phone held sideways has this button below the finger that tapped the one before.
  useEffect(() => {
    // Depends on the value of confirming and not just on the dialog being open, so the shield goes
    // up again when one step follows another. Closing sets null and raises nothing.
    if (confirming) raiseShield();
  }, [confirming]);
  // The card keeps 16 free across the window and stops at 500, or at 800 for signing on a wide
  // shape that is no tablet. A window of 400 gives 384; one of 900 gives 800 while signing on such
  // a phone and 500 otherwise.
  return (
    <Overlay visible={confirming !== null} onClose={cancel}>
      <View
        style={[CommonStyles.card, styles.card, { width: Math.min(width - 16, wide && !tablet && signs ? 800 : 500) }]}
        role="dialog"
        aria-label={isSale ? 'Facturar' : 'Abonar'}
      >
        <ScrollView style={styles.scroll} contentContainerStyle={styles.body} keyboardShouldPersistTaps="handled">
          <View style={CommonStyles.columns}>
            <View style={CommonStyles.column}>
              {!cramped && <Rest checkout={checkout} />}
              {note && <Text style={styles.note}>{note}</Text>}
              {isSale && <EmailFields checkout={checkout} />}
            </View>
            {signs && signature && (
              <View style={CommonStyles.column}>
                <Receiver checkout={checkout} />
                <DrawingPad drawing={signature} hint="Firma del cliente" />
              </View>
            )}
          </View>
        </ScrollView>
        {!cramped && (
          <View style={styles.buttons}>
            <Button
              label={signs ? 'Atras' : 'Cancelar'}
              kind="outline"
              color={Ink.faint}
              disabled={busy}
              onPress={cancel}
              style={styles.cancel}
            />
            <Button
              label={isSale ? 'Facturar' : 'Abonar'}
              icon="receipt-text-outline"
              color={Ink.go}
              busy={busy}
              onPress={pay}
              style={styles.pay}
            />
          </View>
        )}
      </View>
    </Overlay>
  );
});

/** What a phone leaves for the amount. */
const ROOM = 310;

/** To be read from where the customer stands. */
const Rest = observer(function Rest({ checkout }: Props) {
  // The text is made first because the font size depends on its length. The room is the window
  // less 48, at most 310: a window of 340 leaves 292, one of 400 would leave 352 and is held to
  // 310. fitting gets 54 as its last argument, and adjustsFontSizeToFit can still shrink the line
  // if the estimate is too large.
  const { atOnce, due } = checkout;
  const { width } = useShape();
  const text = due.show(restOf(checkout));
  return (
    <>
      <Text style={styles.title}>{atOnce ? 'Su cambio es' : 'Su saldo es'}</Text>
      <Text
        style={[styles.amount, { fontSize: fitting(text, Math.min(ROOM, width - 48), 54) }]}
        numberOfLines={1}
        adjustsFontSizeToFit
        testID="last-step-amount"
      >
        {text}
      </Text>
    </>
  );
});

/**
 * The address belongs to the customer, so without one the field shows an empty text. It stays in
 * view whether the switch is on or off, and any emailError leads to the same fixed message.
 */
const EmailFields = observer(function EmailFields({ checkout }: Props) {
  const { buyer } = checkout;
  return (
    <>
      <ToggleRow style={[CommonStyles.spread, styles.switch]}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>¿Enviar factura por correo electrónico?</Text>
        <Toggle label="¿Enviar factura por correo electrónico?" value={buyer.emails} onChange={buyer.switchEmail} />
      </ToggleRow>
      <Field
        placeholder="Correo electrónico"
        icon="email-outline"
        {...emailInput}
        value={buyer.customer?.email ?? ''}
        error={buyer.emailError && 'Debe escribir un correo electrónico válido'}
        onChangeText={buyer.setEmail}
      />
    </>
  );
});

/**
 * Stands above the drawing pad and appears only with it, since the name says who signed.
 */
const Receiver = observer(function Receiver({ checkout }: Props) {
  const { buyer } = checkout;
  return (
    <Field
      placeholder="Recibido por"
      icon="account-outline"
      autoCapitalize="words"
      value={buyer.receivedBy}
      onChangeText={buyer.setReceivedBy}
    />
  );
});

/**
 * The scroll area is as tall as its content until the card runs out of height; then it shrinks and
 * scrolls, and the buttons below stay in view. The flex values give the pay button twice the share
 * of cancel.
 */
const styles = StyleSheet.create({
  card: { flexShrink: 1, overflow: 'hidden' },
  scroll: { flexGrow: 0, flexShrink: 1 },
  body: { padding: 16, paddingBottom: 6 },
  title: { fontSize: 19, fontWeight: 'bold', textAlign: 'center' },
  amount: { fontWeight: 'bold', textAlign: 'center', marginBottom: 8 },
  note: { ...CommonStyles.note, fontSize: 15, textAlign: 'center', marginBottom: 8 },
  switch: { gap: 12, minHeight: 48, marginBottom: 6 },
  buttons: { flexDirection: 'row', gap: 12, padding: 16, paddingTop: 10 },
  cancel: { flex: 1, paddingHorizontal: 8 },
  pay: { flex: 2, minHeight: 56 },
});
