/*
 * Lays out the side menu in an overlay: the user's card, the sale button, the sections and the
 * direct entries in one scroll, with the version fixed below. What is open or allowed is kept in
 * Menu, so a section left open is still open when the menu comes back. A tap on a section goes to
 * the Menu, the observer redraws it with its entries, and the grown layout is reported so that the
 * scroll can bring it into sight.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import {
  ActivityIndicator,
  type LayoutChangeEvent,
  type LayoutRectangle,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { appVersion } from '../../platform/device';
import { getMenuIcon, menuColor } from '../../ui/editionIcons';
import { Icon } from '../../ui/Icon';
import { Overlay } from '../../ui/Overlay';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import type { Menu } from './Menu';
import { MenuRow } from './MenuRow';
import type { MenuSection } from './menuSections';
import { SellEntry } from './SellEntry';
import { useSight } from './sight';
import { UserCard } from './UserCard';

export const SideMenu = observer(function SideMenu({ menu }: { menu: Menu }) {
  return (
    <Overlay visible={menu.visible} side="left" closesOutside onClose={menu.close}>
      <Panel menu={menu} />
    </Overlay>
  );
});

/**
 * Needs no observer, as it only hands the menu on to parts that watch it themselves.
 */
function Panel({ menu }: { menu: Menu }) {
  // A wide screen of 1000 gets a panel of 500, a narrow one of 400 a panel of 300.
  const { width, wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  // The rest goes to the ScrollView, while show is called by the section that has just opened.
  const { show, ...scrolling } = useSight();
  return (
    <View style={[styles.panel, { width: width * (wide ? 0.5 : 0.75) }]} role="navigation" aria-label="Menu">
      <ScrollView {...scrolling} contentContainerStyle={styles.content}>
        <UserCard menu={menu} />
        <SellEntry menu={menu} />
        <Sections menu={menu} onOpened={show} />
        <DirectEntries menu={menu} />
      </ScrollView>
      <Text style={[styles.footer, { paddingBottom: bottom + 8 }]}>Version {appVersion}</Text>
    </View>
  );
}

interface SectionsProps {
  menu: Menu;
  onOpened: (place: LayoutRectangle) => void;
}

/**
 * Returns the sections without a view around them, so each layout is measured within the scroll's
 * content. A wrapper here would make the reported places wrong.
 */
const Sections = observer(function Sections({ menu, onOpened }: SectionsProps) {
  return menu.sections.map((section) => (
    <Section key={section.title} menu={menu} section={section} onOpened={onOpened} />
  ));
});

const Section = observer(function Section({ menu, section, onOpened }: SectionsProps & { section: MenuSection }) {
  const { connected } = menu;
  const open = menu.openSection === section.title;
  // The height last laid out, 0 before the first time. A ref, because a change of it needs no
  // redraw.
  const height = useRef(0);
  // Three entries take a section from 52 to at least 196, and its place is reported. Folding makes
  // it lower and reports nothing.
  const follow = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    // One that was open before the menu was: the way to sell stays in sight.
    if (open && height.current > 0 && layout.height > height.current) onOpened(layout);
    // Noted on folding too: if 196 were still held, opening the section again would not count as
    // growth.
    height.current = layout.height;
  };
  return (
    <View onLayout={follow}>
      <MenuRow
        icon={getMenuIcon(section.icon, connected)}
        label={section.title}
        disabled={!connected}
        expanded={open}
        onPress={() => menu.toggleSection(section.title)}
      >
        <Icon name={open ? 'chevron-up' : 'chevron-down'} color={Ink.faint} />
      </MenuRow>
      {open &&
        section.entries.map((entry) => (
          <MenuRow
            key={entry.label}
            inner
            icon={{ name: entry.icon, color: Ink.soft }}
            label={entry.label}
            disabled={!connected}
            onPress={() => menu.open(entry)}
          />
        ))}
    </View>
  );
});

/**
 * Unlike the sections, entries here only turn grey without a connection and can still be tapped.
 * One without a scene gets a badge instead of a tap. The spinner of the register also turns while
 * the company is being chosen, and Menu ignores further taps until it stops.
 */
const DirectEntries = observer(function DirectEntries({ menu }: { menu: Menu }) {
  const { connected } = menu;
  return (
    <>
      {menu.directEntries.map((entry) => (
        <MenuRow
          key={entry.label}
          icon={{ name: entry.icon, color: menuColor(connected) }}
          grey={!connected}
          label={entry.label}
          badge={entry.scene ? undefined : 'Próximamente'}
          onPress={entry.scene && (() => menu.open(entry))}
        />
      ))}
      {menu.keepsRegister && (
        <MenuRow
          icon={getMenuIcon(1, connected)}
          label="Abrir / Cerrar caja"
          disabled={!connected}
          onPress={menu.openRegister}
        >
          {menu.askingRegister && <ActivityIndicator color={Palette.main} />}
        </MenuRow>
      )}
      <MenuRow
        icon={{ name: 'power', color: Ink.stop }}
        label="Cerrar Sesión"
        disabled={!connected}
        onPress={menu.signOut}
      />
    </>
  );
});

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: 'white' },
  content: { flexGrow: 1 },
  footer: { backgroundColor: Palette.footer, color: 'white', fontSize: 12, textAlign: 'center', paddingTop: 8 },
});
