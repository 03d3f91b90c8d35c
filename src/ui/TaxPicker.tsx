import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChosenRow } from './Section';
import { SelectField } from './SelectField';

interface Named {
  name: string;
}

interface Props<Tax, Rate> {
  taxes: readonly Tax[];
  rates: readonly Rate[];
  /** What applies, in the order in which it is reckoned. */
  chosen: readonly { tax_name: string; tax_rate_name: string }[];
  /** Without it there is nothing to choose from, only the list. */
  onAdd?: (tax: Tax, rate: Rate) => void;
  onRemove?: (position: number) => void;
  disabled?: boolean;
}

/** The taxes of a price: a tax, then its rate, which joins them to the list. */
export function TaxPicker<Tax extends Named, Rate extends Named>({
  taxes,
  rates,
  chosen,
  onAdd,
  onRemove,
  disabled,
}: Props<Tax, Rate>) {
  const [tax, setTax] = useState<number | null>(null);
  const [rate, setRate] = useState<number | null>(null);
  const chooseTax = (position: number) => {
    setTax(position);
    setRate(null);
  };
  const chooseRate = (position: number) => {
    setRate(position);
    if (tax !== null) onAdd?.(taxes[tax], rates[position]);
  };
  const remove = (position: number) => {
    // It can be chosen again.
    setRate(null);
    onRemove?.(position);
  };
  return (
    <>
      {onAdd && (
        <View style={styles.fields}>
          <SelectField label="Impuesto" items={taxes} index={tax} onSelect={chooseTax} disabled={disabled} />
          {tax !== null && (
            <SelectField label="Tarifa" items={rates} index={rate} onSelect={chooseRate} disabled={disabled} />
          )}
        </View>
      )}
      {chosen.map(({ tax_name, tax_rate_name }, position) => (
        <ChosenRow
          // biome-ignore lint/suspicious/noArrayIndexKey: the same tax may stand there twice, and rows keep no state
          key={position}
          name={tax_name}
          note={`Tarifa: ${tax_rate_name ?? ''}`}
          onRemove={onRemove && !disabled ? () => remove(position) : undefined}
        />
      ))}
    </>
  );
}

const styles = StyleSheet.create({ fields: { padding: 12, paddingBottom: 0 } });
