import type { Currency } from '../api/pos';
import { positionOf } from '../core/positions';
import { renderCurrencyButtonText, renderCurrencyDropdownRow } from './DropdownRenderers';
import { SelectField } from './SelectField';

type Choice = Pick<Currency, 'id' | 'name' | 'symbol'>;

interface Props {
  /** The first one stands for all of them. */
  currencies: readonly Choice[];
  id: number;
  onSelect: (id: number) => void;
}

/** Which currency a list is limited to. */
export const CurrencyField = ({ currencies, id, onSelect }: Props) => (
  <SelectField
    label="Moneda"
    items={currencies}
    index={positionOf(currencies, id)}
    showsFirst
    buttonText={renderCurrencyButtonText}
    renderRow={renderCurrencyDropdownRow}
    onSelect={(position) => onSelect(currencies[position].id)}
  />
);
