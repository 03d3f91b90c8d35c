import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { ProductRow } from '../api/product';
import { AppConfig, Edition } from '../core/config';
import { currencyFormat } from '../core/money';
import { router } from '../core/router';
import { getPermission } from '../core/session';
import { CompanyBar } from '../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { ListRow } from '../ui/ListRow';
import { ListView } from '../ui/ListView';
import { Ink } from '../ui/palette';
import { useReturned } from '../ui/returned';
import { SearchField } from '../ui/SearchField';
import { CommonStyles } from '../ui/styles';
import { Products } from './Products';

const emptyIcon = (service: number) =>
  AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT
    ? 'silverware-fork-knife'
    : service
      ? 'room-service-outline'
      : 'package-variant';

export default observer(function ProductScreen({ service }: { service: number }) {
  const [products] = useState(() => new Products(service));
  const { list, noun } = products;
  useEffect(() => void list.start(), [list]);
  useReturned<'product'>(products.returned);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title={products.service ? 'Servicios' : 'Productos'} onBack={() => router.back()}>
        {getPermission('addproduct') && (
          <HeaderButton label="Agregar" icon="plus" onPress={() => products.open(null)} />
        )}
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={products.selectCompany} />
      <SearchField list={list} />
      <ListView
        list={list}
        keyOf={({ id }) => id ?? 0}
        many
        icon={emptyIcon(products.service)}
        empty={`No hay ${noun}s registrados`}
        renderRow={(product) => <Row product={product} products={products} />}
      />
    </View>
  );
});

interface RowProps {
  product: ProductRow;
  products: Products;
}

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

const Cabys = ({ code }: { code?: string }) => (
  <Text>Cabys: {code ?? <Text style={styles.missing}>No definido</Text>}</Text>
);

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  missing: { color: Ink.stop, fontWeight: 'bold' },
});
