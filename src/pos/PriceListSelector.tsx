/*
 * Lets the seller choose one price list for the sale, or none, in a dialog that `pos` opens and
 * closes. The choice is kept in `pos.sale` and reported through `pos.selectPriceList`, so the
 * dialog holds no state.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import type { PriceList } from '../api/pos';
import { getQuantity } from '../core/money';
import { DialogCard } from '../ui/DialogCard';
import { Icon } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import type { Pos } from './Pos';

/**
 * `apply_value` wins over the percentage. Without it, a `percent` of 10 reads as "Disminuye" when
 * `remove_percent` is set and as "Aumenta" when it isn't.
 */
const noteOf = ({ apply_value, remove_percent, percent }: PriceList): string =>
  isSet(apply_value)
    ? 'Valor'
    : `Porcentaje (${isSet(remove_percent) ? 'Disminuye' : 'Aumenta'} ${getQuantity(percent)}%)`;

/**
 * A list is chosen by its position, not by its `id`. Position 0 is the first list and null is
 * none, hence the strict comparisons: a test for a falsy value would mark "Ninguna" along with the
 * first list.
 */
export const PriceListSelector = observer(function PriceListSelector({ pos }: { pos: Pos }) {
  const { priceLists, priceListIndex } = pos.sale;
  return (
    <DialogCard visible={pos.showsPriceLists} title="Lista de precios" onClose={pos.hidePriceLists}>
      <Choice
        name="Ninguna"
        note="No aplica cambio de precios"
        selected={priceListIndex === null}
        onPress={() => pos.selectPriceList(null)}
      />
      {priceLists.map((list, position) => (
        <Choice
          key={list.id}
          name={list.name}
          note={noteOf(list)}
          selected={priceListIndex === position}
          onPress={() => pos.selectPriceList(position)}
        />
      ))}
    </DialogCard>
  );
});

interface ChoiceProps {
  name: string;
  note: string;
  selected: boolean;
  onPress: () => void;
}

/**
 * `selected` is shown three ways, by the bold name, the check mark and `aria-checked`, and has to
 * come from the caller.
 */
const Choice = ({ name, note, selected, onPress }: ChoiceProps) => (
  <Pressable
    accessibilityRole="radio"
    aria-checked={selected}
    onPress={onPress}
    style={({ pressed }) => [styles.choice, pressed && CommonStyles.pressed]}
  >
    <View style={CommonStyles.fill}>
      <Text style={selected ? CommonStyles.textBold : CommonStyles.text}>{name}</Text>
      <Text style={CommonStyles.note}>{note}</Text>
    </View>
    {selected && <Icon name="check" color={Palette.primary} />}
  </Pressable>
);

const styles = StyleSheet.create({
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 60,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
});
