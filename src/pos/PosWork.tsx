import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { ActivityIndicator, FlatList, Pressable, StyleSheet, Text, TextInput, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { EmptyState } from '../core/EmptyState';
import { Icon } from '../core/Icon';
import { LoadingSpinner } from '../core/LoadingSpinner';
import { Picture } from '../core/Picture';
import { Palette } from '../core/palette';
import { getPermission } from '../core/session';
import { useShape } from '../core/shape';
import { CommonStyles, shadow } from '../core/styles';
import { BarcodeScanner } from './BarcodeScanner';
import type { Pos } from './Pos';
import { PosBottomTabBar } from './PosBottomTabBar';
import { PosProductGrid, SubCategoryGrid } from './PosProductGrid';
import { PRODUCTS, posTabs } from './tabs';

/** The working side of the sale screen: search or scanner, the chosen tab, and the tabs. */
export const PosWork = observer(function PosWork({ pos }: { pos: Pos }) {
  return (
    <>
      {pos.showsScanner ? <Scanner pos={pos} /> : <SearchBar pos={pos} />}
      <View style={styles.body}>{pos.tab === PRODUCTS ? <Products pos={pos} /> : <DocumentsBody pos={pos} />}</View>
      <PosBottomTabBar pos={pos} />
    </>
  );
});

const SearchBar = observer(function SearchBar({ pos }: { pos: Pos }) {
  const input = useRef<TextInput>(null);
  return (
    <View style={styles.search}>
      <View style={styles.searchBox}>
        <Icon name="magnify" color="#616161" />
        <TextInput
          ref={input}
          accessibilityLabel="Buscar"
          placeholder="Buscar..."
          placeholderTextColor="#757575"
          value={pos.search}
          onChangeText={pos.setSearch}
          // A hand scanner types a code and ends with Enter: the next code replaces this one.
          selectTextOnFocus
          submitBehavior="submit"
          onSubmitEditing={() => {
            pos.submitSearch();
            input.current?.setSelection?.(0, pos.search.length);
          }}
          returnKeyType="search"
          autoCorrect={false}
          style={styles.searchInput}
        />
        {pos.search !== '' && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Borrar búsqueda"
            onPress={() => pos.setSearch('')}
            style={styles.clear}
          >
            <Icon name="close-circle" color="#616161" />
          </Pressable>
        )}
      </View>
      {pos.tab === PRODUCTS && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Escaner"
          onPress={pos.showScanner}
          style={({ pressed }) => [styles.scan, pressed && CommonStyles.pressed]}
        >
          <Icon name="barcode-scan" color={Palette.primary} />
          <Text style={styles.scanText}>Escaner</Text>
        </Pressable>
      )}
      {pos.entry.lookingUp && <ActivityIndicator color={Palette.main} />}
    </View>
  );
});

const Scanner = ({ pos }: { pos: Pos }) => {
  const { tablet, landscape, height } = useShape();
  const share = landscape ? (tablet ? 0.5 : 0.75) : tablet ? 0.33 : 0.45;
  return (
    <View style={{ height: height * share }}>
      <BarcodeScanner pos onBarCodeRead={pos.entry.scan} close={pos.hideScanner} />
    </View>
  );
};

const Products = observer(function Products({ pos }: { pos: Pos }) {
  const { catalogue, sale } = pos;
  const { landscape, tablet } = useShape();
  if (catalogue.refreshing) return <LoadingSpinner />;
  const categories = isSet(sale.setting?.show_pos_category) && catalogue.categories.length > 1;
  const quick = isSet(sale.setting?.allow_quick_product_pos);
  const pays = !landscape && getPermission('possalepayment');
  return (
    <>
      <View style={styles.products}>
        {categories && <Categories pos={pos} />}
        <View style={{ flex: tablet ? 3 : 2 }}>
          <SubCategoryBand pos={pos} />
          {catalogue.showsSubCategories ? <SubCategoryGrid pos={pos} /> : <PosProductGrid pos={pos} />}
          {quick && !pays && <QuickItemButton pos={pos} floating />}
        </View>
      </View>
      {pays && (
        <View style={styles.strip}>
          <PayStrip pos={pos} />
          {quick && <QuickItemButton pos={pos} />}
        </View>
      )}
    </>
  );
});

const QuickItemButton = ({ pos, floating }: { pos: Pos; floating?: boolean }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel="Agregar ítem"
    onPress={pos.entry.showQuickItem}
    style={({ pressed }) => [styles.quick, floating && styles.floating, pressed && CommonStyles.pressed]}
  >
    <Icon name="plus" size={30} color="white" />
  </Pressable>
);

const SubCategoryBand = observer(function SubCategoryBand({ pos }: { pos: Pos }) {
  const { subCategory, closeSubCategory } = pos.catalogue;
  if (!subCategory) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Volver a las subcategorías"
      onPress={closeSubCategory}
      style={styles.band}
    >
      <Icon name="arrow-left" />
      <Text style={CommonStyles.textBold} numberOfLines={1}>
        {subCategory.name}
      </Text>
    </Pressable>
  );
});

const Categories = observer(function Categories({ pos }: { pos: Pos }) {
  const { tablet } = useShape();
  const { categories, categoryIndex, selectCategory } = pos.catalogue;
  return (
    <View style={styles.categories}>
      <Text style={styles.categoriesTitle}>CATEGORIAS</Text>
      <FlatList
        data={categories}
        extraData={categoryIndex}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item, index }) => (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={item.name}
            aria-selected={index === categoryIndex}
            onPress={() => selectCategory(index)}
            style={[styles.category, index === categoryIndex && { backgroundColor: Palette.secondary }]}
          >
            {tablet && (
              <Picture
                folder={UploadPaths.CATEGORY_URL}
                file={item.photo_url}
                fallback="shape-outline"
                size={32}
                style={styles.categoryPicture}
              />
            )}
            <Text style={styles.categoryName} numberOfLines={2}>
              {item.name}
            </Text>
          </Pressable>
        )}
      />
    </View>
  );
});

/** The total and the way to the payment, from the page where the items are tapped. */
const PayStrip = observer(function PayStrip({ pos }: { pos: Pos }) {
  const { money, totals } = pos.sale;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Facturar el total"
      disabled={pos.payment.checkingRegister}
      onPress={() => pos.press('pay')}
      style={({ pressed }) => [styles.pay, (pressed || pos.payment.checkingRegister) && CommonStyles.pressed]}
    >
      <Text style={styles.payText} numberOfLines={1} adjustsFontSizeToFit testID="pay-strip">
        FACTURAR: {money.showCart(totals.total)}
      </Text>
    </Pressable>
  );
});

const DocumentsBody = observer(function DocumentsBody({ pos }: { pos: Pos }) {
  const tab = posTabs().find(({ id }) => id === pos.tab);
  return (
    <EmptyState
      icon={tab?.icon ?? 'file-outline'}
      text={`La lista de ${tab?.title.toLowerCase()} aún no está disponible`}
    />
  );
});

const styles = StyleSheet.create({
  body: { flex: 1, backgroundColor: 'white' },
  search: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 8, backgroundColor: Palette.footer },
  searchBox: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 44,
    borderRadius: 10,
    paddingLeft: 10,
    backgroundColor: 'white',
  },
  searchInput: { flex: 1, minWidth: 0, height: 44, fontSize: 17, color: Palette.primary_text },
  clear: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  scan: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 44,
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: 'white',
  },
  scanText: { fontSize: 15, fontWeight: '600', color: Palette.primary },
  products: { flex: 1, flexDirection: 'row' },
  categories: { flex: 1, borderRightWidth: 1, borderColor: Palette.divider },
  categoriesTitle: {
    padding: 8,
    fontSize: 12,
    fontWeight: 'bold',
    textAlign: 'center',
    backgroundColor: Palette.light,
    color: '#424242',
  },
  category: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 8,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
  categoryPicture: { borderRadius: 6 },
  categoryName: { flex: 1, fontSize: 14, fontWeight: '500' },
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 12,
    backgroundColor: Palette.light,
  },
  quick: {
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#2e7d32',
    ...shadow,
  },
  floating: { position: 'absolute', right: 10, bottom: 10 },
  strip: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 8 },
  pay: {
    flex: 1,
    minHeight: 56,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    backgroundColor: '#2e7d32',
  },
  payText: { color: 'white', fontSize: 20, fontWeight: 'bold' },
});
