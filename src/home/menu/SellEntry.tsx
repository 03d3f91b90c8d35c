/*
 * Draws the big button for selling and, for those who may also sell without a connection, the two
 * ways that unfold below it. It holds no state: a tap goes to the Menu, which either flips
 * showsWaysToSell or starts a sale, and the observer redraws from there. The methods can be handed
 * over bare because Menu binds them.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { filled } from '../../ui/contrast';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles, shadow } from '../../ui/styles';
import type { Menu } from './Menu';
import { MenuRow } from './MenuRow';

/** The first thing most people come for, unmistakable. */
export const SellEntry = observer(function SellEntry({ menu }: { menu: Menu }) {
  // Needs both a chosen company and the right 'seepossale'.
  if (!menu.sells) return null;
  const { sellsOffline, showsWaysToSell, connected } = menu;
  // Whoever may sell offline keeps a live button without a connection, since the tap only unfolds
  // the ways and the second of them still works.
  const idle = !sellsOffline && !connected;
  return (
    <View style={styles.place}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Facturar"
        aria-expanded={sellsOffline ? showsWaysToSell : undefined}
        disabled={idle}
        onPress={menu.sell}
        style={({ pressed }) => [styles.button, idle && CommonStyles.disabled, pressed && CommonStyles.pressed]}
      >
        <Icon name="cash-register" size={32} color={ink} />
        <Text style={styles.label}>Facturar</Text>
        <Icon
          name={sellsOffline ? (showsWaysToSell ? 'chevron-up' : 'chevron-down') : 'chevron-right'}
          size={28}
          color={ink}
        />
      </Pressable>
      {sellsOffline && showsWaysToSell && (
        <View style={styles.ways}>
          <MenuRow
            icon={{ name: 'wifi', color: Ink.go }}
            label="Con conexión"
            disabled={!connected}
            onPress={menu.sellOnline}
          />
          <MenuRow icon={{ name: 'wifi-off', color: Ink.stop }} label="Sin conexión" onPress={menu.sellOffline} />
        </View>
      )}
    </View>
  );
});

/**
 * Worked out once, as the module loads, and before styles, which needs both colours. The icons
 * take the same ink as the label.
 */
const { surface, ink } = filled(Palette.main);

const styles = StyleSheet.create({
  place: { padding: 12 },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 64,
    paddingHorizontal: 18,
    borderRadius: 14,
    backgroundColor: surface,
    ...shadow,
  },
  label: { flex: 1, fontSize: 22, fontWeight: 'bold', color: ink },
  ways: { marginTop: 8, borderRadius: 14, overflow: 'hidden', borderWidth: 1, borderColor: Palette.divider },
});
