/*
 * Presents the price lists a product is sold under. `PriceLists` is the section with the toggle
 * and the chosen lists, while `PriceListDialog` offers all of them and asks for a value where a
 * list needs one. Which dialog is open, the typed value and its error live in
 * `product.priceLists`; the entries themselves come from the form, so a choice made in the dialog
 * shows up in the section without further wiring.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import type { ProductPriceList } from '../../api/product';
import { currencyFormat } from '../../core/money';
import { DialogCard } from '../../ui/DialogCard';
import { AmountField } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { Prompt } from '../../ui/Prompt';
import { Ink, Palette } from '../../ui/palette';
import { ChosenRow, OptionRow, Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { priceListNote } from '../priceListNote';
import type { AddProduct } from './AddProduct';
import { getPriceListValue } from './pricing';

interface Props {
  product: AddProduct;
}

export const PriceLists = observer(function PriceLists({ product }: Props) {
  const { values } = product.form;
  const symbol = product.lists.value?.currency ?? '';
  // A list with `apply_value` shows the value stored in its own entry, or 0 when that is empty.
  // For any other list the price is worked out from the product's current values, so it follows
  // when those are edited.
  const priceUnder = (entry: ProductPriceList) =>
    isSet(entry.apply_value) ? currencyFormat(entry.value || 0) : getPriceListValue(values, entry);
  return (
    <Section
      title="Lista de precios"
      note={`Puede vender el ${product.noun} con diferentes precios`}
      toggle={{ value: product.apply_price_list, onChange: product.applyPriceList }}
      onAdd={product.apply_price_list ? product.priceLists.open : undefined}
    >
      {values.price_list
        .filter(({ is_selected }) => is_selected)
        .map((entry) => (
          <ChosenRow
            key={entry.id}
            name={entry.name}
            note={`${symbol} ${priceUnder(entry)}`}
            onRemove={() => product.priceLists.removePriceList(entry)}
          />
        ))}
    </Section>
  );
});

/**
 * The prompt is tied to `price_item` and the list dialog to `price_list_modal`, and both can be
 * set at the same time: picking a list that needs a value leaves the list open behind the prompt.
 * The banner about boxes is left out for services.
 */
export const PriceListDialog = observer(function PriceListDialog({ product }: Props) {
  const { priceLists, form, service } = product;
  // Null while no value is being asked for, which keeps the prompt hidden. The prompt's content is
  // still built then, hence the `?.` on the name. The button and the keyboard's submit both call
  // `applyPriceValue`, so they go through the same check.
  const { price_item } = priceLists;
  return (
    <>
      <DialogCard visible={priceLists.price_list_modal} title="Listas de precios" onClose={priceLists.close}>
        {!service && (
          <View style={styles.banner}>
            <Icon name="alert-circle-outline" size={20} color={Ink.soft} />
            <Text style={[CommonStyles.fill, styles.bannerText]}>
              La lista de precios se aplicará a los productos no fraccionados (cajas)
            </Text>
          </View>
        )}
        {form.values.price_list.map((entry) => (
          <OptionRow
            key={entry.id}
            name={entry.name}
            note={priceListNote(entry)}
            chosen={entry.is_selected === 1}
            onPress={() => priceLists.selectPriceList(entry)}
          />
        ))}
      </DialogCard>
      <Prompt
        visible={price_item !== null}
        title="Valor en la lista de precio"
        refuse={{ label: 'Cancelar', onPress: priceLists.cancelValue }}
        action={{ label: 'Aplicar', onPress: priceLists.applyPriceValue }}
      >
        <AmountField
          label={price_item?.name}
          placeholder={`${product.lists.value?.currency ?? ''} 0.00`}
          autoFocus
          value={priceLists.value}
          error={priceLists.value_error}
          onChangeText={priceLists.setPriceValue}
          onSubmitEditing={priceLists.applyPriceValue}
        />
      </Prompt>
    </>
  );
});

/**
 * Lays the icon and the text side by side, with the text taking the remaining width through
 * `CommonStyles.fill`.
 */
const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 10,
    marginBottom: 8,
    borderRadius: 8,
    backgroundColor: Palette.alert_info,
  },
  bannerText: { fontSize: 15, color: Ink.soft },
});
