import { observer } from 'mobx-react-lite';
import type { ComponentProps, ReactNode } from 'react';
import { PixelRatio, Pressable, StyleSheet, Text, View } from 'react-native';
import type { Product } from '../../api/pos';
import { textOf, withUnit } from '../../core/shown';
import { inkOnWhite } from '../../ui/contrast';
import { Picture } from '../../ui/Picture';
import { Palette } from '../../ui/palette';
import { spoken } from '../../ui/spoken';
import { fitting } from '../../ui/styles';
import type { Sale } from '../Sale';
import { getGrossPrice, hasPriceList } from '../totals';
import { pictureOf } from './itemView';
import { lettersFor } from './tileLetters';

interface TileProps {
  name: string;
  /** What else a screen reader says of it. */
  facts?: string[];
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
export const Tile = ({ name, facts = [], size, picture, onPress, onLongPress, children }: TileProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={spoken(name, ...facts)}
    onPress={onPress}
    onLongPress={onLongPress}
    {...KEEPS_FOCUS}
    style={({ pressed }) => [{ width: size, height: size }, styles.tile, pressed && styles.pressed]}
  >
    <View style={styles.frame}>
      <Picture {...picture} size={size - 8} />
      <View style={styles.text}>{children}</View>
    </View>
  </Pressable>
);

/** Of a tile that says nothing else. */
export const TileName = ({ name, size }: { name: string; size: number }) => (
  <Text style={[styles.name, lettersFor(name, size - 20, size / 2, lettersOn(size).name)]}>{name}</Text>
);

interface PriceProps {
  item: Product;
  size: number;
  sale: Sale;
}

interface ProductProps extends PriceProps {
  /** What there is of it. */
  stock: string;
  onPick: (item: Product) => void;
  onShow: (item: Product) => void;
}

/** Something that can be sold: a tap sells it, a long press shows it whole. */
export const ProductTile = observer(function ProductTile({ item, size, sale, stock, onPick, onShow }: ProductProps) {
  const name = textOf(item.name).trim();
  const letters = lettersOn(size);
  const withCabys = sale.needsCabys && (!item.cabys || size >= LARGE_TILE);
  const notes = letters.note * (withCabys ? 2 : 1) + (hasPriceList(item, sale.priceList) ? BEFORE : 0);
  // The picture keeps a third of the tile; large letters may cover it.
  const scale = PixelRatio.getFontScale();
  const room = size * (scale > 1.1 ? 0.95 : 2 / 3) - (notes + letters.price * 1.2) * scale - 2 * EDGE;
  const shown = withUnit(name);
  return (
    <Tile
      name={name}
      facts={[priceOf(item, sale), stock]}
      size={size}
      picture={pictureOf(item)}
      onPress={() => onPick(item)}
      onLongPress={() => onShow(item)}
    >
      <Text style={letters.stock} numberOfLines={1}>
        {stock}
      </Text>
      <Text style={[styles.name, lettersFor(shown, size - 20, room, letters.name)]}>{shown}</Text>
      {withCabys && (
        <Text style={[letters.stock, !item.cabys && styles.missing]} numberOfLines={1} maxFontSizeMultiplier={1}>
          Cabys: {item.cabys ? textOf(item.cabys.code).trim() : 'No definido'}
        </Text>
      )}
      <TilePrice item={item} size={size} sale={sale} />
    </Tile>
  );
});

function priceOf(item: Product, { money, priceList }: Sale): string {
  const amount = getGrossPrice(item, priceList);
  return Number.isNaN(amount) ? 'Sin precio' : money.show(amount);
}

const TilePrice = observer(function TilePrice({ item, size, sale }: PriceProps) {
  const { money, priceList } = sale;
  const price = priceOf(item, sale);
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
  tile: { padding: 3, borderRadius: 12 },
  // A ring, which a thumb doesn't cover, and which costs a slow tablet less than a fading tile.
  pressed: { backgroundColor: inkOnWhite(Palette.primary) },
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
    maxHeight: '100%',
    paddingHorizontal: 5,
    paddingVertical: EDGE,
    backgroundColor: 'rgba(20, 24, 28, 0.72)',
  },
  // One that is longer than its tile keeps its beginning.
  name: { flexShrink: 1, overflow: 'hidden', color: 'white', fontWeight: '600' },
  missing: { color: '#ffc46b' },
  before: { color: '#c9cdd1', fontSize: 12, lineHeight: BEFORE, textDecorationLine: 'line-through' },
  price: { color: '#ffe14d', fontWeight: 'bold' },
});
