/*
 * Lays out the card for an item with modifier options. One draft feeds every field, and the card's
 * button calls its add.
 */
import { observer } from 'mobx-react-lite';
import { ItemCard } from '../../sale/views/ItemCard';
import { ObservationField, QuantityField } from '../../sale/views/ItemFields';
import type { AddOns } from './AddOns';
import { ModifierOptionGrid } from './ModifierOptionGrid';

interface Props {
  dialog: AddOns;
  visible: boolean;
}

export const ModifiersDialog = ({ dialog, visible }: Props) => (
  <ItemCard visible={visible} title={dialog.item.name} draft={dialog} label="Agregar" onPress={dialog.add}>
    <Quantity dialog={dialog} />
    <ModifierOptionGrid addOns={dialog.addOns} money={dialog.sale.money} />
    <ObservationField draft={dialog} />
  </ItemCard>
);

/**
 * An observer of its own, so a change of lacksQuantity redraws this field and not the whole card.
 */
const Quantity = observer(function Quantity({ dialog }: { dialog: AddOns }) {
  return <QuantityField draft={dialog} error={dialog.lacksQuantity} />;
});
