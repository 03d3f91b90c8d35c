/*
 * Wraps `Field` for amounts kept as text in the product form. A key press goes through
 * `product.price` when a `rule` is given, so dependent prices move with it, and through
 * `product.change` otherwise. The raw text is held beside the form's value, which lets the user
 * finish typing without the stored form of the number replacing it.
 */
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

/**
 * Maps each key to itself when its value is a string and to `never` otherwise; indexing by all
 * keys then drops the `never`s. A name such as `photos`, whose value is an array, therefore fails
 * to compile.
 */
type TextKey = { [Key in keyof ProductValues]: ProductValues[Key] extends string ? Key : never }[keyof ProductValues];

interface Props extends Omit<FieldProps, 'value' | 'onChangeText' | 'error'> {
  product: AddProduct;
  name: TextKey;
  /** Rewrites the prices that depend on this one. */
  rule?: (prices: Prices, text: string) => PriceChange;
  percent?: boolean;
  half?: boolean;
}

/** An amount that others follow. The field shows what was typed until it is left, or until something else changes it. */
export const AmountInput = observer(function AmountInput({ product, name, rule, percent, half, ...field }: Props) {
  // `field` is spread before `value`, `error`, `onBlur` and `onChangeText`, so those four always
  // come from here, while a caller may replace `placeholder` or `inputMode`.
  const { form } = product;
  const kept = form.values[name];
  const [typed, setTyped] = useState<{ text: string; kept: string }>();
  return (
    <Place name={name} half={half}>
      <Field
        inputMode="decimal"
        selectTextOnFocus
        placeholder={percent ? '0.00' : '0'}
        {...field}
        value={typed?.kept === kept ? typed.text : kept}
        error={form.marks[name]}
        onBlur={() => setTyped(undefined)}
        onChangeText={(text) => {
          if (rule) product.price(rule, text);
          else product.change({ [name]: numericValue(text) });
          // Has to come after the update above, because it records the form's value that resulted
          // from this text. Recorded earlier, it would differ from `kept` at the next render and
          // the typed text would vanish.
          setTyped({ text, kept: form.values[name] });
        }}
      >
        {percent && <Text style={{ fontSize: 17, color: Ink.faint }}>%</Text>}
      </Field>
    </Place>
  );
});
