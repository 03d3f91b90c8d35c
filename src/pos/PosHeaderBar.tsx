/*
 * Fills the header of the sale screen with a way back and the actions that fit the user's
 * permissions and the current tab. While pos.upkeep is loading, only the way back is offered.
 */
import { observer } from 'mobx-react-lite';
import { router } from '../core/router';
import { getPermission } from '../core/session';
import { CurrencyButton } from '../ui/CurrencyButton';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import type { Pos } from './Pos';

/** On these tabs the loaded document brings its own currency. */
const WITHOUT_CURRENCY = [2, 6, 7];

/**
 * The price button needs both a permission and at least one price list. Several handlers are
 * passed on as bare references, among them pos.showMenu and money.select, so they must work
 * without the object they were read from.
 */
export const PosHeaderBar = observer(function PosHeaderBar({ pos }: { pos: Pos }) {
  const { money } = pos.sale;
  return (
    <HeaderBar title="" onBack={pos.leaving.home}>
      {!pos.upkeep.loading && (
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
          {!WITHOUT_CURRENCY.includes(pos.tab) && (
            <CurrencyButton
              symbol={money.symbol}
              currencies={money.currencies}
              index={money.index}
              onSelect={money.select}
            />
          )}
          <HeaderButton label="Más" icon="dots-horizontal" onPress={pos.showMenu} />
        </>
      )}
    </HeaderBar>
  );
});
