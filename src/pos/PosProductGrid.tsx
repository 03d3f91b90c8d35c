import { FlashList } from '@shopify/flash-list';
import { observer } from 'mobx-react-lite';
import { type ComponentProps, type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import type { Product } from '../api/pos';
import { AppConfig, Edition } from '../core/config';
import { getGrossPrice, hasPriceList } from '../sale/totals';
import { EmptyState } from '../ui/EmptyState';
import { Icon } from '../ui/Icon';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { MoreButton } from '../ui/MoreButton';
import { Picture } from '../ui/Picture';
import { type Shape, useShape } from '../ui/shape';
import { CommonStyles, fitting, searchedList } from '../ui/styles';
import { pictureOf, stockText } from './itemView';
import type { Pos } from './Pos';
import { lettersFor } from './tileLetters';

function columnsOf({ tablet, landscape }: Shape, withCategories: boolean): number {
  if (withCategories) return tablet && !landscape ? 4 : tablet || landscape ? 3 : 2;
  return tablet ? 5 : landscape ? 4 : 3;
}

/** The items that can be sold, as tiles: a tap sells one, a long press shows it whole. */
export const PosProductGrid = observer(function PosProductGrid({ pos }: { pos: Pos }) {
  const { catalogue, sale } = pos;
  const shape = useShape();
  const [width, setWidth] = useState(0);
  const { rows, loading, next, restart } = catalogue.items;
  const columns = columnsOf(shape, isSet(sale.setting?.show_pos_category));
  const size = width / columns;
  if (catalogue.waits) return <LoadingSpinner />;
  // Nothing is on its way any more: a spinner would have the cashier wait for ever.
  if (!rows) return <EmptyState icon="cloud-off-outline" text="No se pudieron cargar los ítems" onRetry={restart} />;
  const restaurant = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT;
  return (
    <View style={CommonStyles.fill} onLayout={({ nativeEvent }) => setWidth(Math.floor(nativeEvent.layout.width))}>
      <PriceListBand pos={pos} />
      {rows.length === 0 && (
        <EmptyState
          icon={restaurant ? 'silverware-variant' : 'package-variant'}
          text={restaurant ? 'No hay productos para mostrar' : 'No hay ítems para mostrar'}
        />
      )}
      {width > 0 && rows.length > 0 && (
        <FlashList
          {...searchedList}
          key={columns}
          data={rows}
          extraData={size}
          numColumns={columns}
          keyExtractor={(item) => `${item.item_type}-${item.id}`}
          renderItem={({ item }) => <ProductTile item={item} size={size} pos={pos} />}
          ListFooterComponent={<MoreButton visible={catalogue.hasMore} loading={loading} onPress={next} />}
        />
      )}
    </View>
  );
});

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

interface TileProps {
  name: string;
  size: number;
  /** Where its picture is, and what is drawn without one. */
  picture: Pick<ComponentProps<typeof Picture>, 'folder' | 'file' | 'fallback'>;
  onPress: () => void;
  onLongPress?: () => void;
  children: ReactNode;
}

/** Smaller ones, on upright devices, would cut off a CABYS code: they only tell where one is missing. */
const LARGE_TILE = 160;

/**
 * In a browser a tapped tile would take the focus from the search box: the next code of a hand scanner would go
 * nowhere, and its Enter would sell the tapped item once more.
 */
const KEEPS_FOCUS = { onMouseDown: (event: Event) => event.preventDefault() };

/** A picture with its text over the lower part. */
const Tile = ({ name, size, picture, onPress, onLongPress, children }: TileProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={name}
    onPress={onPress}
    onLongPress={onLongPress}
    {...KEEPS_FOCUS}
    style={({ pressed }) => [{ width: size, height: size }, styles.tile, pressed && styles.pressed]}
  >
    <View style={styles.frame}>
      <Picture {...picture} size={size - 6} />
      <View style={styles.text}>{children}</View>
    </View>
  </Pressable>
);

interface ProductProps {
  item: Product;
  size: number;
  pos: Pos;
}

const ProductTile = observer(function ProductTile({ item, size, pos }: ProductProps) {
  const { sale, entry } = pos;
  const name = item.name.trim();
  const letters = lettersOn(size);
  const withCabys = sale.needsCabys && (!item.cabys || size >= LARGE_TILE);
  const notes = letters.note * (withCabys ? 2 : 1) + (hasPriceList(item, sale.priceList) ? BEFORE : 0);
  // The picture keeps a third of the tile.
  const room = (size * 2) / 3 - notes - letters.price * 1.2 - 2 * EDGE;
  const shown = withUnit(name);
  return (
    <Tile
      name={name}
      size={size}
      picture={pictureOf(item)}
      onPress={() => entry.pick(item)}
      onLongPress={() => entry.showDetail(item)}
    >
      <Text style={letters.stock} numberOfLines={1}>
        {stockText(item)}
      </Text>
      <Text style={[styles.name, lettersFor(shown, size - 20, room, letters.name)]}>{shown}</Text>
      {withCabys && (
        <Text style={[letters.stock, !item.cabys && styles.missing]} numberOfLines={1}>
          Cabys: {item.cabys ? item.cabys.code.trim() : 'No definido'}
        </Text>
      )}
      <TilePrice item={item} size={size} pos={pos} />
    </Tile>
  );
});

/** The size of a pack stays in one piece: "500 g" never ends in a line with a lone "g". */
const withUnit = (name: string): string => name.replace(/(\d) (?=\S{1,3}$)/, '$1\u00a0');

const TilePrice = observer(function TilePrice({ item, size, pos }: ProductProps) {
  const { money, priceList } = pos.sale;
  const price = money.show(getGrossPrice(item, priceList));
  return (
    <>
      {hasPriceList(item, priceList) && (
        <Text style={styles.before} numberOfLines={1}>
          {money.show(getGrossPrice(item, null))}
        </Text>
      )}
      <Text style={[styles.price, { fontSize: fitting(price, size - 18, lettersOn(size).price) }]} numberOfLines={1}>
        {price}
      </Text>
    </>
  );
});

/** The sub-categories of the chosen category; a tap shows what is in one. */
export const SubCategoryGrid = observer(function SubCategoryGrid({ pos }: { pos: Pos }) {
  const [width, setWidth] = useState(0);
  const { category, openSubCategory } = pos.catalogue;
  const rows = category.sub_categories ?? [];
  // Three would break the words on an upright phone.
  const columns = width < 300 ? 2 : 3;
  const size = width / columns;
  if (rows.length === 0) return <EmptyState icon="shape-outline" text="No hay subcategorías para mostrar" />;
  return (
    <View style={CommonStyles.fill} onLayout={({ nativeEvent }) => setWidth(Math.floor(nativeEvent.layout.width))}>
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
              name={item.name}
              size={size}
              picture={{ folder: UploadPaths.CATEGORY_URL, file: item.photo_url, fallback: 'shape-outline' }}
              onPress={() => openSubCategory(item)}
            >
              <Text style={[styles.name, lettersFor(item.name, size - 20, size / 2, lettersOn(size).name)]}>
                {item.name}
              </Text>
            </Tile>
          )}
        />
      )}
    </View>
  );
});

const letters = (note: number, name: number, price: number) => ({
  name,
  price,
  note: note + 2,
  ...StyleSheet.create({ stock: { color: '#e3e6e8', fontSize: note, lineHeight: note + 2 } }),
});

const TINY = letters(10, 12, 15);
const SMALL = letters(11, 13, 16);
const LARGE = letters(13, 16, 19);

/** Large tiles stand on tablets, read from further away. */
const lettersOn = (size: number) => (size < 115 ? TINY : size < LARGE_TILE ? SMALL : LARGE);

/** Above and below the text of a tile. */
const EDGE = 3;
/** Height of the price that a list has changed. */
const BEFORE = 15;

const styles = StyleSheet.create({
  tile: { padding: 2 },
  pressed: { opacity: 0.55 },
  frame: {
    flex: 1,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: '#b5b9bd',
    overflow: 'hidden',
    backgroundColor: 'white',
  },
  text: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingHorizontal: 6,
    paddingVertical: EDGE,
    backgroundColor: 'rgba(20, 24, 28, 0.72)',
  },
  name: { color: 'white', fontWeight: '600' },
  missing: { color: '#ffc46b' },
  before: { color: '#c9cdd1', fontSize: 12, lineHeight: BEFORE, textDecorationLine: 'line-through' },
  price: { color: '#ffe14d', fontWeight: 'bold' },
  band: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 12, backgroundColor: '#fff4cf' },
  bandText: { flex: 1, fontSize: 16, fontWeight: '600', color: '#5c4400' },
  bandClose: { width: 48, height: 44, alignItems: 'center', justifyContent: 'center' },
});
