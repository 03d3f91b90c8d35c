/*
 * Shows the payment of a sale without a connection, built from the sections of the ordinary
 * checkout. PaymentWindow lays the page over the sale screen while OfflineSale holds a payment;
 * PaymentPage also stands alone for a scene that has its own payment. The OfflinePayment is handed
 * to the sections as their checkout, so they read and change one shared object. The picker of
 * customers opens when that object gets its `clients`.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CurrencyButton } from '../../checkout/CurrencyButton';
import { CustomerSection, DateSection, DocumentSection, ObservationsSection } from '../../checkout/DocumentForm';
import { LastStep } from '../../checkout/LastStep';
import { PaymentTypeSection, TendersSection } from '../../checkout/PaymentForm';
import { Totals } from '../../checkout/Totals';
import { DateField } from '../../ui/DateField';
import { HeaderBar } from '../../ui/HeaderBar';
import { Overlay } from '../../ui/Overlay';
import { useCramped, useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { raiseShield } from '../../ui/TapShield';
import { ClientPicker } from './ClientPicker';
import type { Clients } from './Clients';
import type { OfflinePayment } from './OfflinePayment';
import type { OfflineSale } from './OfflineSale';

interface Props {
  payment: OfflinePayment;
}

/** The payment, over the whole sale screen. */
export const PaymentWindow = observer(function PaymentWindow({ offline }: { offline: OfflineSale }) {
  const { payment, endPayment } = offline;
  // Tells a payment that has just closed from a screen that has just been mounted: both have no
  // payment, but nothing was tapped in the second case.
  const opened = useRef(false);
  // The second tap of a double tap comes when the payment is there, or gone: it would hit what then lies below it.
  useEffect(() => {
    // Mounted without a payment, this does nothing. When one opens it raises the shield and notes
    // true; when it closes, the note is still true, so the shield goes up once more before the
    // note is cleared.
    if (payment || opened.current) raiseShield(400);
    opened.current = payment !== null;
  }, [payment]);
  // Without a payment there is no close method to call, so the overlay falls back on endPayment.
  return (
    <Overlay visible={payment !== null} side="right" onClose={payment?.close ?? endPayment}>
      {payment && <PaymentPage payment={payment} />}
    </Overlay>
  );
});

export const PaymentPage = ({ payment }: Props) => {
  const { width, landscape } = useShape();
  const { top } = useSafeAreaInsets();
  // When the page is cramped the header bar goes, and with it the button for the currency. The
  // page then keeps clear of the top inset by its own padding.
  const [cramped, onLayout] = useCramped();
  return (
    <View
      style={[CommonStyles.screen, { width }, cramped && { paddingTop: top }]}
      onLayout={onLayout}
      role="dialog"
      aria-label="Facturación"
    >
      {!cramped && (
        <HeaderBar title="Facturación" onBack={payment.close} backIcon="close">
          <CurrencyButton checkout={payment} />
        </HeaderBar>
      )}
      <View style={[CommonStyles.fill, landscape && styles.panes]}>
        <ScrollView style={styles.form} keyboardShouldPersistTaps="handled">
          <Form payment={payment} />
        </ScrollView>
        <Totals checkout={payment} cramped={landscape && cramped} exonerates={false} />
      </View>
      <LastStep
        checkout={payment}
        cramped={cramped}
        note="El correo electrónico se enviará cuando haya sincronizado las facturas con el servidor"
      />
      <Picker payment={payment} />
    </View>
  );
};

/** What changes with every sale comes first, what seldom changes beside or below it. */
const Form = ({ payment }: Props) => (
  <View style={styles.columns}>
    <View style={styles.column}>
      <CustomerSection checkout={payment} onType={payment.typeName} />
      <PaymentTypeSection checkout={payment}>
        <DueDate payment={payment} />
      </PaymentTypeSection>
      <TendersSection checkout={payment} />
    </View>
    <View style={styles.column}>
      <DocumentSection checkout={payment} />
      <DateSection checkout={payment} />
      <ObservationsSection checkout={payment} />
    </View>
  </View>
);

/**
 * An observer of its own, so that a new date redraws this field and not the whole form, which is a
 * plain component.
 */
const DueDate = observer(function DueDate({ payment }: Props) {
  return <DateField label="Fecha de vencimiento" value={payment.dueDate} onChange={payment.setDueDate} />;
});

const Picker = observer(function Picker({ payment }: Props) {
  // Keeps the last clients after payment.clients has become null, so the picker stays mounted with
  // its content and is told to hide through `visible`. Before the first opening there is nothing
  // to keep, and nothing is drawn.
  const latest = useRef<Clients>(null);
  latest.current = payment.clients ?? latest.current;
  return (
    latest.current && (
      <ClientPicker clients={latest.current} visible={payment.clients !== null} onClose={payment.hideCustomers} />
    )
  );
});

/**
 * Both columns ask for 340 points, so a form of 680 or more holds them side by side. On a narrower
 * one the second wraps below the first, and each grows to the full width.
 */
const styles = StyleSheet.create({
  panes: { flexDirection: 'row' },
  form: { flex: 1, minHeight: 100 },
  columns: { flexDirection: 'row', flexWrap: 'wrap', paddingBottom: 8 },
  column: { flexGrow: 1, flexShrink: 1, flexBasis: 340, paddingHorizontal: 8, paddingTop: 8, gap: 8 },
});
