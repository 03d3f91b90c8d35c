/*
 * Shows the draft of a quick item as a form in a card. The fields keep no values of their own:
 * each reads the QuickItem while rendering and hands what is typed to its setters, and the card's
 * button calls its add. Those methods are passed on without their object, so they have to stay
 * bound to it. A field is marked as wrong when its name is in the draft's list of errors, so the
 * names here and there must match.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { misread, shown } from '../../core/typed';
import { CabysField } from '../../ui/cabys/CabysField';
import { AmountField, Field } from '../../ui/Field';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { Ink } from '../../ui/palette';
import { SelectField } from '../../ui/SelectField';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import type { QuickItem } from '../QuickItem';
import { ItemCard } from './ItemCard';
import { fieldWidths, itemIcon, ObservationField, QuantityField } from './ItemFields';

interface Props {
  dialog: QuickItem;
  visible: boolean;
}

/**
 * This one is no observer: the title is read when the parent renders, and what changes while
 * somebody types is read further down, in the form.
 */
export const QuickItemDialog = ({ dialog, visible }: Props) => (
  <ItemCard visible={visible} title={dialog.source.words.title} draft={dialog} label="Agregar" onPress={dialog.add}>
    <Form dialog={dialog} />
  </ItemCard>
);

const Form = observer(function Form({ dialog }: { dialog: QuickItem }) {
  // No field is mounted during loading, so the name takes the focus once the real form appears.
  if (dialog.loading) {
    return (
      <View style={styles.loading}>
        <LoadingSpinner />
      </View>
    );
  }
  // Only the loading state and the need for a CABYS code are read here. Each field below is an
  // observer of its own, so a typed letter redraws the field that reads it and not the whole form.
  return (
    <>
      <Name dialog={dialog} />
      <View style={CommonStyles.columns}>
        <View style={fieldWidths.narrow}>
          <Quantity dialog={dialog} />
        </View>
        {dialog.source.needsCabys && (
          <View style={fieldWidths.narrow}>
            <Cabys dialog={dialog} />
          </View>
        )}
      </View>
      <Price dialog={dialog} />
      <Taxes dialog={dialog} />
      <ObservationField draft={dialog} />
    </>
  );
});

const Name = observer(function Name({ dialog }: { dialog: QuickItem }) {
  return (
    <Field
      label={dialog.source.words.name}
      placeholder={dialog.source.words.name}
      icon={itemIcon}
      value={dialog.name}
      error={dialog.errors.includes('name')}
      onChangeText={dialog.setName}
      autoFocus
    />
  );
});

const Quantity = observer(function Quantity({ dialog }: { dialog: QuickItem }) {
  return <QuantityField draft={dialog} error={dialog.errors.includes('quantity')} />;
});

const Cabys = observer(function Cabys({ dialog }: { dialog: QuickItem }) {
  return (
    <CabysField
      label="Código Cabys"
      cabys={dialog.cabys}
      error={dialog.errors.includes('cabys')}
      onChange={dialog.setCabys}
    />
  );
});

/**
 * The error is false while the price isn't in the list. Once it is, the field gets what misread
 * says of the typed text, or a plain true when that says nothing, so it is marked either way.
 */
const Price = observer(function Price({ dialog }: { dialog: QuickItem }) {
  return (
    <View style={styles.price}>
      <View style={CommonStyles.fill}>
        <AmountField
          label="Precio por unidad:"
          prefix={dialog.sale.money.cartSymbol}
          placeholder={dialog.source.words.price}
          value={shown(dialog.price)}
          error={dialog.errors.includes('price') && (misread(dialog.price) ?? true)}
          onChangeText={dialog.setPrice}
        />
      </View>
      <ToggleRow style={styles.switch}>
        <Text style={styles.label}>Aplica IVA</Text>
        <View style={styles.switchBox}>
          <Toggle label="Aplica IVA" value={dialog.appliesIva} onChange={dialog.toggleIva} />
        </View>
      </ToggleRow>
    </View>
  );
});

/**
 * Gone as long as IVA doesn't apply. The choices live in the draft and not here, so unmounting
 * these fields loses none of them by itself. Tax and rate are kept as positions in the draft's
 * lists, which therefore have to match the indexes beside them.
 */
const Taxes = observer(function Taxes({ dialog }: { dialog: QuickItem }) {
  if (!dialog.appliesIva) return null;
  return (
    <>
      <SelectField
        label="Impuesto"
        placeholder="Seleccione un impuesto"
        items={dialog.taxes}
        index={dialog.taxIndex}
        onSelect={dialog.selectTax}
        error={dialog.errors.includes('tax')}
      />
      <View style={CommonStyles.columns}>
        <View style={fieldWidths.wide}>
          <SelectField
            label="Tarifa"
            placeholder="Seleccione una tarifa"
            items={dialog.taxRates}
            index={dialog.taxRateIndex}
            onSelect={dialog.selectTaxRate}
            error={dialog.errors.includes('taxRate')}
          />
        </View>
        <View style={fieldWidths.narrow}>
          <AmountField
            label="Precio con IVA"
            required
            prefix={dialog.sale.money.cartSymbol}
            placeholder="Precio con iva"
            value={shown(dialog.ivaPrice)}
            onChangeText={dialog.setIvaPrice}
          />
        </View>
      </View>
    </>
  );
});

const styles = StyleSheet.create({
  loading: { height: 240 },
  price: { flexDirection: 'row', gap: 16 },
  switch: { alignItems: 'center', gap: 5 },
  switchBox: { height: 48, justifyContent: 'center' },
  label: { fontSize: 15, fontWeight: '600', color: Ink.soft },
});
