/*
 * Shows the side menu: a user card on top, the actions for the current sale, then foldable
 * sections of further pages, and the app version at the foot. The actions depend on the sale and
 * are carried out by pos.run, whereas rows in a section close the menu and go to the router. Both
 * kinds are drawn by the same row. Whether the menu is visible is kept in pos, so each way of
 * closing it goes through pos.hideMenu.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SaleOrigin } from '../api/codes';
import { contact } from '../core/links';
import { router } from '../core/router';
import { currentUser } from '../core/session';
import { appVersion } from '../platform/device';
import { toast } from '../platform/dialogs';
import { getProfileAvatar } from '../ui/DropdownRenderers';
import { headerColor, headerInk } from '../ui/HeaderBar';
import { Icon, type IconName } from '../ui/Icon';
import { Overlay } from '../ui/Overlay';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, linesFor } from '../ui/styles';
import type { Pos } from './Pos';
import { type MenuSection, menuActions, menuSections } from './posMenu';

/** The side menu of the sale screen. */
export const PosMenu = observer(function PosMenu({ pos }: { pos: Pos }) {
  // The panel takes half of a wide screen and three quarters of any other: 1000 gives 500, 400
  // gives 300.
  const { width, wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  // With no sections for this company, the heading above them is left out too.
  const sections = menuSections(pos.companyIndex);
  return (
    <Overlay visible={pos.showsMenu} side="right" closesOutside onClose={pos.hideMenu}>
      <View style={[styles.panel, { width: width * (wide ? 0.5 : 0.75) }]} role="navigation" aria-label="Más">
        <UserCard onSupport={() => support(pos)} />
        <ScrollView style={CommonStyles.fill}>
          <Actions pos={pos} />
          {sections.length > 0 && <Text style={styles.divider}>Opciones avanzadas</Text>}
          {sections.map((section) => (
            <Section key={section.title} section={section} pos={pos} />
          ))}
        </ScrollView>
        <Text style={[styles.version, { paddingBottom: bottom + 10 }]}>Version {appVersion}</Text>
      </View>
    </Overlay>
  );
});

/**
 * The menu is closed before the wait, so it is not left open while contact runs. The warning
 * appears only when contact answers with a falsy value.
 */
async function support(pos: Pos): Promise<void> {
  pos.hideMenu();
  if (!(await contact())) toast.warning('¡Advertencia!', '¡Opción no disponible para este dispositivo!');
}

const UserCard = ({ onSupport }: { onSupport: () => void }) => {
  // The inset is added to the top padding so that the card's colour reaches the screen edge while
  // its content stays below the status bar: an inset of 24 gives 38.
  const { top } = useSafeAreaInsets();
  // Read at render and not observed. Without a user, name and mail stay blank and the support
  // button still works.
  const user = currentUser();
  return (
    <View style={[styles.user, { paddingTop: top + 14 }]}>
      <View style={[CommonStyles.row, { gap: 12 }]}>
        {getProfileAvatar(56)}
        <View style={CommonStyles.fill}>
          <Text style={styles.userName} numberOfLines={linesFor(2)}>
            {user?.name}
          </Text>
          <Text style={styles.userMail} numberOfLines={linesFor(1)}>
            {user?.email}
          </Text>
        </View>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Soporte técnico"
        onPress={onSupport}
        style={styles.support}
      >
        <Icon name="whatsapp" color="#1a7f42" />
        <Text style={CommonStyles.text}>Soporte técnico</Text>
      </Pressable>
    </View>
  );
};

const Actions = observer(function Actions({ pos }: { pos: Pos }) {
  const { setting, cart } = pos.sale;
  // Until the settings are there no action can be chosen, but the sections below do not depend on
  // them and still show.
  if (!setting) return null;
  // A cart without an origin counts as no proforma.
  const proforma = cart.origin?.sale_from === SaleOrigin.PROFORMA;
  // action is split off from the row: it serves as the key, so it must be unique in the list, and
  // as the argument of pos.run. The rest goes to Row as its props. Closing the menu is not done
  // here, unlike in a section.
  return menuActions({ setting, tab: pos.tab, table: pos.restaurant.order.table?.name, proforma }).map(
    ({ action, ...row }) => <Row key={action} {...row} onPress={() => pos.run(action)} />,
  );
});

const Section = ({ section: { title, icon, rows }, pos }: { section: MenuSection; pos: Pos }) => {
  // Each section keeps its own state and starts folded, so several can be open at once.
  const [open, setOpen] = useState(false);
  return (
    <>
      <Pressable accessibilityRole="button" aria-expanded={open} onPress={() => setOpen(!open)} style={styles.section}>
        <Icon name={icon} size={28} color={Palette.main} />
        <Text style={[CommonStyles.text, CommonStyles.fill]}>{title}</Text>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} color={Ink.faint} />
      </Pressable>
      {open &&
        rows.map((row) => (
          <Row
            key={row.title}
            title={row.title}
            note={row.note}
            icon={row.icon}
            onPress={() => {
              // The menu is closed first, so that it does not stay open on the sale screen when
              // the router moves on. The router gets the whole row, not just the fields drawn
              // here.
              pos.hideMenu();
              router.follow(row);
            }}
          />
        ))}
    </>
  );
};

interface RowProps {
  title: string;
  note: string;
  icon: IconName;
  onPress: () => void;
}

/**
 * Takes plain values and knows nothing of pos, which lets actions and section rows share it. The
 * label read aloud is the title alone, without the note.
 */
const Row = ({ title, note, icon, onPress }: RowProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={title}
    onPress={onPress}
    style={({ pressed }) => [styles.row, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={30} color="#3c4043" />
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.text}>{title}</Text>
      <Text style={CommonStyles.note}>{note}</Text>
    </View>
  </Pressable>
);

/**
 * Rows and sections have a minimum height, not a fixed one, so they can grow with larger text. The
 * inline paddings for the insets override the general padding in user and version on one side
 * only.
 */
const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: 'white' },
  user: { backgroundColor: headerColor, padding: 14, gap: 12 },
  userName: { color: headerInk, fontSize: 18, fontWeight: 'bold' },
  userMail: { color: headerInk, fontSize: 14 },
  support: {
    flexDirection: 'row',
    gap: 8,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: 'white',
  },
  divider: { padding: 12, fontSize: 14, fontWeight: 'bold', color: Ink.faint, backgroundColor: Palette.light },
  section: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 56, paddingHorizontal: 14 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 62,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
  version: { padding: 10, textAlign: 'center', fontSize: 12, color: 'white', backgroundColor: Palette.footer },
});
