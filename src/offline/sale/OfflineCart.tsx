/*
 * Draws the cart side of the offline sale: a head with seller and customer, the lines, the totals
 * and the buttons below. The parts read one shared OfflineSale and send taps back to its methods,
 * so no sale data is kept here. The outer component is no observer and only hands the object on;
 * head, customer, totals and foot each observe what they read, so a change redraws just the part
 * concerned.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import { currentUser, getPermission } from '../../core/session';
import { Sold } from '../../sale/sold';
import { CartFooter } from '../../sale/views/CartFooter';
import type { LineRules } from '../../sale/views/CartLine';
import { CartLines } from '../../sale/views/CartLines';
import { CartTotals } from '../../sale/views/CartTotals';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { TornEdge } from '../../ui/TornEdge';
import type { OfflineSale } from './OfflineSale';

interface Props {
  offline: OfflineSale;
}

/** Who sells what to whom, and what it comes to. */
export function OfflineCart({ offline }: Props) {
  // Made once and kept, so CartLines gets the same object at each redraw; its callbacks belong to
  // the offline of the first draw.
  const [rules] = useState<LineRules>(() => ({
    open: offline.editLine,
    remove: offline.sale.cart.remove,
    // No line is held back here, not even one that came from a proforma.
    canRemove: () => true,
  }));
  return (
    <View style={styles.panel}>
      <Head offline={offline} />
      <CartLines sale={offline.sale} rules={rules} />
      <Totals offline={offline} />
      <Foot offline={offline} />
    </View>
  );
}

const Head = observer(function Head({ offline }: Props) {
  const { company, proform_id, unloadProform } = offline;
  const { low } = useShape();
  // Compared with null, so that 0 would count as loaded too.
  const loaded = proform_id !== null;
  // The number of a loaded proforma takes the place of the cashier, whose name is empty without a
  // user. On a low screen this text shares one line with the company.
  const seller = loaded ? `Proforma No. ${proform_id}` : `Cajero: ${currentUser()?.name ?? ''}`;
  return (
    <>
      {!loaded && <TornEdge />}
      <View style={[styles.head, low && styles.low, loaded && styles.loaded]}>
        <View style={CommonStyles.fill}>
          <Text style={[CommonStyles.textBold, loaded && styles.onDark]} numberOfLines={1}>
            {low ? `${company.name} · ${seller}` : company.name}
          </Text>
          {!low && (
            <Text style={[styles.note, loaded && styles.onDark]} numberOfLines={1}>
              {seller}
            </Text>
          )}
          <Client offline={offline} loaded={loaded} />
        </View>
        {loaded && <Small icon="close" label="Quitar proforma" color="white" onPress={unloadProform} />}
      </View>
    </>
  );
});

/**
 * Tapping the name opens the client list whether or not somebody is chosen; the button beside it
 * removes the customer if there is one and opens the same list if not.
 */
const Client = observer(function Client({ offline, loaded }: Props & { loaded: boolean }) {
  const ink = loaded ? 'white' : Ink.soft;
  const { customer, selectCustomer } = offline.sale.cart;
  return (
    <View style={CommonStyles.row}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Cliente"
        onPress={offline.showClients}
        style={styles.client}
      >
        <Text style={[styles.note, { color: ink }]} numberOfLines={1}>
          Cliente:{' '}
          {customer ? (
            <Text style={styles.name}>{customer.name}</Text>
          ) : (
            <Text style={loaded ? styles.nobodyOnDark : styles.nobody}>No seleccionado</Text>
          )}
        </Text>
      </Pressable>
      {customer ? (
        <Small icon="trash-can-outline" label="Quitar cliente" color={ink} onPress={() => selectCustomer(null)} />
      ) : (
        <Small
          icon="account-plus"
          label="Seleccionar cliente"
          color={loaded ? 'white' : Ink.go}
          onPress={offline.showClients}
        />
      )}
    </View>
  );
});

interface SmallProps {
  icon: IconName;
  label: string;
  color: string;
  onPress: () => void;
}

/**
 * The label is there for screen readers, as the icon has no text of its own.
 */
const Small = ({ icon, label, color, onPress }: SmallProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.small, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={24} color={color} />
  </Pressable>
);

/**
 * Whether the totals are folded is kept in offline, so it outlasts this component.
 */
const Totals = observer(function Totals({ offline }: Props) {
  return <CartTotals sale={offline.sale} folds={offline.foldsTotals} onFold={offline.foldTotals} exonerates={false} />;
});

const Foot = observer(function Foot({ offline }: Props) {
  const { sale, clear, pay, showQuickItem } = offline;
  // Paying needs the permission possalepayment, adding a quick item the setting
  // allow_quick_product_pos; without them the footer gets null or false instead of a button.
  return (
    <CartFooter
      onClear={() => void clear()}
      pay={getPermission('possalepayment') ? { title: 'Facturar', icon: 'receipt-text-outline', onPress: pay } : null}
      add={isSet(sale.setting?.allow_quick_product_pos) && { lines: ['Agregar', Sold()], onPress: showQuickItem }}
    />
  );
});

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: 'white' },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    paddingVertical: 6,
    borderBottomWidth: 1,
    borderColor: Palette.divider,
  },
  low: { paddingVertical: 0 },
  loaded: { backgroundColor: Palette.footer },
  onDark: { color: 'white' },
  note: { fontSize: 15 },
  client: { flex: 1, minHeight: 44, justifyContent: 'center' },
  name: { fontWeight: 'bold' },
  nobody: { color: Palette.danger },
  nobodyOnDark: { color: '#ff9b94' },
  small: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
