/*
 * Draws the coloured band at the top of the menu: the person's picture, name and email, the button
 * to the profile, and an icon for the connection. The user comes from the session and the
 * connection from Menu, which the observer follows. The one state kept here is whether the icon's
 * legend is open.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { currentUser } from '../../core/session';
import { Button } from '../../ui/Button';
import { getProfileAvatar } from '../../ui/DropdownRenderers';
import { headerColor, headerInk } from '../../ui/HeaderBar';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles, linesFor, shadow } from '../../ui/styles';
import type { Menu } from './Menu';

/** Who is signed in, with the way to the profile and the state of the connection. */
export const UserCard = observer(function UserCard({ menu }: { menu: Menu }) {
  // Added to the padding, so the colour reaches the top edge while the texts stay clear of the
  // status bar.
  const { top } = useSafeAreaInsets();
  // May be missing, in which case name and email stay empty and the card keeps its form.
  const user = currentUser();
  return (
    <View style={[styles.band, { paddingTop: top + 16 }]}>
      <Backdrop />
      <View style={styles.person}>
        {getProfileAvatar(56)}
        <View style={CommonStyles.fill}>
          <Text style={styles.name} numberOfLines={linesFor(2)}>
            {user?.name}
          </Text>
          <Text style={styles.email} numberOfLines={linesFor(1)}>
            {user?.email}
          </Text>
        </View>
      </View>
      <View style={CommonStyles.spread}>
        <Button label="Perfil" icon="pencil" kind="outline" onPress={menu.openProfile} style={styles.profile} />
        <Connection connected={menu.connected} />
      </View>
    </View>
  );
});

/**
 * Fills the band without taking room in it, and is its first child so that the rest is painted
 * over it. The shapes hang over the edges by their negative offsets and are cut off there.
 */
const Backdrop = () => (
  <View style={[StyleSheet.absoluteFill, styles.backdrop]} aria-hidden>
    <View style={[styles.disc, { width: 180, height: 180, right: -50, top: -70, backgroundColor: Palette.main }]} />
    <View style={[styles.ring, { width: 150, height: 150, right: 60, bottom: -110 }]} />
  </View>
);

/**
 * The constant types keep the icon names literal, which Meaning asks for.
 */
const ONLINE = { icon: 'wifi', color: Ink.go, text: 'Con conexión a internet' } as const;
const OFFLINE = { icon: 'wifi-off', color: Ink.stop, text: 'Sin conexión a internet' } as const;

/**
 * The icon shows the present state, the legend explains both. A tap on either closes the legend,
 * and a change of the connection leaves it open.
 */
function Connection({ connected }: { connected: boolean }) {
  const [explained, setExplained] = useState(false);
  const { icon, color, text } = connected ? ONLINE : OFFLINE;
  return (
    <View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={text}
        aria-expanded={explained}
        onPress={() => setExplained(!explained)}
        style={({ pressed }) => [styles.connection, pressed && CommonStyles.pressed]}
      >
        <Icon name={icon} color={color} />
      </Pressable>
      {explained && (
        <Pressable style={styles.legend} onPress={() => setExplained(false)} accessible={false}>
          <Meaning {...ONLINE} />
          <Meaning {...OFFLINE} />
        </Pressable>
      )}
    </View>
  );
}

/**
 * Takes the same three fields as ONLINE and OFFLINE, so those can be spread into it.
 */
const Meaning = ({ icon, color, text }: { icon: IconName; color: string; text: string }) => (
  <View style={styles.meaning}>
    <Icon name={icon} color={color} />
    <Text style={styles.meaningText}>{text}</Text>
  </View>
);

/**
 * The overflow is cut on the backdrop and not on the band, because the legend hangs out below the
 * band. The band's zIndex keeps that legend above the rows that follow. Its top of 54 leaves 6
 * below the icon's 48.
 */
const styles = StyleSheet.create({
  band: { backgroundColor: headerColor, padding: 16, gap: 14, zIndex: 1 },
  backdrop: { overflow: 'hidden', opacity: 0.4 },
  disc: { position: 'absolute', borderRadius: 999 },
  ring: { position: 'absolute', borderRadius: 999, borderWidth: 26, borderColor: Palette.main },
  person: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { fontSize: 18, fontWeight: 'bold', color: headerInk },
  email: { fontSize: 14, color: headerInk },
  profile: { borderColor: 'white' },
  connection: {
    width: 48,
    height: 48,
    borderRadius: 10,
    backgroundColor: 'white',
    alignItems: 'center',
    justifyContent: 'center',
  },
  legend: {
    position: 'absolute',
    top: 54,
    right: 0,
    width: 256,
    padding: 12,
    gap: 12,
    borderRadius: 10,
    backgroundColor: 'white',
    ...shadow,
  },
  meaning: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  meaningText: { flex: 1, fontSize: 15, color: Palette.primary_text },
});
