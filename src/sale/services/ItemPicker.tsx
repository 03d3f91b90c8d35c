/*
 * Shows a company's catalogue as a grid of tiles in an overlay from the right. An `ItemChoice`
 * holds the list and decides what a tap does: it either hands the item to `onSelect` or, once the
 * user agrees to add a missing code, sets `choice.item`, which opens the CABYS picker on top. The
 * code found there goes back through `giveCode`, and the item has to be tapped again.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Product } from '../../api/pos';
import type { Company } from '../../api/session';
import { moneyText, textOf } from '../../core/shown';
import { CabysPicker } from '../../ui/cabys/CabysPicker';
import { HeaderBar } from '../../ui/HeaderBar';
import { ListView } from '../../ui/ListView';
import { Overlay } from '../../ui/Overlay';
import { Portal } from '../../ui/Portal';
import { SearchField } from '../../ui/SearchField';
import { useShape } from '../../ui/shape';
import { fitting } from '../../ui/styles';
import { pictureOf } from '../views/itemView';
import { Tile, TileName } from '../views/ProductTile';
import { tilesFor } from '../views/tileLetters';
import { ItemChoice } from './ItemChoice';
import type { Offer, Seller } from './offers';

interface Props {
  visible: boolean;
  company: Seller & Pick<Company, 'currency'>;
  /**
   * Called with the company when `Picker` mounts; its result supplies the loader, the texts and
   * the rule on codes.
   */
  offer: (company: Seller) => Offer;
  /** The screen closes the picker, when it has done what the choice is for. */
  onSelect: (item: Product) => void;
  /**
   * For leaving without a choice, by the header's back button or the overlay. A pick does not call
   * it.
   */
  close: () => void;
}

/** Picks something of a company's catalogue, over the screen that needs it. */
export const ItemPicker = ({ visible, ...props }: Props) => (
  <Portal>
    <Overlay visible={visible} side="right" onClose={props.close}>
      <Picker {...props} />
    </Overlay>
  </Portal>
);

const Picker = observer(function Picker({ company, offer, onSelect, close }: Omit<Props, 'visible'>) {
  // Made once per mount, so the list and the guard against a second pick survive renders. A
  // different company, offer or `onSelect` has no effect until `Picker` mounts anew.
  const [choice] = useState(() => new ItemChoice(offer(company), onSelect));
  // `pick` can be taken off the object because the store binds its methods.
  const { items, pick } = choice;
  const { title, empty } = choice.offer;
  useEffect(() => void items.start(), [items]);
  const { width, tablet, landscape } = useShape();
  const columns = tilesFor(tablet ? (landscape ? 5 : 4) : landscape ? 3 : 2);
  // Rounded down so that a row never gets wider than the screen: 800 over 3 columns gives 266, or
  // 798 in all.
  const size = Math.floor(width / columns);
  return (
    <View style={[styles.screen, { width }]} role="dialog" aria-label={title}>
      <HeaderBar title={title} onBack={close} />
      <SearchField list={items} />
      <ListView
        list={items}
        columns={columns}
        keyOf={({ id }) => id}
        icon="package-variant-closed"
        empty={empty}
        renderRow={(item) => <ItemTile item={item} size={size} currency={company.currency} onPick={pick} />}
      />
      <CabysPicker visible={choice.item !== null} cabys={null} close={choice.giveCode} />
    </View>
  );
});

interface TileProps {
  item: Product;
  size: number;
  currency: string;
  onPick: (item: Product) => void;
}

/**
 * Needs no observer of its own: a new code replaces the whole row object, so it arrives as a new
 * `item`.
 */
function ItemTile({ item, size, currency, onPick }: TileProps) {
  const name = textOf(item.name).trim();
  const price = moneyText(currency, item.price);
  // Empty when the code is absent or blank, which switches both the text and its colour below.
  const code = textOf(item.cabys?.code).trim();
  return (
    <Tile name={name} facts={[price]} size={size} picture={pictureOf(item)} onPress={() => onPick(item)}>
      <TileName name={name} size={size} />
      <Text style={[styles.code, !code && styles.missing]} numberOfLines={1} maxFontSizeMultiplier={1}>
        Cabys: {code || 'No definido'}
      </Text>
      <Text style={[styles.price, { fontSize: fitting(price, size - 18, 19) }]} numberOfLines={1}>
        {price}
      </Text>
    </Tile>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'white' },
  code: { color: '#e3e6e8', fontSize: 13, lineHeight: 17 },
  missing: { color: '#ffc46b' },
  price: { color: '#ffe14d', fontWeight: 'bold' },
});
