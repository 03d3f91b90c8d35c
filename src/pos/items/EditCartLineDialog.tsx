/*
 * Lays out the form that edits a line already in the cart. The fields read and write the
 * `EditLine` draft, and the button calls its `save`. The outer component is not an observer
 * itself: each part that reads changing values is wrapped on its own, so typing in one field need
 * not render the whole card again.
 */
import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import { AppConfig, Edition } from '../../core/config';
import { sold } from '../../sale/sold';
import { ItemCard } from '../../sale/views/ItemCard';
import { fieldWidths, itemIcon, ObservationField, QuantityField } from '../../sale/views/ItemFields';
import { CabysField } from '../../ui/cabys/CabysField';
import { Field } from '../../ui/Field';
import { CommonStyles } from '../../ui/styles';
import type { EditLine } from './EditLine';
import { DiscountField, PriceField } from './lineFields';
import { ModifierOptionGrid } from './ModifierOptionGrid';

interface Props {
  dialog: EditLine;
  visible: boolean;
}

/**
 * `dialog.save` is handed over unbound, so it has to work without its `this`. The add-ons grid
 * appears just in the restaurant edition, and there only for a line that has modifiers.
 */
export const EditCartLineDialog = ({ dialog, visible }: Props) => (
  <ItemCard visible={visible} title={`Actualizar ${sold()}`} draft={dialog} label="Actualizar" onPress={dialog.save}>
    <Quantity dialog={dialog} />
    <View style={CommonStyles.columns}>
      <Price dialog={dialog} />
      <Discount dialog={dialog} />
    </View>
    {AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && dialog.line.modifiers.length > 0 && (
      <ModifierOptionGrid addOns={dialog.addOns} money={dialog.sale.money} />
    )}
    <ObservationField draft={dialog} />
    <Name dialog={dialog} />
    <Cabys dialog={dialog} />
  </ItemCard>
);

const Quantity = observer(function Quantity({ dialog }: { dialog: EditLine }) {
  return <QuantityField draft={dialog} error={dialog.quantityError && '¡No puede agregrar más de este producto!'} />;
});

/**
 * The symbol is that of the cart, which can differ from the currency on display when a loaded
 * document has its own.
 */
const Price = observer(function Price({ dialog }: { dialog: EditLine }) {
  return (
    <View style={fieldWidths.narrow}>
      <PriceField
        draft={dialog}
        label="Precio:"
        symbol={dialog.sale.money.cartSymbol}
        editable={dialog.canChangePrice}
        missing={dialog.lacksPrice}
      />
    </View>
  );
});

/**
 * While a general discount applies the field is shown empty, but the draft keeps the line's own
 * percentage, so saving does not lose it.
 */
const Discount = observer(function Discount({ dialog }: { dialog: EditLine }) {
  return (
    <DiscountField
      draft={dialog}
      maximum={dialog.line.max_discount}
      placeholder={`Descuento del ${sold()}`}
      value={dialog.sale.discount.applies ? '' : dialog.discount}
    />
  );
});

/**
 * A name of nothing but spaces is marked as an error, just like an empty one.
 */
const Name = observer(function Name({ dialog }: { dialog: EditLine }) {
  const label = `Nombre del ${sold()}`;
  return (
    <Field
      label={label}
      placeholder={label}
      icon={itemIcon}
      value={dialog.name}
      error={!dialog.name.trim()}
      editable={dialog.canRename}
      onChangeText={dialog.setName}
    />
  );
});

/**
 * Shows nothing when the sale needs no CABYS code, so the draft then keeps whatever code it
 * started with.
 */
const Cabys = observer(function Cabys({ dialog }: { dialog: EditLine }) {
  if (!dialog.sale.needsCabys) return null;
  return <CabysField cabys={dialog.cabys} error={dialog.cabysError} onChange={dialog.setCabys} />;
});
