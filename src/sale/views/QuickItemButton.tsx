/*
 * Draws a round plus button for an item outside the catalogue, or nothing where the company's
 * setting doesn't allow it. It sells nothing itself: a tap only calls onPress.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet } from 'react-native';
import { isSet } from '../../api/answers';
import { Icon } from '../../ui/Icon';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { Sale } from '../Sale';

interface Props {
  sale: Sale;
  /**
   * Its diameter: 56 gives a radius of 28, which keeps it round. The icon stays at 30 whatever the
   * size.
   */
  size?: number;
  onPress: () => void;
}

/** Sells something that the catalogue doesn't have, where the company allows it. */
export const QuickItemButton = observer(function QuickItemButton({ sale, size = 56, onPress }: Props) {
  if (!isSet(sale.setting?.allow_quick_product_pos)) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Agregar ítem"
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { width: size, height: size, borderRadius: size / 2 },
        pressed && CommonStyles.pressed,
      ]}
    >
      <Icon name="plus" size={30} color="white" />
    </Pressable>
  );
});

const styles = StyleSheet.create({
  button: { alignItems: 'center', justifyContent: 'center', backgroundColor: Ink.go },
});
