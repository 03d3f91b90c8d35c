import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CustomerPicker } from '../customers/CustomerPicker';
import type { CheckoutRequest } from '../sale/CheckoutRequest';
import { HeaderBar } from '../ui/HeaderBar';
import { Overlay } from '../ui/Overlay';
import { useCramped, useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { raiseShield } from '../ui/TapShield';
import { Checkout } from './Checkout';
import { CreditPlanForm } from './CreditPlanForm';
import { CurrencyButton } from './CurrencyButton';
import { CustomerSection, DateSection, DocumentSection, ObservationsSection } from './DocumentForm';
import { LastStep } from './LastStep';
import { PaymentTypeSection, TendersSection } from './PaymentForm';
import { Totals } from './Totals';
import { lookAhead } from './twins';

interface Props {
  /** What is being paid; null closes the checkout. */
  request: CheckoutRequest | null;
}

/** What was typed and sent for a payment stays with it, also when all that is drawn is drawn anew. */
const checkouts = new WeakMap<CheckoutRequest, Checkout>();

function checkoutOf(request: CheckoutRequest): Checkout {
  const checkout = checkouts.get(request) ?? new Checkout(request);
  checkouts.set(request, checkout);
  return checkout;
}

/** The payment screen. Put it last in the screen that opens it, which it covers. */
export function CheckoutModal({ request }: Props) {
  const latest = useRef<{ checkout: Checkout; number: number }>(null);
  if (request && latest.current?.checkout.request !== request) {
    latest.current = { checkout: checkoutOf(request), number: (latest.current?.number ?? 0) + 1 };
  }
  const { checkout, number } = latest.current ?? {};
  // The second tap of a double tap comes when the payment is there, or gone: it would hit what then lies below it.
  useEffect(() => {
    if (latest.current) raiseShield(400);
    // Without a connection there is nothing to learn; the payment itself tells.
    if (request?.pay_type === 1) lookAhead(request.company.id).catch(() => undefined);
  }, [request]);
  return (
    <Overlay visible={request !== null} side="right" onClose={() => checkout?.close()}>
      {/* Nothing that was typed or signed for one payment is ever seen by the next. */}
      {checkout && <Page key={number} checkout={checkout} />}
    </Overlay>
  );
}

const Page = ({ checkout }: { checkout: Checkout }) => {
  const { width, landscape } = useShape();
  const { top } = useSafeAreaInsets();
  const [cramped, onLayout] = useCramped();
  const title = checkout.isSale ? 'Facturación' : 'Abono';
  return (
    <View
      style={[CommonStyles.screen, { width }, cramped && { paddingTop: top }]}
      onLayout={onLayout}
      role="dialog"
      aria-label={title}
    >
      {!cramped && (
        <HeaderBar title={title} onBack={checkout.close} backIcon="close">
          <CurrencyButton checkout={checkout} />
        </HeaderBar>
      )}
      {landscape ? <Sideways checkout={checkout} cramped={cramped} /> : <Upright checkout={checkout} />}
      <LastStep checkout={checkout} cramped={cramped} signature={checkout.signature} />
      <Customers checkout={checkout} />
    </View>
  );
};

/** What changes with every sale comes first, what seldom changes beside or below it. */
const Form = observer(function Form({ checkout, style }: { checkout: Checkout; style: ViewStyle }) {
  const { nameError } = checkout.buyer;
  const { numberError } = checkout.details.contingency;
  const scroll = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const documents = useRef<View>(null);
  // On a phone what is missing may be out of sight.
  useEffect(() => {
    if (nameError) scroll.current?.scrollTo({ y: 0 });
    else if (numberError && content.current) {
      documents.current?.measureLayout(content.current, (_left, top) => scroll.current?.scrollTo({ y: top }));
    }
  }, [nameError, numberError]);
  return (
    <ScrollView ref={scroll} style={style} keyboardShouldPersistTaps="handled">
      <View ref={content} style={styles.columns}>
        <View style={[styles.form, styles.column]}>
          <CustomerSection checkout={checkout} />
          <PaymentTypeSection checkout={checkout}>
            <Plan checkout={checkout} />
          </PaymentTypeSection>
          <TendersSection checkout={checkout} />
        </View>
        <View ref={documents} style={[styles.form, styles.column]}>
          <DocumentSection checkout={checkout} />
          <DateSection checkout={checkout} />
          <ObservationsSection checkout={checkout} />
        </View>
      </View>
    </ScrollView>
  );
});

const Plan = observer(function Plan({ checkout }: { checkout: Checkout }) {
  return <CreditPlanForm plan={checkout.plan} symbol={checkout.due.currency.symbol} />;
});

const Upright = ({ checkout }: { checkout: Checkout }) => (
  <>
    <Form checkout={checkout} style={styles.upright} />
    <Totals checkout={checkout} />
  </>
);

const Sideways = ({ checkout, cramped }: { checkout: Checkout; cramped: boolean }) => (
  <View style={styles.panes}>
    <Form checkout={checkout} style={CommonStyles.fill} />
    <Totals checkout={checkout} cramped={cramped} />
  </View>
);

const Customers = observer(function Customers({ checkout }: { checkout: Checkout }) {
  const { picker } = checkout;
  // On a phone its tabs lie where the finger has just tapped to pay.
  useEffect(() => {
    if (picker) raiseShield();
  }, [picker]);
  return (
    <CustomerPicker
      visible={picker !== null}
      update={picker === 'form'}
      add
      company={checkout.request.company}
      customer={checkout.buyer.customer}
      selectCustomer={checkout.selectCustomer}
      deleteCustomer={() => undefined}
      close={checkout.hideCustomers}
    />
  );
});

const styles = StyleSheet.create({
  // Above the keyboard of a small phone the detail of the totals gives way to the field being typed in.
  upright: { flex: 1, minHeight: 100 },
  form: { paddingHorizontal: 8, paddingTop: 8, gap: 8 },
  panes: { flex: 1, flexDirection: 'row' },
  columns: { flexDirection: 'row', flexWrap: 'wrap', paddingBottom: 8 },
  column: { flexGrow: 1, flexShrink: 1, flexBasis: 340 },
});
