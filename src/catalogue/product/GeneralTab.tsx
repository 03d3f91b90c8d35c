/*
 * Lays out the main tab of the product form: name, unit, company, stock, prices, categories, taxes
 * and the optional sections. Everything below the company select waits until `company_index` is
 * set. After that, `service`, the edition, `needsCabys` and a permission decide which sections
 * appear. The components here hold no state of their own; they read the shared `product` and send
 * changes back through its form or its methods.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { AppConfig, Edition } from '../../core/config';
import { getPermission, storedCompanies } from '../../core/session';
import { renderCompanyDropdownRow } from '../../ui/DropdownRenderers';
import { getCompanyIcon } from '../../ui/editionIcons';
import { FormField, FormSelect, Place } from '../../ui/FormScreen';
import type { IconName } from '../../ui/Icon';
import { Ink } from '../../ui/palette';
import { Section } from '../../ui/Section';
import { SelectField } from '../../ui/SelectField';
import { CommonStyles } from '../../ui/styles';
import type { AddProduct } from './AddProduct';
import { AmountInput } from './AmountInput';
import { Fractions } from './Fractions';
import { Modifiers } from './Modifiers';
import { PriceLists } from './PriceLists';
import { setProductCost, setProductDiscount, setProductPrice, setProductUtility } from './pricing';
import { Taxes } from './Taxes';

interface Props {
  product: AddProduct;
}

/**
 * Read once when the module loads, so the icons and sections below assume that the edition stays
 * the same while the app runs.
 */
const edition = AppConfig.COMPANY_TYPE_ID;

/**
 * Each pair holds the icon for a service first and the one for a product second; the order matters
 * because `getNameImage` picks by position.
 */
const NAME_IMAGES: Record<number, [service: IconName, product: IconName]> = {
  [Edition.DOCTOR]: ['emoticon-sick-outline', 'pill'],
  [Edition.RESTAURANT]: ['account-tie', 'silverware-fork-knife'],
};

/**
 * An edition without an entry gets the default pair. For example, a product in `Edition.DOCTOR`
 * takes position 1, 'pill', while a service in an unlisted edition takes position 0 of the
 * default, 'room-service-outline'.
 */
const getNameImage = (service: boolean): IconName =>
  (NAME_IMAGES[edition] ?? ['room-service-outline', 'package-variant-closed'])[service ? 0 : 1];

export const GeneralTab = observer(function GeneralTab({ product }: Props) {
  // The check on `company_index` further down compares with null and not by truthiness, because 0
  // is a valid position: the first company. `Fractions` and `Modifiers` exclude each other by
  // edition: a restaurant never sees the former, and sees the latter only for a product whose
  // `modifiers` list has entries.
  const { form, service, noun } = product;
  const name = `Nombre del ${noun}`;
  return (
    <>
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="product_name"
          label={name}
          placeholder={name}
          icon={getNameImage(service)}
          required
          half
        />
        <FormSelect
          form={form}
          name="unit_type_index"
          label="Unidad de medida"
          placeholder="Seleccione una unidad de medida"
          icon="scale-balance"
          items={product.lists.value?.unit_type ?? []}
          half
        />
      </View>
      <Company product={product} />
      {form.values.company_index !== null && (
        <>
          {!service && (
            <View style={CommonStyles.columns}>
              <AmountInput product={product} name="stock_min" label="Stock Mínimo" required half />
              <AmountInput product={product} name="product_quantity" label="Cantidad" required half />
            </View>
          )}
          <Price product={product} />
          <Categories product={product} />
          {product.needsCabys && <Cabys product={product} />}
          {!service && edition !== Edition.RESTAURANT && <Fractions product={product} />}
          <Taxes product={product} />
          {getPermission('viewproductpricelist') && <PriceLists product={product} />}
          {!service && edition === Edition.RESTAURANT && form.values.modifiers.length > 0 && (
            <Modifiers product={product} />
          )}
        </>
      )}
    </>
  );
});

const Company = observer(function Company({ product }: Props) {
  const companies = storedCompanies();
  // With one company or none there is nothing to choose, so the select is left out.
  // `company_index` must then be set by other code, otherwise the rest of the tab stays hidden.
  if (companies.length < 2) return null;
  // Changes the wording only; the field name, the items and the handler are the same for clinics
  // and companies.
  const clinic = edition === Edition.DOCTOR;
  return (
    <FormSelect
      form={product.form}
      name="company_index"
      label={clinic ? 'Clínica' : 'Empresa'}
      placeholder={clinic ? 'Seleccione una clínica' : 'Seleccione una empresa'}
      icon={getCompanyIcon()}
      required
      items={companies}
      renderRow={renderCompanyDropdownRow}
      onSelect={(position) => void product.onSelectCompany(position)}
    />
  );
});

/**
 * Cost, sale price, utility and discount depend on one another, so each input brings the rule for
 * the case where that one was typed. Swapping two rules would still compile, since they share a
 * type, but would treat the typed number as a different amount. The cost is marked as required for
 * products only, the sale price for services too.
 */
const Price = observer(function Price({ product }: Props) {
  // No fallback is needed here, unlike where the symbol is put into a string: an undefined
  // `prefix` is simply a prop that isn't given.
  const symbol = product.lists.value?.currency;
  return (
    <>
      <View style={CommonStyles.columns}>
        <AmountInput
          product={product}
          name="product_cost"
          rule={setProductCost}
          label="Costo"
          placeholder="0.00"
          prefix={symbol}
          required={!product.service}
          half
        />
        <AmountInput
          product={product}
          name="product_sale_price"
          rule={setProductPrice}
          label="Precio de venta"
          placeholder="0.00"
          prefix={symbol}
          required
          half
        />
      </View>
      <View style={CommonStyles.columns}>
        <AmountInput
          product={product}
          name="product_utility"
          rule={setProductUtility}
          label="Utilidad (%)"
          percent
          half
        />
        <AmountInput
          product={product}
          name="product_discount"
          rule={setProductDiscount}
          label="Descuento (%)"
          percent
          half
        />
      </View>
    </>
  );
});

/**
 * The chosen positions live on `product` itself and not in `form.values`, which is why this uses
 * `SelectField` with an explicit index where the unit and company use `FormSelect`. Missing lists
 * count as empty.
 */
const Categories = observer(function Categories({ product }: Props) {
  // An empty list disables the second select, so a sub category can't be picked where there are
  // none to offer.
  const { sub_categories } = product;
  return (
    <Section title="Categorías" icon="shape-outline" onAdd={product.openCategories}>
      <View style={[CommonStyles.columns, styles.inside]}>
        <View style={CommonStyles.column}>
          <SelectField
            label="Categoría"
            placeholder="Seleccione una categoría"
            items={product.lists.value?.categories ?? []}
            index={product.category_index}
            onSelect={product.selectCategory}
          />
        </View>
        <View style={CommonStyles.column}>
          <SelectField
            label="Sub Categoría"
            placeholder="Seleccione una sub categoría"
            items={sub_categories}
            index={product.sub_category_index}
            onSelect={product.selectSubCategory}
            disabled={sub_categories.length === 0}
          />
        </View>
      </View>
    </Section>
  );
});

const Cabys = observer(function Cabys({ product }: Props) {
  const { values, marks } = product.form;
  // Empty until a code has been picked; the section then shows just its title, the add button and
  // possibly the error. `Place` and `marks` use the same key, "cabys", as the form value, and the
  // three have to be renamed together.
  const { cabys } = values;
  return (
    <Place name="cabys">
      <Section title="Código cabys" icon="barcode-scan" onAdd={product.openCabys} error={marks.cabys}>
        {cabys && (
          <View style={[styles.inside, styles.cabys]}>
            <Text style={styles.line}>Código: {cabys.code}</Text>
            <Text style={styles.line}>Nombre: {cabys.name}</Text>
            <Text style={styles.line}>
              IVA: <Text style={styles.bold}>{cabys.tax}</Text>
            </Text>
          </View>
        )}
      </Section>
    </Place>
  );
});

/**
 * `inside` supplies the side and top padding for both the categories and the cabys block; `cabys`
 * adds the bottom padding and the gap between its lines.
 */
const styles = StyleSheet.create({
  inside: { paddingHorizontal: 12, paddingTop: 12 },
  cabys: { paddingBottom: 12, gap: 4 },
  line: { fontSize: 16, color: Ink.soft },
  bold: { fontWeight: 'bold' },
});
