/*
 * Draws the two fields of a `PricePair` and the line of figures that closes a form. The fields
 * keep nothing themselves: a keystroke goes to the pair, which works out the other price, and the
 * observer draws both again. The foot only formats figures that were reckoned elsewhere.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { currencyFormat } from '../core/money';
import { shown } from '../core/typed';
import { inkOnWhite } from '../ui/contrast';
import { AmountField } from '../ui/Field';
import { Place } from '../ui/FormScreen';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import type { Figures, PricePair } from './PricePair';

/**
 * With `taxed` false only the price without taxes can be seen or typed. `name` marks the place of
 * that first field, so two pairs in one form need different names.
 */
interface Props {
  pair: PricePair;
  /** Where no taxes apply there is one price alone. */
  taxed?: boolean;
  /** Of its place in the form, where there are several. */
  name?: string;
  /** What the price with taxes is called. */
  gross?: string;
}

/** A price, without its taxes and with them: whichever is typed, the other follows. */
export const PriceFields = observer(function PriceFields({
  pair,
  taxed = true,
  name = 'price',
  gross = 'Precio con impuesto',
}: Props) {
  // A mark is a text to show, or just `true` where there is nothing more to tell. `typeNet` and
  // `typeGross` can be handed over bare below because the pair binds its methods.
  const { marks } = pair;
  return (
    <View style={CommonStyles.columns}>
      <Place name={name} half>
        <AmountField
          label="Precio"
          icon="cash-multiple"
          placeholder="Precio"
          value={shown(pair.net)}
          error={marks.net}
          onChangeText={pair.typeNet}
        />
      </Place>
      {taxed && (
        <View style={CommonStyles.column}>
          <AmountField
            label={gross}
            icon="cash-multiple"
            placeholder="Precio"
            value={shown(pair.gross)}
            error={marks.gross}
            onChangeText={pair.typeGross}
          />
        </View>
      )}
    </View>
  );
});

/** What it comes to, below the form. */
export function FiguresFoot({ figures: { subtotal, tax, total } }: { figures: Figures }) {
  // No observer: the figures come in as finished numbers, so the component that reckons them has
  // to be the one that observes. The inset is added to the padding, so with 34 at the bottom edge
  // it comes to 44.
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.foot, { paddingBottom: 10 + bottom }]}>
      <Text style={[styles.part, { color: Ink.go }]}>Sub-total: {currencyFormat(subtotal)}</Text>
      <Text style={[styles.part, { color: inkOnWhite(Palette.warning) }]}>Impuesto: {currencyFormat(tax)}</Text>
      <Text style={styles.total}>Total: {currencyFormat(total)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  foot: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: 20,
    paddingHorizontal: 16,
    paddingTop: 10,
    borderTopWidth: 1,
    borderTopColor: Palette.divider,
    backgroundColor: 'white',
  },
  part: { fontSize: 16 },
  total: { fontSize: 20, fontWeight: 'bold', color: Ink.stop },
});
