/*
 * Lays out the catalogue side of a sale as a row: an optional column of categories, and beside it
 * the subcategories or the products. What is shown is read from the `Pos` that is handed down, and
 * taps go back to it as calls on its catalogue, its entry or `press`. Choosing a category changes
 * `catalogue`, which the observers here read, so the column and the grid beside it redraw by
 * themselves. The strip for paying is built once and placed by the shape of the screen.
 */
import { observer } from 'mobx-react-lite';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { getPermission } from '../core/session';
import { textOf } from '../core/shown';
import { PayStrip } from '../sale/views/PayStrip';
import { QuickItemButton } from '../sale/views/QuickItemButton';
import { strongestInk } from '../ui/contrast';
import { Icon } from '../ui/Icon';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { useShape, useWidth } from '../ui/shape';
import { CommonStyles, fittingWords, linesFor, searchedList } from '../ui/styles';
import { LARGEST } from '../ui/TabStrip';
import type { Pos } from './Pos';
import { PosProductGrid, SubCategoryGrid } from './PosProductGrid';

/** What can be sold, beside its categories. */
export const PosProducts = observer(function PosProducts({ pos }: { pos: Pos }) {
  const { catalogue, sale } = pos;
  const { landscape, tablet } = useShape();
  // With a single category there is nothing to choose, so the column is left out even when the
  // company's setting asks for it. The grid then takes the whole width.
  const categories = isSet(sale.setting?.show_pos_category) && catalogue.categories.length > 1;
  // Upright only, and only for whoever may take payments. The same element goes to one of two
  // places below: on a tablet under the grid, beside the categories, and on a phone under the
  // whole row.
  const strip = !landscape && getPermission('possalepayment') && <Strip pos={pos} />;
  return (
    <>
      <View style={styles.products}>
        {categories && <Categories pos={pos} />}
        <View style={{ flex: tablet ? 3 : 2 }}>
          <SubCategoryBand pos={pos} />
          {catalogue.showsSubCategories ? <SubCategoryGrid pos={pos} /> : <PosProductGrid pos={pos} />}
          {tablet && strip}
        </View>
      </View>
      {!tablet && strip}
    </>
  );
});

const SubCategoryBand = observer(function SubCategoryBand({ pos }: { pos: Pos }) {
  // `closeSubCategory` is taken off the catalogue and handed to the button by itself, so it must
  // work without being called as a method of its object. The same holds for `selectCategory`
  // below.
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
      <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={1}>
        {subCategory.name}
      </Text>
    </Pressable>
  );
});

/** What a category's name leaves of the column, without and with its picture. */
const BESIDE = { phone: 16, tablet: 56 };

const Categories = observer(function Categories({ pos }: { pos: Pos }) {
  const { tablet } = useShape();
  // `view` is spread on the column so that `width` can be measured there. The list waits for a
  // width above 0: before that, `room` would be negative, -16 on a phone, and no font size could
  // be fitted to it.
  const { width, view } = useWidth();
  // On a tablet 56 is the padding of 8 on both sides, the picture of 32 and the gap of 8; a phone
  // shows no picture, which leaves 16. A tablet column of 200 thus gives a name 144. A change of
  // these styles has to be repeated in `BESIDE`.
  const room = width - (tablet ? BESIDE.tablet : BESIDE.phone);
  const { categories, categoryIndex, selectCategory } = pos.catalogue;
  return (
    <View style={styles.categories} {...view}>
      <Text style={styles.categoriesTitle} maxFontSizeMultiplier={LARGEST}>
        CATEGORIAS
      </Text>
      {width > 0 && (
        <FlatList
          {...searchedList}
          data={categories}
          extraData={categoryIndex}
          keyExtractor={({ id }) => String(id)}
          renderItem={({ item, index }) => (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={item.name}
              aria-selected={index === categoryIndex}
              onPress={() => selectCategory(index)}
              style={({ pressed }) => [
                styles.category,
                index === categoryIndex && styles.chosen,
                pressed && CommonStyles.pressed,
              ]}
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
              <Text
                style={[
                  styles.categoryName,
                  { fontSize: fittingWords(textOf(item.name), room, 15) },
                  index === categoryIndex && styles.chosenName,
                ]}
                numberOfLines={linesFor(2)}
              >
                {item.name}
              </Text>
            </Pressable>
          )}
        />
      )}
    </View>
  );
});

/**
 * Reads `isBusy` in an observer of its own, so that a change of it redraws the strip without the
 * grids. The promise of `press` is dropped on purpose, as nothing here waits for the payment.
 */
const Strip = observer(function Strip({ pos }: { pos: Pos }) {
  return (
    <PayStrip sale={pos.sale} busy={pos.isBusy} onPay={() => void pos.press('pay')}>
      <QuickItemButton sale={pos.sale} onPress={pos.entry.showQuickItem} />
    </PayStrip>
  );
});

const styles = StyleSheet.create({
  products: { flex: 1, flexDirection: 'row' },
  categories: { flex: 1, borderRightWidth: 1, borderColor: Palette.divider },
  categoriesTitle: {
    padding: 8,
    fontSize: 12,
    fontWeight: 'bold',
    textAlign: 'center',
    backgroundColor: Palette.light,
    color: Ink.soft,
  },
  category: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 8,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
  chosen: { backgroundColor: Palette.secondary },
  categoryPicture: { borderRadius: 6 },
  categoryName: { flex: 1, fontWeight: '500' },
  chosenName: { color: strongestInk(Palette.secondary) },
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 12,
    backgroundColor: Palette.light,
  },
});
