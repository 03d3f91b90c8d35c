/*
 * Draws the form for a product or a service as three tabs over one shared `AddProduct` object.
 * `tab_index` on that object decides which tab is mounted, so what must outlive a change of tab
 * has to be kept in `product` and not in the tab. The four dialogs are mounted whatever the tab.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ProductRow } from '../api/product';
import { FormScreen } from '../ui/FormScreen';
import { AddButton } from '../ui/ListView';
import { useReturned } from '../ui/returned';
import { CommonStyles } from '../ui/styles';
import { BottomTabStrip, type Tab } from '../ui/TabStrip';
import { AddProduct, TABS } from './product/AddProduct';
import { AdvancedTab } from './product/AdvancedTab';
import { FractionsDialog } from './product/Fractions';
import { GeneralTab } from './product/GeneralTab';
import { ModifierDialog } from './product/Modifiers';
import { PhotosTab } from './product/PhotosTab';
import { PriceListDialog } from './product/PriceLists';
import { TaxDialog } from './product/Taxes';

/**
 * The strip gets `tab_index` as its index into this array, so the order here has to agree with the
 * numbers in `TABS`.
 */
const tabs: Tab[] = [
  { title: 'Información General', icon: 'information' },
  { title: 'Fotos', icon: 'image-multiple' },
  { title: 'Opciones Avanzadas', icon: 'cog' },
];

interface Inputs {
  company_index: number;
  /** Null for a new one. */
  product: ProductRow | null;
  /** 1 for a service. */
  service: number;
}

export default observer(function AddProductScreen(inputs: Inputs) {
  // The inputs are read on the first render alone; later ones do not reach the form.
  const [product] = useState(() => new AddProduct(inputs));
  const { form, lists, tab_index } = product;
  useReturned<'addProduct'>(product.returned);
  // `void` drops the promise, since React would take a returned value for a cleanup function.
  useEffect(() => void product.resume(), [product]);
  return (
    <View style={CommonStyles.fill}>
      <FormScreen
        title={product.title}
        form={form}
        required={tab_index === TABS.GENERAL}
        onBack={() => void product.leave()}
        onSave={() => void product.addProduct()}
        load={lists}
        tab={tab_index}
        footer={<BottomTabStrip index={tab_index} data={tabs} onSelect={product.selectTab} />}
      >
        {tab_index === TABS.GENERAL && <GeneralTab product={product} />}
        {tab_index === TABS.PHOTOS && <PhotosTab product={product} />}
        {tab_index === TABS.ADVANCED && <AdvancedTab product={product} />}
      </FormScreen>
      {lists.value && tab_index === TABS.PHOTOS && (
        <View style={styles.aboveTabs} pointerEvents="box-none">
          <AddButton label="Agregar foto" onPress={() => void product.selectPhoto()} />
        </View>
      )}
      <FractionsDialog product={product} />
      <TaxDialog product={product} />
      <PriceListDialog product={product} />
      <ModifierDialog product={product} />
    </View>
  );
});

/**
 * The layer covers the screen down to 80 above the bottom, clear of the tab strip. With `box-none`
 * it takes no touches itself, so the photos under it can still be pressed.
 */
const styles = StyleSheet.create({
  aboveTabs: { ...StyleSheet.absoluteFill, bottom: 80 },
});
