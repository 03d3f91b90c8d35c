/*
 * Holds one `Pos` for as long as the sale screen is in use and joins it to the device: scanner
 * keys, the back button and the guard on unsaved work. Sideways, the catalogue and the cart stand
 * next to each other; upright, `pos.page` says which of them is on top. Both layouts show a
 * loading or failed state until `pos.upkeep` has finished, and only then the working parts. The
 * dialogs are drawn after the layout and open by the state of `pos`, so they work the same in both
 * shapes.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentProps, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Company } from '../api/session';
import { CheckoutModal } from '../checkout/CheckoutModal';
import { TakeAwayCheckout } from '../checkout/TakeAwayCheckout';
import { storedCode } from '../core/barcodes';
import { AppConfig, Edition } from '../core/config';
import { CustomerPicker } from '../customers/CustomerPicker';
import { useBackButton } from '../platform/backButton';
import { useScannerKeys } from '../platform/scannerKeys';
import { guardWork } from '../platform/unsavedWork';
import { OpenTable, UnsentBand } from '../restaurant/orders/OrderBands';
import { Sold } from '../sale/sold';
import { DiscountDialog } from '../sale/views/DiscountDialog';
import { PageStrip } from '../sale/views/PageStrip';
import { headerColor } from '../ui/HeaderBar';
import { LoadingOrFailed } from '../ui/ListView';
import { useReturned } from '../ui/returned';
import { useSceneWork } from '../ui/sceneWork';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { KeepingDialogs } from './documents/KeepingDialogs';
import { ExonerationDialog } from './ExonerationDialog';
import { ItemDialogs } from './items/ItemDialogs';
import { Pos } from './Pos';
import { PosHeaderBar } from './PosHeaderBar';
import { PosInvoicePanel } from './PosInvoicePanel';
import { PosMenu } from './PosMenu';
import { PosWork } from './PosWork';
import { PriceListSelector } from './PriceListSelector';

/** What can be sold beside the cart; on an upright screen one of the two, and the total on both. */
export default function PosScreen({ company }: { company: Company }) {
  const pos = useSceneWork(
    () => new Pos(company),
    (opened) => {
      // Not awaited, because the clean-up has to be returned at once. The layouts read
      // `pos.upkeep.loading` until the opening is through.
      void opened.open();
      // Handed over as a bare function, so `close` must not depend on being called as a method.
      return opened.close;
    },
  );
  // The function is asked later, not now, and so looks at the cart and the unsent changes of that
  // moment. Changes count even with an empty cart, since a dish that was just taken off may still
  // have to reach its order.
  useEffect(() => guardWork(() => pos.sale.cart.lines.length > 0 || pos.restaurant.order.changes.busy), [pos]);
  useReturned<'pos'>(pos.returned);
  useScannerKeys(
    (code) => pos.entry.scanByHand(storedCode(code)),
    () => pos.hearsScanner,
    pos.scannedInVain,
  );
  // Returns true without waiting, which by React Native's convention marks the press as handled.
  // Whether the sale is really left is decided in `leaving.home()`, which may ask first.
  useBackButton(() => {
    void pos.leaving.home();
    return true;
  });
  const { landscape } = useShape();
  return (
    <View style={CommonStyles.screen}>
      {landscape ? <Sideways pos={pos} /> : <Upright pos={pos} />}
      <Dialogs pos={pos} />
    </View>
  );
}

/**
 * The cart pane reaches the top edge beside the header bar, so it needs the safe area's inset
 * itself. It stays away while loading, which leaves the header and the loading state in the other
 * pane.
 */
const Sideways = observer(function Sideways({ pos }: { pos: Pos }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={styles.panes}>
      <View style={styles.work}>
        <PosHeaderBar pos={pos} />
        {pos.upkeep.loading ? (
          <LoadingOrFailed failed={pos.upkeep.failed} onRetry={pos.upkeep.retry} />
        ) : (
          <PosWork pos={pos} />
        )}
      </View>
      {!pos.upkeep.loading && (
        <View style={[styles.cart, { paddingTop: top }]}>
          <UnsentBand order={pos.restaurant.order} />
          <PosInvoicePanel pos={pos} />
        </View>
      )}
    </View>
  );
});

/**
 * Worked out once, when the module is loaded. The company type and the word that `Sold()` gives
 * must be settled by then; a later change doesn't reach this title.
 */
const FIRST: ComponentProps<typeof PageStrip>['first'] =
  AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR
    ? { title: 'Consultas', icon: 'doctor' }
    : { title: `${Sold()}s`, icon: 'package-variant' };

/**
 * The cart is laid over the working side instead of replacing it. The covered side stays mounted,
 * and `aria-hidden` keeps screen readers out of it meanwhile.
 */
const Upright = observer(function Upright({ pos }: { pos: Pos }) {
  const inCart = pos.page === 'cart';
  return (
    <>
      <PosHeaderBar pos={pos} />
      {pos.upkeep.loading ? (
        <LoadingOrFailed failed={pos.upkeep.failed} onRetry={pos.upkeep.retry} />
      ) : (
        <>
          <PageStrip first={FIRST} page={pos.page} cart={pos.sale.cart} onShow={pos.showPage} />
          <UnsentBand order={pos.restaurant.order} />
          {!inCart && <OpenTable order={pos.restaurant.order} />}
          <View style={CommonStyles.fill}>
            {/* It stays below the cart, so that a look at the cart doesn't lose the place in a long list. */}
            <View style={CommonStyles.fill} aria-hidden={inCart}>
              <PosWork pos={pos} />
            </View>
            {inCart && (
              <View style={StyleSheet.absoluteFill}>
                <PosInvoicePanel pos={pos} />
              </View>
            )}
          </View>
        </>
      )}
    </>
  );
});

/**
 * No observer: it passes on objects that `pos` holds and leaves the changing values to the
 * components below. A condition on such a value belongs in an observer, as in `Checkout`.
 */
const Dialogs = ({ pos }: { pos: Pos }) => (
  <>
    <ItemDialogs entry={pos.entry} />
    <DiscountDialog sale={pos.sale} />
    <ExonerationDialog exoneration={pos.sale.exoneration} />
    <PriceListSelector pos={pos} />
    <KeepingDialogs keeping={pos.keeping} />
    <Customers pos={pos} />
    <PosMenu pos={pos} />
    <Checkout pos={pos} />
  </>
);

const Checkout = observer(({ pos }: { pos: Pos }) => (
  <>
    <CheckoutModal request={pos.payment.checkout} />
    {AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && <TakeAwayCheckout request={pos.payment.takeAway} />}
  </>
));

/**
 * Choosing goes through `pos`, while taking the customer off goes straight to the cart with null.
 */
const Customers = observer(function Customers({ pos }: { pos: Pos }) {
  const { cart } = pos.sale;
  return (
    <CustomerPicker
      visible={pos.showsCustomers}
      update={false}
      add
      company={pos.company}
      customer={cart.customer}
      selectCustomer={pos.selectCustomer}
      deleteCustomer={() => cart.selectCustomer(null)}
      close={pos.hideCustomers}
    />
  );
});

const styles = StyleSheet.create({
  panes: { flex: 1, flexDirection: 'row' },
  work: { flex: 3 },
  cart: { flex: 2, backgroundColor: headerColor, boxShadow: '-2px 0 6px rgba(0, 0, 0, 0.2)' },
});
