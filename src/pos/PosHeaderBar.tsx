import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { renderCurrencyDropdownRow } from '../core/DropdownRenderers';
import { HeaderBar, HeaderButton, headerInk } from '../core/HeaderBar';
import { router } from '../core/router';
import { Options } from '../core/SelectField';
import { getPermission } from '../core/session';
import type { Pos } from './Pos';

/** On these tabs the loaded document brings its own currency. */
const WITHOUT_CURRENCY = [2, 6, 7];

export const PosHeaderBar = observer(function PosHeaderBar({ pos }: { pos: Pos }) {
  return (
    <HeaderBar title="" onBack={pos.leave}>
      {!pos.loading && (
        <>
          {getPermission('configprinter') && (
            <HeaderButton
              label="Impresoras"
              icon="printer-outline"
              onPress={() => router.open('printer', { from: 1, company_index: pos.companyIndex })}
            />
          )}
          {pos.sale.priceLists.length > 0 && getPermission('viewproductpricelist') && (
            <HeaderButton label="Precios" icon="tag-outline" onPress={pos.choosePriceList} />
          )}
          {!WITHOUT_CURRENCY.includes(pos.tab) && <CurrencyButton pos={pos} />}
          <HeaderButton label="Más" icon="dots-horizontal" onPress={pos.showMenu} />
        </>
      )}
    </HeaderBar>
  );
});

const CurrencyButton = observer(function CurrencyButton({ pos }: { pos: Pos }) {
  const [open, setOpen] = useState(false);
  const { money } = pos.sale;
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Moneda"
        onPress={() => setOpen(true)}
        style={styles.button}
      >
        <Text style={styles.symbol}>{money.symbol}</Text>
        <Text style={styles.label}>Moneda</Text>
      </Pressable>
      {open && (
        <Options
          title="Moneda"
          items={money.currencies}
          index={money.index}
          renderRow={renderCurrencyDropdownRow}
          onClose={() => setOpen(false)}
          onSelect={(index) => {
            setOpen(false);
            money.select(index);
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
