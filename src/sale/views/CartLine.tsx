/*
 * Draws a cart line as two touch areas side by side: the content, which opens the line, and a bin,
 * which removes it. What a touch does and whether the bin is there come from the `LineRules` of
 * the caller, so the row decides nothing about the sale. The spoken label takes its total from
 * `lineTotal`, as the drawn content does, and the two can't differ.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { SaleLine } from '../../api/pos';
import { quantityText, textOf } from '../../core/shown';
import { Icon } from '../../ui/Icon';
import { late } from '../../ui/late';
import { Ink, Palette } from '../../ui/palette';
import { spoken } from '../../ui/spoken';
import { CommonStyles } from '../../ui/styles';
import type { Sale } from '../Sale';
import { CartColumns, LineContent, lineTotal } from './LineContent';

/** What may be done with the lines of a cart, and what else there is to say of one. */
export interface LineRules {
  open: (line: SaleLine) => void;
  remove: (line: SaleLine) => void;
  /**
   * Takes no line, so the answer is meant for the cart as a whole; each row asks for it while it
   * is drawn.
   */
  canRemove: () => boolean;
  /**
   * Without it the optional call gives undefined, and no line carries the notice that it is
   * unsent.
   */
  isUnsent?: (line: SaleLine) => boolean;
}

interface Props {
  line: SaleLine;
  /**
   * Set by `CartLines` for odd positions counted from 0, so the second and fourth lines are the
   * darker ones.
   */
  shaded: boolean;
  sale: Sale;
  rules: LineRules;
}

/** One line of the cart; a tap opens it. It alone is drawn again when it changes. */
export const CartLine = late(function CartLine({ line, shaded, sale, rules }: Props) {
  // The bin is a sibling of the content, not inside it, so removing a line doesn't also open it.
  // Where nothing may be removed an empty view keeps its width, or the columns would move away
  // from their headings.
  return (
    <View style={[styles.row, shaded && styles.shaded]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={spoken(line.name, quantityText(line.quantity), lineTotal(line, sale))}
        onPress={() => rules.open(line)}
        style={({ pressed }) => [styles.body, pressed && CommonStyles.pressed]}
      >
        <LineContent line={line} sale={sale} />
        {rules.isUnsent?.(line) && (
          <View style={[CommonStyles.row, styles.unsent]}>
            <Icon name="cloud-upload-outline" size={18} color={Ink.stop} />
            <Text style={styles.unsentText}>Sin enviar a la mesa</Text>
          </View>
        )}
      </Pressable>
      {rules.canRemove() ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`Quitar ${textOf(line.name)}`}
          onPress={() => rules.remove(line)}
          style={({ pressed }) => [styles.bin, CartColumns.bin, pressed && CommonStyles.pressed]}
        >
          <Icon name="trash-can-outline" size={24} color={Ink.stop} />
        </Pressable>
      ) : (
        <View style={CartColumns.bin} />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
    backgroundColor: 'white',
  },
  shaded: { backgroundColor: '#f6f7f8' },
  body: { flex: 1, paddingLeft: 10, paddingVertical: 6, gap: 3 },
  unsent: { gap: 6 },
  unsentText: { color: Ink.stop, fontSize: 14, fontWeight: '600' },
  bin: { alignItems: 'center', justifyContent: 'center' },
});
