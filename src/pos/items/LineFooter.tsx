/*
 * Shows a draft's total in the cart's currency beside the action button. It needs no more of the
 * draft than its sale and total, so any dialog object with those two can use it.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '../../core/Button';
import { Palette } from '../../core/palette';
import { CommonStyles } from '../../core/styles';
import type { Sale } from '../Sale';

interface Props {
  /** The line as it stands in the dialog. */
  draft: { sale: Sale; total: number };
  label: string;
  onPress: () => void;
}

/** What the line comes to, and the button that a thumb reaches. */
export const LineFooter = observer(function LineFooter({ draft, label, onPress }: Props) {
  // Read inside the observer, so an observable draft redraws the footer as its total changes. The
  // total is NaN while a typed text is no amount, and a dash then stands in for the sum.
  const { total, sale } = draft;
  return (
    <View style={styles.footer}>
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.note}>Total:</Text>
        <Text style={styles.total} numberOfLines={1} adjustsFontSizeToFit>
          {Number.isNaN(total) ? '–' : sale.money.showCart(total)}
        </Text>
      </View>
      <Button label={label} onPress={onPress} style={styles.button} />
    </View>
  );
});

const styles = StyleSheet.create({
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderTopWidth: 1,
    borderColor: Palette.divider,
    backgroundColor: 'white',
  },
  total: { fontSize: 20, fontWeight: 'bold', color: Palette.primary_text },
  button: { minHeight: 54, minWidth: 126 },
});
