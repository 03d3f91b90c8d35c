/*
 * Holds two grids of tiles, one for items and one for the sub-categories of a category. Both
 * measure their own view, divide its width by the number of columns to get a square size, and draw
 * the list only once the width is above zero. Loading, retrying and paging belong to
 * pos.catalogue; taps go back to pos or to the catalogue.
 */
import { FlashList } from '@shopify/flash-list';
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { AppConfig, Edition } from '../core/config';
import { keyOfItem } from '../sale/item';
import { stockText } from '../sale/views/itemView';
import { ProductTile, Tile, TileName } from '../sale/views/ProductTile';
import { tilesFor } from '../sale/views/tileLetters';
import { EmptyState } from '../ui/EmptyState';
import { Icon } from '../ui/Icon';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { LongList } from '../ui/LongList';
import { MoreButton } from '../ui/MoreButton';
import { type Shape, useShape, useWidth } from '../ui/shape';
import { CommonStyles, searchedList } from '../ui/styles';
import type { Pos } from './Pos';

/**
 * With categories shown there is less room: an upright tablet gets 4 columns, a tablet or phone in
 * landscape 3, an upright phone 2. Without them a tablet gets 5 either way, a phone 4 in landscape
 * and 3 upright.
 */
function columnsOf({ tablet, landscape }: Shape, withCategories: boolean): number {
  if (withCategories) return tablet && !landscape ? 4 : tablet || landscape ? 3 : 2;
  return tablet ? 5 : landscape ? 4 : 3;
}

/** The items that can be sold, as tiles: a tap sells one, a long press shows it whole. */
export const PosProductGrid = observer(function PosProductGrid({ pos }: { pos: Pos }) {
  const { catalogue, sale } = pos;
  const shape = useShape();
  const { width, view } = useWidth();
  // rows tells three cases apart: missing means the load gave nothing and offers a retry, an empty
  // array means there is nothing to show, anything else fills the list. shown is the key of the
  // list, so a new value builds the list afresh instead of reusing the old one.
  const { rows, shown, loading, next, restart } = catalogue.items;
  const columns = tilesFor(columnsOf(shape, isSet(sale.setting?.show_pos_category)));
  // 600 over 4 columns gives tiles of 150. The size is also passed as extraData, because the rows
  // stay the same when only the width changes and the tiles would otherwise keep their old size.
  const size = width / columns;
  // This comes before the check on rows, so a load still under way is not reported as failed. The
  // hooks above must stay ahead of both returns, since React needs them in the same order on every
  // render.
  if (catalogue.waits) return <LoadingSpinner />;
  // Nothing is on its way any more: a spinner would have the cashier wait for ever.
  if (!rows) return <EmptyState icon="cloud-off-outline" text="No se pudieron cargar los ítems" onRetry={restart} />;
  const restaurant = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT;
  return (
    <View {...view} style={CommonStyles.fill}>
      <PriceListBand pos={pos} />
      {rows.length === 0 && (
        <EmptyState
          icon={restaurant ? 'silverware-variant' : 'package-variant'}
          text={restaurant ? 'No hay productos para mostrar' : 'No hay ítems para mostrar'}
        />
      )}
      {width > 0 && rows.length > 0 && (
        <LongList
          {...searchedList}
          key={shown}
          data={rows}
          extraData={size}
          numColumns={columns}
          keyExtractor={keyOfItem}
          renderItem={({ item }) => (
            <ProductTile
              item={item}
              size={size}
              sale={sale}
              stock={stockText(item)}
              onPick={pos.pick}
              onShow={pos.showDetail}
            />
          )}
          ListFooterComponent={<MoreButton visible={catalogue.hasMore} loading={loading} onPress={next} />}
        />
      )}
    </View>
  );
});

/**
 * An observer of its own, so it comes and goes with the chosen price list. It sits outside the
 * list and stays in view while the tiles scroll.
 */
const PriceListBand = observer(function PriceListBand({ pos }: { pos: Pos }) {
  const list = pos.sale.priceList;
  if (!list) return null;
  return (
    <View style={styles.band}>
      <Icon name="tag" size={20} color="#7a5b00" />
      <Text style={styles.bandText} numberOfLines={1}>
        {list.name}
      </Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Quitar lista de precios"
        onPress={pos.removePriceList}
        style={styles.bandClose}
      >
        <Icon name="close" size={22} color="#7a5b00" />
      </Pressable>
    </View>
  );
});

/** The sub-categories of the chosen category; a tap shows what is in one. */
export const SubCategoryGrid = observer(function SubCategoryGrid({ pos }: { pos: Pos }) {
  const { width, view } = useWidth();
  // openSubCategory is called without the catalogue in front, so it must be bound to it.
  const { category, openSubCategory } = pos.catalogue;
  // A category without the field is treated like one with an empty list, and both end in the empty
  // state.
  const rows = category.sub_categories ?? [];
  // Three would break the words on an upright phone.
  const columns = width < 300 ? 2 : 3;
  // A width of 290 gives two tiles of 145, one of 360 three of 120. The number of columns is the
  // list's key, so crossing 300 builds a new list. Before the first measurement the width is 0,
  // which counts as two columns but draws no list.
  const size = width / columns;
  if (rows.length === 0) return <EmptyState icon="shape-outline" text="No hay subcategorías para mostrar" />;
  return (
    <View {...view} style={CommonStyles.fill}>
      {width > 0 && (
        <FlashList
          {...searchedList}
          key={columns}
          data={rows}
          numColumns={columns}
          extraData={size}
          keyExtractor={({ id }) => String(id)}
          renderItem={({ item }) => (
            <Tile
              name={item.name ?? ''}
              size={size}
              picture={{ folder: UploadPaths.CATEGORY_URL, file: item.photo_url, fallback: 'shape-outline' }}
              onPress={() => openSubCategory(item)}
            >
              <TileName name={item.name ?? ''} size={size} />
            </Tile>
          )}
        />
      )}
    </View>
  );
});

/**
 * bandText takes the space left over and is cut to one line, so a long list name cannot push the
 * close button out of the band.
 */
const styles = StyleSheet.create({
  band: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 12, backgroundColor: '#fff4cf' },
  bandText: { flex: 1, fontSize: 16, fontWeight: '600', color: '#5c4400' },
  bandClose: { width: 48, height: 44, alignItems: 'center', justifyContent: 'center' },
});
