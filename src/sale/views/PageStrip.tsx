/*
 * Draws the two tabs that switch between the catalogue and the cart. The strip keeps no state: the
 * page in view comes in as a prop, a tap only asks for another through onShow, and the bar under a
 * title moves when the parent passes the new page back. The cart's count is read while the
 * observer renders, so an observable count redraws the strip without the parent's help.
 */
import { observer } from 'mobx-react-lite';
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native';
import { AppConfig, Edition } from '../../core/config';
import { quantityText } from '../../core/shown';
import { headerColor, headerInk } from '../../ui/HeaderBar';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink } from '../../ui/palette';
import { spoken } from '../../ui/spoken';
import type { Cart } from '../Cart';

/**
 * Read once, when the module loads, and so is the colour of the filled badge that depends on it.
 */
const EDITION = AppConfig.COMPANY_TYPE_ID;
/** A phone held upright shows either what can be sold or the cart. */
export type PageName = 'catalogue' | 'cart';

interface Props {
  /** What can be sold. */
  first: { title: string; icon: IconName };
  page: PageName;
  cart: Cart;
  onShow: (page: PageName) => void;
}

/** On an upright screen: what can be sold, or the cart with its number of units. */
export const PageStrip = observer(function PageStrip({ first, page, cart, onShow }: Props) {
  return (
    <View style={styles.strip} role="tablist">
      <Page {...first} selected={page === 'catalogue'} onPress={() => onShow('catalogue')} />
      <Page
        title="Facturar"
        icon="receipt-text-outline"
        selected={page === 'cart'}
        onPress={() => onShow('cart')}
        count={String(quantityText(cart.count))}
      />
    </View>
  );
});

interface PageProps {
  title: string;
  icon: IconName;
  selected: boolean;
  onPress: () => void;
  /**
   * Without it there is no badge. The text '0' leaves the badge dark, any other, such as '3',
   * fills it with colour.
   */
  count?: string;
}

/**
 * The bar below the label keeps its height of 5 on both tabs and only gains a colour on the
 * selected one, so the labels don't move when the page changes.
 */
const Page = ({ title, icon, selected, onPress, count }: PageProps) => (
  <Pressable
    role="tab"
    aria-selected={selected}
    aria-label={spoken(title, count)}
    onPress={() => {
      // Also on the tab that is already selected: a tap there changes no page but still puts the
      // keyboard away.
      Keyboard.dismiss();
      onPress();
    }}
    style={styles.page}
  >
    <View style={styles.label}>
      <Icon name={icon} size={22} color={headerInk} />
      <Text style={styles.title}>{title}</Text>
      {count !== undefined && (
        <View style={[styles.badge, count !== '0' && styles.filled]}>
          <Text style={styles.count}>{count}</Text>
        </View>
      )}
    </View>
    <View style={[styles.bar, selected && { backgroundColor: headerInk }]} />
  </Pressable>
);

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', backgroundColor: headerColor },
  page: { flex: 1 },
  label: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, minHeight: 44 },
  title: { color: headerInk, fontSize: 16, fontWeight: '600' },
  badge: {
    minWidth: 24,
    height: 24,
    borderRadius: 12,
    paddingHorizontal: 7,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.45)',
  },
  filled: { backgroundColor: EDITION === Edition.RESTAURANT ? Ink.go : Ink.stop },
  count: { color: 'white', fontSize: 14, fontWeight: 'bold' },
  bar: { height: 5 },
});
