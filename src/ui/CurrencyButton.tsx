/*
 * Shows the current currency's symbol as a button and, once pressed, a list of currencies to
 * choose from. Whether the list is open is the only state kept here; the selected index belongs to
 * the caller, who is told of a new one through `onSelect`.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import type { Currency } from '../api/pos';
import { renderCurrencyDropdownRow } from './DropdownRenderers';
import { headerInk } from './HeaderBar';
import { Options } from './SelectField';
import { spoken } from './spoken';
import { CommonStyles } from './styles';

interface Props {
  /**
   * Comes separately from `currencies` and `index`, so the caller has to keep it in step with the
   * selected entry.
   */
  symbol: string;
  currencies: readonly Currency[];
  index: number;
  onSelect: (index: number) => void;
  /** What a change brings with it. */
  warning?: string;
}

/** The button of a header that chooses the currency. */
export function CurrencyButton({ symbol, currencies, ...options }: Props) {
  // The list is mounted only while this is true, so each opening starts it afresh. `index`,
  // `onSelect` and `warning` go to it untouched through `options`.
  const [open, setOpen] = useState(false);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={spoken('Moneda', symbol)}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.button, pressed && CommonStyles.pressed]}
      >
        <Text style={styles.symbol} allowFontScaling={false}>
          {symbol}
        </Text>
        <Text style={styles.label}>Moneda</Text>
      </Pressable>
      {open && (
        <Options
          title="Moneda"
          items={currencies}
          renderRow={renderCurrencyDropdownRow}
          onClose={() => setOpen(false)}
          {...options}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  button: { minWidth: 60, minHeight: 52, alignItems: 'center', justifyContent: 'center' },
  symbol: { color: headerInk, fontSize: 18, lineHeight: 22, fontWeight: '600' },
  label: { color: headerInk, fontSize: 12, marginTop: 2 },
});
