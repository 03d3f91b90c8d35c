/*
 * Shows the products or the services of a company, with search, paging and a menu on each row.
 * `Products` keeps the list and opens the other scenes; what those hand back on closing comes in
 * through `useReturned` and goes to `products.returned`. Permissions decide which of the actions
 * are offered.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { ProductRow } from '../api/product';
import { AppConfig, Edition } from '../core/config';
import { currencyFormat } from '../core/money';
import { router } from '../core/router';
import type { SceneInputs } from '../core/scenes';
import { getPermission } from '../core/session';
import { ListRow } from '../ui/ListRow';
import { ListScreen } from '../ui/ListScreen';
import { Ink } from '../ui/palette';
import { useReturned } from '../ui/returned';
import { Products } from './Products';

/**
 * The edition is tested first, so a restaurant gets the fork and knife for services as well.
 */
const emptyIcon = (service: number) =>
  AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT
    ? 'silverware-fork-knife'
    : service
      ? 'room-service-outline'
      : 'package-variant';

export default function ProductScreen({ service }: SceneInputs['product']) {
  // One model for the life of the screen. `service` is read at this point only, so a mounted
  // screen does not switch between products and services.
  const [products] = useState(() => new Products(service));
  useReturned<'product'>(products.returned);
  // Asks for the form's scene after the first render, ahead of the press that opens it.
  useEffect(() => router.preload('addProduct'), []);
  return (
    <ListScreen
      title={products.service ? 'Servicios' : 'Productos'}
      onAdd={getPermission('addproduct') && (() => products.open(null))}
      onCompany={products.selectCompany}
      search
      list={products.list}
      keyOf={({ id }) => id ?? 0}
      many
      icon={emptyIcon(products.service)}
      empty={`No hay ${products.noun}s registrados`}
      renderRow={(product) => <Row product={product} products={products} />}
    />
  );
}

interface RowProps {
  product: ProductRow;
  products: Products;
}

/**
 * An observer of its own, because `needsCabys` depends on the company's setting and on the company
 * shown: when either changes, the row gains or loses its code and the menu entry for choosing one.
 * Without the permission to edit, `onPress` is undefined and pressing the row does nothing.
 */
const Row = observer(function Row({ product, products }: RowProps) {
  const { noun, needsCabys } = products;
  return (
    <ListRow
      name={product.name ?? ''}
      picture={{ folder: UploadPaths.PRODUCT_URL, file: product.photo_url, fallback: 'package-variant-closed' }}
      notes={[
        `Precio: ${product.currency ?? ''}${currencyFormat(product.price ?? 0)}`,
        ...(needsCabys ? [<Cabys key="cabys" code={product.cabys?.code} />] : []),
      ]}
      onPress={getPermission('editproduct') ? () => products.open(product) : undefined}
      entries={[
        { label: `Editar ${noun}`, icon: 'pencil', needs: 'editproduct', onPress: () => products.open(product) },
        needsCabys && {
          label: 'Seleccionar cabys',
          icon: 'barcode-scan',
          needs: 'editproduct',
          onPress: () => products.selectCabys(product),
        },
        {
          label: `Eliminar ${noun}`,
          icon: 'delete',
          needs: 'deleteproduct',
          danger: true,
          onPress: () => void products.remove(product),
        },
      ]}
    />
  );
});

/**
 * No code at all shows "No definido" in the warning colour; an empty text would count as a code,
 * as `??` replaces only null and undefined.
 */
const Cabys = ({ code }: { code?: string }) => (
  <Text>Cabys: {code ?? <Text style={styles.missing}>No definido</Text>}</Text>
);

const styles = StyleSheet.create({
  missing: { color: Ink.stop, fontWeight: 'bold' },
});
