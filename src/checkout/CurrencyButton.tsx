import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { whole } from '../api/answers';
import { renderCurrencyDropdownRow } from '../core/DropdownRenderers';
import { headerInk } from '../core/HeaderBar';
import { Options } from '../core/SelectField';
import type { Checkout } from './Checkout';

/** The currency that the customer pays in; a credit sale keeps its own. */
export const CurrencyButton = observer(function CurrencyButton({ checkout }: { checkout: Checkout }) {
  const [open, setOpen] = useState(false);
  const { request, due } = checkout;
  if (request.pay_type === 2) return null;
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Moneda"
        onPress={() => setOpen(true)}
        style={styles.button}
      >
        <Text style={styles.symbol}>{due.currency.symbol}</Text>
        <Text style={styles.label}>Moneda</Text>
      </Pressable>
      {open && (
        <Options
          title="Moneda"
          warning={
            request.document_currency
              ? '¡Si realiza el cambio de moneda, se facturará con el tipo de cambio actual!'
              : undefined
          }
          items={request.currencies}
          index={request.currencies.findIndex(({ id }) => whole(id) === whole(due.currency.id))}
          renderRow={renderCurrencyDropdownRow}
          onClose={() => setOpen(false)}
          onSelect={(index) => {
            setOpen(false);
            checkout.setCurrency(index);
          }}
        />
      )}
    </>
  );
});

const styles = StyleSheet.create({
  button: { minWidth: 60, minHeight: 52, alignItems: 'center', justifyContent: 'center' },
  symbol: { color: headerInk, fontSize: 18, lineHeight: 22, fontWeight: '600' },
  label: { color: headerInk, fontSize: 12, marginTop: 2 },
});
