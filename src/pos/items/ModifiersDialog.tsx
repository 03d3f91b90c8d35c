import { observer } from 'mobx-react-lite';
import { DialogCard } from '../../core/DialogCard';
import type { AddOns } from './AddOns';
import { ObservationField, QuantityField } from './ItemFields';
import { LineFooter } from './LineFooter';
import { ModifierOptionGrid } from './ModifierOptionGrid';

interface Props {
  dialog: AddOns;
  visible: boolean;
}

export const ModifiersDialog = ({ dialog, visible }: Props) => (
  <DialogCard
    visible={visible}
    title={dialog.item.name}
    onClose={dialog.close}
    action={{ label: 'Agregar', onPress: dialog.add }}
    footer={<LineFooter draft={dialog} label="Agregar" onPress={dialog.add} />}
  >
    <Quantity dialog={dialog} />
    <ModifierOptionGrid addOns={dialog.addOns} money={dialog.sale.money} />
    <ObservationField draft={dialog} />
  </DialogCard>
);

const Quantity = observer(function Quantity({ dialog }: { dialog: AddOns }) {
  return <QuantityField draft={dialog} error={dialog.lacksQuantity} />;
});
