/*
 * Puts one company's offline sale on the screen: a store gate comes first, and behind it a single
 * OfflineSale is built and handed to every view below. The views keep no sale state of their own
 * here; they read that object and call its methods, so header, work area, cart and dialogs stay in
 * step. Landscape shows work and cart side by side, while portrait shows one at a time, chosen by
 * the sale's page.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Company } from '../../api/session';
import { useBackButton } from '../../platform/backButton';
import { guardWork } from '../../platform/unsavedWork';
import { Sold } from '../../sale/sold';
import { DiscountDialog } from '../../sale/views/DiscountDialog';
import { PageStrip } from '../../sale/views/PageStrip';
import { headerColor } from '../../ui/HeaderBar';
import { useReturned } from '../../ui/returned';
import { useSceneWork } from '../../ui/sceneWork';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { itemIcon } from '../goods/words';
import { OfflineHeaderBar } from '../header/OfflineHeaderBar';
import { StoreGate } from '../opening/StoreGate';
import { TransferDialog } from '../transfer/TransferDialog';
import { OfflineCart } from './OfflineCart';
import { OfflineSale } from './OfflineSale';
import { OfflineWork } from './OfflineWork';
import { PaymentWindow } from './PaymentWindow';
import { useSwipe } from './swipe';
import { Windows } from './Windows';

interface Inputs {
  company: Company;
}

/** The sale screen that needs no connection. */
export default function OfflineScreen({ company }: Inputs) {
  // The child is a function, so no OfflineSale is created until the gate calls it.
  return <StoreGate company_id={company.id}>{() => <Selling company={company} />}</StoreGate>;
}

function Selling({ company }: Inputs) {
  // Loading the goods also brings settings, currencies and activities, because OfflineSale reads
  // them before its first page of products.
  const offline = useSceneWork(
    () => new OfflineSale(company),
    ({ goods }) => {
      void goods.start();
      return () => undefined;
    },
  );
  // The callback counts lines when it is called, so it needs no new render to be current. A chosen
  // customer without lines doesn't count as work.
  useEffect(() => guardWork(() => offline.sale.cart.lines.length > 0), [offline]);
  useReturned<'offline'>(offline.returned);
  // leave() waits for the cashier's answer, but the handler must reply at once, hence true without
  // awaiting it.
  useBackButton(() => {
    void offline.leave();
    return true;
  });
  // Turning the device swaps one layout for the other and unmounts it; cart and page survive
  // because they live in offline.
  const { landscape } = useShape();
  return (
    <View style={CommonStyles.screen}>
      {landscape ? <Sideways offline={offline} /> : <Upright offline={offline} />}
      <Windows offline={offline} />
      <DiscountDialog sale={offline.sale} />
      <PaymentWindow offline={offline} />
      <TransferDialog transfer={offline.transfer} />
    </View>
  );
}

interface Props {
  offline: OfflineSale;
}

/**
 * The handlers can be passed bare because OfflineSale binds its methods.
 */
const Header = observer(function Header({ offline }: Props) {
  const { money } = offline.sale;
  return (
    <OfflineHeaderBar
      company={offline.company}
      currencies={money.currencies}
      currency_index={money.index}
      setting={offline.setting}
      onBack={offline.leave}
      onClients={offline.showClients}
      onCurrency={money.select}
      onSync={offline.sync}
      onProform={offline.saveProform}
    />
  );
});

/**
 * The cart pane has no header above it, so it pads the top inset itself.
 */
const Sideways = ({ offline }: Props) => {
  const { top } = useSafeAreaInsets();
  return (
    <View style={styles.panes}>
      <View style={styles.work}>
        <Header offline={offline} />
        <OfflineWork offline={offline} />
      </View>
      <View style={[styles.cart, { paddingTop: top }]}>
        <OfflineCart offline={offline} />
      </View>
    </View>
  );
};

const FIRST = { title: `${Sold()}s`, icon: itemIcon };

const Upright = observer(function Upright({ offline }: Props) {
  const inCart = offline.page === 'cart';
  // A way of 1 opens the cart; any other value goes back to the catalogue.
  const swipe = useSwipe((way) => offline.showPage(way === 1 ? 'cart' : 'catalogue'));
  return (
    <>
      <Header offline={offline} />
      <PageStrip first={FIRST} page={offline.page} cart={offline.sale.cart} onShow={offline.showPage} />
      <View style={CommonStyles.fill} {...swipe}>
        {/* It stays below the cart, so that a look at the cart doesn't lose the place in a long list. */}
        <View style={CommonStyles.fill} aria-hidden={inCart}>
          <OfflineWork offline={offline} />
        </View>
        {inCart && (
          <View style={StyleSheet.absoluteFill}>
            <OfflineCart offline={offline} />
          </View>
        )}
      </View>
    </>
  );
});

/**
 * With 1000 points of width, 3 to 2 gives the work 600 and the cart 400.
 */
const styles = StyleSheet.create({
  panes: { flex: 1, flexDirection: 'row' },
  work: { flex: 3 },
  cart: { flex: 2, backgroundColor: headerColor, boxShadow: '-2px 0 6px rgba(0, 0, 0, 0.2)' },
});
