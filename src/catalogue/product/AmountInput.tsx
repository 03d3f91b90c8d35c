import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Text } from 'react-native';
import { numericValue } from '../../core/typed';
import { Field, type FieldProps } from '../../ui/Field';
import { Place } from '../../ui/FormScreen';
import { Ink } from '../../ui/palette';
import type { AddProduct } from './AddProduct';
import type { PriceChange, Prices } from './pricing';
import type { ProductValues } from './record';

type TextKey = { [Key in keyof ProductValues]: ProductValues[Key] extends string ? Key : never }[keyof ProductValues];

interface Props extends Omit<FieldProps, 'value' | 'onChangeText' | 'error'> {
  product: AddProduct;
  name: TextKey;
  /** Rewrites the prices that depend on this one. */
  rule?: (prices: Prices, text: string) => PriceChange;
  percent?: boolean;
  half?: boolean;
}

/** An amount that others follow. While somebody types, the field shows what was typed and nothing else. */
export const AmountInput = observer(function AmountInput({ product, name, rule, percent, half, ...field }: Props) {
  const { form } = product;
  const [draft, setDraft] = useState<string | null>(null);
  return (
    <Place name={name} half={half}>
      <Field
        inputMode="decimal"
        selectTextOnFocus
        placeholder={percent ? '0.00' : '0'}
        {...field}
        value={draft ?? form.values[name]}
        error={form.marks[name]}
        onBlur={() => setDraft(null)}
        onChangeText={(text) => {
          setDraft(text);
          if (rule) product.price(rule, text);
          else product.change({ [name]: numericValue(text) });
        }}
      >
        {percent && <Text style={{ fontSize: 17, color: Ink.faint }}>%</Text>}
      </Field>
    </Place>
  );
});
