/*
 * Draws the last day and the remark of a proforma about to be saved, writes each change to its
 * form and hands the button to save().
 */
import { observer } from 'mobx-react-lite';
import { DateField } from '../../ui/DateField';
import { DialogCard } from '../../ui/DialogCard';
import { FormField, Place } from '../../ui/FormScreen';
import type { NewProform } from './NewProform';

interface Props {
  dialog: NewProform;
  visible: boolean;
}

export const NewProformDialog = observer(function NewProformDialog({ dialog, visible }: Props) {
  const { form, save, close } = dialog;
  // While the form is locked, closing is ignored and the button disabled; save() itself still
  // closes the card through close().
  return (
    <DialogCard
      visible={visible}
      title="Crear Proforma"
      onClose={() => !form.locked && close()}
      action={{ label: 'Guardar', icon: 'content-save', onPress: () => void save(), disabled: form.locked }}
    >
      <Place name="due_date">
        <DateField
          label="Fecha de vencimiento"
          value={form.values.due_date}
          error={form.marks.due_date}
          onChange={(day) => form.set('due_date', day)}
        />
      </Place>
      <FormField form={form} name="observation" label="Observaciones" placeholder="Observaciones" multiline />
    </DialogCard>
  );
});
