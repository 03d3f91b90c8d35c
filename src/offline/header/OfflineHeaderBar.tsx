/*
 * Draws the header of the offline sale and keeps which of its two overlays, the printers or the
 * menu, is open. What the person picks goes to the caller through callbacks: the header itself
 * neither refreshes data nor holds the chosen currency. The menu is built from a table of data
 * groups, followed by an entry that opens the offline sales and, with the permission for it, one
 * for a proforma. A group is handed to the caller only after the person has agreed.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Currency, Flag } from '../../api/pos';
import type { Company } from '../../api/session';
import { router } from '../../core/router';
import { getPermission } from '../../core/session';
import { ask } from '../../platform/dialogs';
import { sold } from '../../sale/sold';
import { CurrencyButton } from '../../ui/CurrencyButton';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink } from '../../ui/palette';
import { Options } from '../../ui/SelectField';
import { CommonStyles } from '../../ui/styles';
import { itemIcon } from '../goods/words';
import type { GroupName } from '../store/refresh';
import { PrinterChooser } from './PrinterChooser';

interface Props {
  company: Company;
  currencies: readonly Currency[];
  /** Position of the currency that amounts are shown in. */
  currency_index: number;
  /**
   * May be null: the offline sales are then opened with electronic billing off.
   */
  setting: { is_electronic_billing_enabled: Flag | null } | null;
  onBack: () => void;
  onClients: () => void;
  onCurrency: (index: number) => void;
  /** After the person agreed to wait for it. */
  onSync: (group: GroupName) => void;
  /**
   * Reached from the menu alone, and only with the permission "addproform".
   */
  onProform: () => void;
}

/** The header of the sale without a connection. */
export function OfflineHeaderBar(props: Props) {
  const { currencies, currency_index, onBack, onClients, onCurrency } = props;
  // One value for both overlays, so the printers and the menu cannot be open together; null means
  // neither.
  const [open, setOpen] = useState<'printers' | 'menu' | null>(null);
  const close = () => setOpen(null);
  // An index outside the list gives an empty symbol, while an empty list gives a disabled button
  // in the same place. The overlays are mounted only while open, so the printers are read again at
  // each opening.
  return (
    <HeaderBar title="" onBack={onBack}>
      <HeaderButton label="Impresoras" icon="printer-outline" onPress={() => setOpen('printers')} />
      <HeaderButton label="Clientes" icon="account-group-outline" onPress={onClients} />
      {currencies.length > 0 ? (
        <CurrencyButton
          symbol={currencies[currency_index]?.symbol ?? ''}
          currencies={currencies}
          index={currency_index}
          onSelect={onCurrency}
        />
      ) : (
        <HeaderButton label="Moneda" icon="cash-multiple" onPress={() => undefined} disabled />
      )}
      <HeaderButton label="Mas" icon="dots-horizontal" onPress={() => setOpen('menu')} />
      {open === 'printers' && <PrinterChooser onClose={close} />}
      {open === 'menu' && <Menu {...props} onClose={close} />}
    </HeaderBar>
  );
}

/**
 * MenuRow draws the label, the icon and the mark; onPress is run by the menu with the position
 * that was selected.
 */
interface Entry {
  label: string;
  icon: IconName;
  /** Talks to the back end: it carries a small mark. */
  syncs?: boolean;
  onPress: () => void;
}

/**
 * One row for each group that can be refreshed, in the order of the menu; the group is what onSync
 * receives. The labels are put together once, when the module is loaded.
 */
const GROUPS: { group: GroupName; label: string; icon: IconName; question: string }[] = [
  {
    group: 'products',
    label: `Sincronizar ${sold()}s`,
    icon: itemIcon,
    question: '¿Desea sincronizar los productos?',
  },
  {
    group: 'printers',
    label: 'Sincronizar impresoras',
    icon: 'printer-outline',
    question: '¿Desea sincronizar las impresoras?',
  },
  {
    group: 'clients',
    label: 'Sincronizar clientes',
    icon: 'account-outline',
    question: '¿Desea sincronizar los clientes?',
  },
  {
    group: 'currencies',
    label: 'Sincronizar monedas',
    icon: 'cash-multiple',
    question: '¿Desea sincronizar las monedas?',
  },
  {
    group: 'settings',
    label: 'Sincronizar configuración',
    icon: 'cog-outline',
    question: '¿Desea sincronizar la configuración?',
  },
];

function Menu({ company, currencies, setting, onSync, onProform, onClose }: Props & { onClose: () => void }) {
  // Any answer but agreement ends here, and the caller hears nothing of it.
  const sync = async (group: GroupName, question: string) => {
    if (await ask(question, 'Esto puede tardar varios minutos', 'Aceptar')) onSync(group);
  };
  // The spread hands over a copy that may be changed, as the prop is readonly. The sales screen
  // gets a setting object in either case, with the flag at 0 when there is none.
  const openSales = () =>
    router.open('salesOffline', {
      company,
      currencies: [...currencies],
      setting: setting ?? { is_electronic_billing_enabled: 0 },
    });
  // The position in this array is what comes back on selection. The five groups take 0 to 4 and
  // the invoices 5; the proforma is 6, and without the permission that position does not exist.
  // The invoices carry the mark too, but open a screen and do not call onSync.
  const entries: Entry[] = [
    ...GROUPS.map(({ group, label, icon, question }) => ({
      label,
      icon,
      syncs: true,
      onPress: () => void sync(group, question),
    })),
    { label: 'Sincronizar facturas', icon: 'receipt-text-outline', syncs: true, onPress: openSales },
    ...(getPermission('addproform')
      ? [{ label: 'Crear Proforma', icon: 'file-document-plus-outline' as const, onPress: onProform }]
      : []),
  ];
  // No index is given because these are commands, none of which is the current one. Rows and
  // handler use the same array, so a position means the same entry to both.
  return (
    <Options
      title="Mas"
      items={entries}
      index={null}
      renderRow={(entry) => <MenuRow {...entry} />}
      onClose={onClose}
      onSelect={(position) => entries[position].onPress()}
    />
  );
}

const MenuRow = ({ label, icon, syncs }: Entry) => (
  <View style={styles.row}>
    <View style={styles.icon}>
      <Icon name={icon} size={28} color={Ink.soft} />
      {syncs && (
        <View style={styles.badge}>
          <Icon name="sync" size={12} color="white" />
        </View>
      )}
    </View>
    <Text style={[CommonStyles.text, CommonStyles.fill]}>{label}</Text>
  </View>
);

/**
 * The badge is a circle, its radius being half of its 16 points. It sits in the lower right corner
 * of a box of 34 that is larger than the icon of 28, so it covers only a corner of the icon.
 */
const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 16 },
  icon: { width: 34, height: 34 },
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 16,
    height: 16,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.go,
  },
});
