/*
 * Shows products as cards with their stock, sales, price and code. ProductMovement holds the data;
 * the screen passes it the catalogue's result through useReturned and gives the cards a handler
 * for the code only when showsCabys is true. ProductCard lays out the values and leaves the
 * quantities to quantity and the editable code to Cabys.
 */
import { observer } from 'mobx-react-lite';
import { memo, useState } from 'react';
import { PixelRatio, Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import type { ProductMovementRow } from '../api/report';
import { moneyText, quantityText, shortAmount, textOf } from '../core/shown';
import { Icon } from '../ui/Icon';
import { Picture } from '../ui/Picture';
import { Ink } from '../ui/palette';
import { useReturned } from '../ui/returned';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { CommonStyles, linesFor } from '../ui/styles';
import { Card, Fact } from './card';
import { ProductMovement } from './ProductMovement';

export default observer(function ProductMovementReportScreen() {
  const [movement] = useState(() => new ProductMovement());
  const { report, showsCabys } = movement;
  // autoBind has bound this method, so it can be passed bare and still finds the remembered
  // product.
  useReturned<'productMovementReport'>(movement.returned);
  return (
    <SearchedListScreen
      searched={report}
      title="Movimiento de productos"
      placeholder="Buscar Factura..."
      keyOf={({ id }) => id}
      renderRow={(product) => (
        <ProductCard product={product} onCabys={showsCabys ? movement.validateCabys : undefined} />
      )}
      icon="package-variant"
      empty="No hay movimientos registrados"
    />
  );
});

interface Props {
  product: ProductMovementRow;
  /** Changes the CABYS code, where the company has them. */
  onCabys?: (product: ProductMovementRow) => void;
}

/**
 * Memoised, so a changed code has to arrive as a new product object to be seen.
 */
const ProductCard = memo(function ProductCard({ product, onCabys }: Props) {
  const { currency } = product;
  // Decides for both quantities below whether loose fragments are written next to the units.
  const fragments = isSet(product.is_fragment);
  // Grows with the user's font size: a scale of 1 asks for 140 per column, 1.5 for 210. With the
  // gap of 12, two columns fit side by side from a width of 292 or 432 on; below that the second
  // wraps under the first.
  const column = [styles.column, { flexBasis: COLUMN * PixelRatio.getFontScale() }];
  return (
    <Card>
      <View style={styles.head}>
        <Picture
          folder={UploadPaths.PRODUCT_URL}
          file={product.photo_url}
          fallback="package-variant-closed"
          size={52}
          style={CommonStyles.imageContainer}
        />
        <View style={CommonStyles.fill}>
          <Text style={CommonStyles.textBold} numberOfLines={linesFor(2)}>
            {product.name}
          </Text>
          <Fact label="Precio de venta: " value={moneyText(currency, product.price)} />
        </View>
      </View>
      <View style={styles.columns}>
        <View style={column}>
          <Fact label="Marca: " value={product.brand} missing={!product.brand?.trim()} />
          <Fact label="Código: " value={product.code} />
          <Fact label="Categoría: " value={product.category} />
          <Fact
            label="Cant Disponible: "
            value={quantity(fragments, product.quantity, product.current_fragment_quantity)}
          />
          <Fact label="Cant Vendida: " value={quantity(fragments, product.quantity_boxes, product.quantity_fragment)} />
        </View>
        <View style={column}>
          {onCabys && <Cabys product={product} onPress={onCabys} />}
          <Fact label="Costo: " value={moneyText(currency, product.cost)} />
          <Fact label="Utilidad: " value={`${shortAmount(product.utility)}%`} />
          <Fact label="Descuento: " value={`${shortAmount(product.discount)}%`} />
          <Fact label="Aplica I.V.A: " value={isSet(product.apply_iva) ? 'Si' : 'No'} />
        </View>
      </View>
    </Card>
  );
});

/**
 * With units 3 and loose 5, a product sold in fragments reads Uni. 3 Frac. 5 and another just 3,
 * as loose is ignored there. String makes the second case a text whatever quantityText returns.
 */
const quantity = (fragments: boolean, units: unknown, loose: unknown): string =>
  fragments ? `Uni. ${quantityText(units)} Frac. ${quantityText(loose)}` : String(quantityText(units));

/**
 * Drawn when the card was given onCabys. The whole row is the button, pencil included, and hitSlop
 * widens it by 8 on every side. A blank code is marked as missing but can still be pressed, which
 * is how a first code gets chosen.
 */
const Cabys = ({
  product,
  onPress,
}: {
  product: ProductMovementRow;
  onPress: (product: ProductMovementRow) => void;
}) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={`Cambiar código cabys de ${textOf(product.name)}`}
    hitSlop={8}
    onPress={() => onPress(product)}
    style={({ pressed }) => [styles.cabys, pressed && CommonStyles.pressed]}
  >
    <View style={CommonStyles.fill}>
      <Fact label="Cabys: " value={product.cabys_code} missing={!product.cabys_code?.trim()} />
    </View>
    <View style={styles.edit}>
      <Icon name="pencil" size={18} color="white" />
    </View>
  </Pressable>
);

/** What a column needs: large letters put one below the other. */
const COLUMN = 140;

/**
 * The columns have no fixed width here: the basis added in ProductCard decides when they wrap, and
 * flexGrow then shares out the room that is left.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 8 },
  columns: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12 },
  column: { flexGrow: 1, flexShrink: 1 },
  cabys: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 4 },
  edit: {
    width: 32,
    height: 32,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.go,
  },
});
