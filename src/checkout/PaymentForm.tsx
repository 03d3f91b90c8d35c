/*
 * Lets the cashier choose between paying at once and on credit, and enter how much comes in by
 * each method. The payment type lives in the Payment and the amounts, ticks and references in its
 * tenders, so these components only show and forward. onCredit ties the two sections together: it
 * unfolds the children of the first and turns the second from the payment itself into an optional
 * down payment.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { PixelRatio, Pressable, StyleSheet, Text, View } from 'react-native';
import { getPermission } from '../core/session';
import { misread } from '../core/typed';
import { CheckBox } from '../ui/CheckBox';
import { AmountField, Field } from '../ui/Field';
import type { IconName } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { useWidth } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import type { Payment } from './payment';
import { Section } from './Section';
import { METHODS, type Method } from './Tenders';

interface Props {
  checkout: Payment;
}

/**
 * The position is what counts: it goes to selectPaymentType, and 1 is read as credit below. A new
 * order here would swap the meaning of the buttons.
 */
const PAYMENT_TYPES = ['Contado', 'Crédito'];

/** At once or on credit; what a credit needs unfolds below. */
export const PaymentTypeSection = observer(function PaymentTypeSection({
  checkout,
  children,
}: Props & { children: ReactNode }) {
  // Without the permission the children disappear along with the choice, even if the sale is on
  // credit.
  const { isSale, onCredit, selectPaymentType } = checkout;
  if (!isSale || !getPermission('addsalebycreditbyuser')) return null;
  return (
    <Section title="Tipos de pago" icon="cash-register">
      <View style={styles.types} role="radiogroup">
        {PAYMENT_TYPES.map((name, index) => {
          // Both sides are booleans. On credit, index 0 compares true with false and stays plain,
          // while index 1 compares true with true and is marked.
          const chosen = onCredit === (index === 1);
          return (
            <Pressable
              key={name}
              accessibilityRole="radio"
              aria-checked={chosen}
              onPress={() => selectPaymentType(index)}
              style={[styles.type, chosen && styles.chosen]}
            >
              <Text style={[CommonStyles.text, chosen && styles.chosenText]}>{name}</Text>
            </Pressable>
          );
        })}
      </View>
      {onCredit && children}
    </Section>
  );
});

/**
 * An entry without a reference, such as cash, never gets the second field. The Record type makes
 * the compiler ask for an entry for every Method.
 */
const LABELS: Record<Method, { label: string; icon: IconName; reference?: string }> = {
  cash: { label: 'Efectivo', icon: 'hand-coin-outline' },
  card: { label: 'Tarjeta', icon: 'credit-card-outline', reference: 'Referencia pago de tarjeta' },
  bank: { label: 'Transferencia bancaria', icon: 'bank-outline', reference: 'Referencia de transacción' },
  check: { label: 'Cheque', icon: 'checkbook', reference: 'Referencia de número de cheque' },
};

/**
 * METHODS sets both which rows there are and their order; the method name is the key, so it must
 * not occur twice.
 */
export const TendersSection = observer(function TendersSection({ checkout }: Props) {
  return (
    <Section title={checkout.onCredit ? 'Abono inicial (Opcional)' : 'Métodos de pago'} icon="calculator">
      {METHODS.map((method) => (
        <TenderRow key={method} checkout={checkout} method={method} />
      ))}
    </Section>
  );
});

/** Room for a method's name; in large letters its amount stands below. */
const METHOD = 150;
/** A field that is narrower shows millions without its icon. */
const WITH_ICON = 190;

const TenderRow = observer(function TenderRow({ checkout, method }: Props & { method: Method }) {
  const { tenders, due } = checkout;
  const { label, icon, reference } = LABELS[method];
  // The view props go on the Pressable around the amount, so width is that of the field's column
  // and not of the window. In a row of 400 the 47% column is 188 wide, under 190, and drops the
  // icon; in a row of 420 it is about 197 and keeps it.
  const { width, view } = useWidth();
  const ticked = tenders.isTicked(method);
  const toggle = () => tenders.toggle(method);
  // An unticked row blocks touches on the inner view, so they land on the Pressable, which ticks
  // it; once ticked, the Pressable has no handler and the field takes them. It stays out of the
  // tab order, as the checkbox does the same job. At font scale 1.5 the name asks for 225, which
  // with the gap of 8 and an amount of 188 exceeds a row of 400, so the amount wraps.
  return (
    <>
      <View style={styles.tender}>
        <View style={{ flexGrow: 1, flexShrink: 1, flexBasis: METHOD * PixelRatio.getFontScale() }}>
          <CheckBox label={label} checked={ticked} onPress={toggle} />
        </View>
        {/* A tap on the grey field ticks the tender too. */}
        <Pressable
          {...view}
          onPress={ticked ? undefined : toggle}
          accessible={false}
          tabIndex={-1}
          style={styles.amount}
        >
          <View pointerEvents={ticked ? 'auto' : 'none'}>
            <AmountField
              accessibilityLabel={`Monto ${label}`}
              placeholder="0.00"
              icon={width < WITH_ICON ? undefined : icon}
              prefix={due.currency.symbol}
              value={tenders.amount(method)}
              editable={ticked}
              error={tenders.isWrong(method) && (misread(tenders.amount(method)) ?? 'Digite solo valores numéricos')}
              onChangeText={(text) => tenders.type(method, text)}
            />
          </View>
        </Pressable>
      </View>
      {reference && ticked && (
        <Field
          placeholder={reference}
          value={tenders.reference(method)}
          onChangeText={(text) => tenders.setReference(method, text)}
        />
      )}
    </>
  );
});

/**
 * The amount column stops growing at 200, which 47% reaches in a row of about 426; the name takes
 * the rest.
 */
const styles = StyleSheet.create({
  types: { flexDirection: 'row', gap: 8, marginBottom: 12 },
  type: {
    flex: 1,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    borderWidth: 1.5,
    borderColor: Palette.divider,
  },
  chosen: { backgroundColor: Palette.footer, borderColor: Palette.footer },
  chosenText: { color: 'white', fontWeight: 'bold' },
  tender: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, alignItems: 'flex-start' },
  amount: { width: '47%', maxWidth: 200 },
});
