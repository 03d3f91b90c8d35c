/*
 * Draws the working side of a sale without a connection: a strip of tabs below switches between
 * the goods that can be sold and the saved proformas. The state lives in the OfflineSale handed
 * down as `offline`; taps call its methods, MobX notices what changed, and the observer components
 * that read it draw again. Its methods are handed on without their object, so they have to work
 * when called on their own.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { getPermission } from '../../core/session';
import { Sold, sold } from '../../sale/sold';
import { PayStrip } from '../../sale/views/PayStrip';
import { ProductTile } from '../../sale/views/ProductTile';
import { QuickItemButton } from '../../sale/views/QuickItemButton';
import { SearchBox } from '../../sale/views/SearchBox';
import { tilesFor } from '../../sale/views/tileLetters';
import { EmptyState } from '../../ui/EmptyState';
import { LoadingOrFailed } from '../../ui/ListView';
import { LongList } from '../../ui/LongList';
import { MoreButton } from '../../ui/MoreButton';
import { Palette } from '../../ui/palette';
import { useShape, useWidth } from '../../ui/shape';
import { CommonStyles, searchedList } from '../../ui/styles';
import { BottomTabStrip, type Tab } from '../../ui/TabStrip';
import { raiseShield } from '../../ui/TapShield';
import { itemIcon } from '../goods/words';
import { ProformList } from '../proforms/ProformList';
import type { Proform } from '../proforms/Proforms';
import { stockOf } from './Goods';
import { type OfflineSale, PRODUCTS } from './OfflineSale';

interface Props {
  offline: OfflineSale;
}

/**
 * The place of a tab is its number in offline.tab: the strip gets that number as its index, and
 * the body compares it with PRODUCTS. Whoever reorders the tabs has to keep that constant in step.
 */
const TABS: Tab[] = [
  { icon: itemIcon, title: `${Sold()}s` },
  { icon: 'file-document-edit-outline', title: 'Proformas' },
];

/** The working side: what can be sold, or the proformas of this device. */
export const OfflineWork = observer(function OfflineWork({ offline }: Props) {
  return (
    <>
      <View style={styles.body}>
        {offline.tab === PRODUCTS ? <Products offline={offline} /> : <Saved offline={offline} />}
      </View>
      <BottomTabStrip index={offline.tab} data={TABS} onSelect={offline.turnTo} />
    </>
  );
});

/**
 * Another value of proformChanges gives the list another key, so React drops it and mounts a new
 * one with fresh state. Without a chosen proforma, proform_id is null and becomes undefined for
 * the list.
 */
const Saved = observer(function Saved({ offline }: Props) {
  const { tablet, landscape } = useShape();
  // On a phone the cart takes the place of the list: a second tap would change a line, or throw it away.
  const select = (proform: Proform) => void offline.selectProform(proform).then(() => raiseShield());
  return (
    <ProformList
      key={offline.proformChanges}
      company_id={offline.company.id}
      chosen={offline.proform_id ?? undefined}
      onSelect={select}
      onVoided={offline.proformVoided}
      columns={tablet || landscape ? 2 : 1}
    />
  );
});

/**
 * Reads nothing observable itself, so it needs no observer: the search box and the grid each watch
 * their own part, and typing doesn't redraw the whole side. In landscape the strip for paying is
 * left out.
 */
const Products = ({ offline }: Props) => {
  const { landscape } = useShape();
  return (
    <>
      <Search offline={offline} />
      <Grid offline={offline} />
      {!landscape && <Strip offline={offline} />}
    </>
  );
};

const Search = observer(function Search({ offline }: Props) {
  const { low } = useShape();
  const { goods } = offline;
  return (
    <View style={[styles.search, { paddingVertical: low ? 2 : 8 }]}>
      <SearchBox
        text={goods.search}
        // Found on the device between two letters: a sign of it would only flicker.
        busy={false}
        onType={goods.setSearch}
        onSubmit={goods.start}
        onClear={() => goods.setSearch('')}
      />
    </View>
  );
});

const Grid = observer(function Grid({ offline }: Props) {
  const { tablet, landscape } = useShape();
  // The handlers in `view` measure the box they are spread on. Until that has happened the width
  // is 0, and the list below waits, as its tiles would have no size.
  const { width, view } = useWidth();
  const { goods, sale, pick, editProduct } = offline;
  const columns = tilesFor(tablet ? (landscape ? 4 : 5) : 3);
  // With three columns on a view 360 points wide a tile gets 120. The size also goes to the list
  // as extraData, because a change of width alone leaves the rows as they are and the tiles would
  // keep their old size.
  const size = width / columns;
  // Missing rows mean loading or failed, an empty array means that nothing was found, and just a
  // filled one brings the list. A new value of goods.shown mounts the list anew, so it starts at
  // the top.
  return (
    <View {...view} style={CommonStyles.fill}>
      {!goods.rows && <LoadingOrFailed failed={goods.failed} onRetry={() => void goods.start()} />}
      {goods.rows?.length === 0 && <EmptyState icon={itemIcon} text={`No hay ${sold()}s para mostrar`} />}
      {width > 0 && !!goods.rows?.length && (
        <LongList
          {...searchedList}
          key={goods.shown}
          data={goods.rows}
          extraData={size}
          numColumns={columns}
          keyExtractor={({ id }) => String(id)}
          renderItem={({ item }) => (
            <ProductTile item={item} size={size} sale={sale} stock={stockOf(item)} onPick={pick} onShow={editProduct} />
          )}
          ListFooterComponent={
            <MoreButton visible={goods.more} loading={goods.loading && !goods.searching} onPress={goods.next} />
          }
        />
      )}
    </View>
  );
});

/** Who may not charge still adds what the catalogue doesn't have. */
const Strip = ({ offline }: Props) => {
  // One button for both layouts: alone at the right edge, or inside the strip for paying.
  const quickItem = <QuickItemButton sale={offline.sale} onPress={offline.showQuickItem} />;
  if (!getPermission('possalepayment')) return <View style={styles.alone}>{quickItem}</View>;
  return (
    <PayStrip sale={offline.sale} onPay={offline.pay}>
      {quickItem}
    </PayStrip>
  );
};

const styles = StyleSheet.create({
  body: { flex: 1, backgroundColor: 'white' },
  search: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8, backgroundColor: Palette.footer },
  alone: { alignItems: 'flex-end', padding: 8 },
});
