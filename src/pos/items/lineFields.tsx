/*
 * Supplies the price and discount inputs of a sale line. Neither keeps state: each shows what its
 * caller's draft holds and sends every keystroke to the draft's setter, so any object with those
 * members can use them.
 */
import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import type { Value } from '../../api/pos';
import { getQuantity } from '../../core/money';
import { misread, shown } from '../../core/typed';
import { sold } from '../../sale/sold';
import { fieldWidths } from '../../sale/views/ItemFields';
import { AmountField } from '../../ui/Field';

interface PriceProps {
  draft: { price: Value; setPrice: (text: string) => void };
  label: string;
  symbol: string;
  editable: boolean;
  /** There has to be one. */
  missing?: boolean;
}

/** The price of one unit. */
export const PriceField = observer(function PriceField({ draft, label, symbol, editable, missing }: PriceProps) {
  // A complaint about the text itself comes first; missing counts only when misread returns null
  // or undefined.
  return (
    <AmountField
      label={label}
      icon="cash"
      prefix={symbol}
      placeholder={`Precio del ${sold()}`}
      value={shown(draft.price)}
      error={misread(draft.price) ?? missing}
      editable={editable}
      onChangeText={draft.setPrice}
    />
  );
});

/**
 * The maximum is only displayed in the label. Cutting a discount down to it is up to the draft's
 * setDiscount, and canDiscount decides whether typing is possible.
 */
interface DiscountProps {
  draft: { canDiscount: boolean; setDiscount: (text: string) => void };
  maximum: Value;
  placeholder: string;
  value: string;
}

/** The line's own discount, as far as its item allows one. */
export const DiscountField = observer(function DiscountField({ draft, maximum, ...field }: DiscountProps) {
  return (
    <View style={fieldWidths.wide}>
      <AmountField
        {...field}
        label={`Descuento: (Máximo: ${getQuantity(maximum)}%)`}
        icon="percent-outline"
        editable={draft.canDiscount}
        onChangeText={draft.setDiscount}
      />
    </View>
  );
});
