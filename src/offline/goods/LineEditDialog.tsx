import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import type { SaleLine } from '../../api/pos';
import type { Sale } from '../../sale/Sale';
import { DialogCard } from '../../ui/DialogCard';
import { Labelled } from '../../ui/Field';
import { FormField } from '../../ui/FormScreen';
import { Stepper } from '../../ui/Stepper';
import { CommonStyles } from '../../ui/styles';
import { raiseShield } from '../../ui/TapShield';
import { LineEdit } from './LineEdit';
import { itemIcon, itemTitle, itemWord } from './words';

interface Props {
  /** The line that is changed; null while the dialog is closed. */
  line: SaleLine | null;
  sale: Sale;
  onClose: () => void;
  /** What is new in the line, its total included. */
  onChange: (values: Partial<SaleLine>) => void;
}

/** Changes a line of an offline sale. Put it last in the screen. */
export function LineEditDialog({ line, ...props }: Props) {
  return line && <Dialog key={line.count} line={line} {...props} />;
}

const Dialog = observer(function Dialog({ line, sale, onClose, onChange }: Props & { line: SaleLine }) {
  const [edit] = useState(() => new LineEdit(line, sale, onChange));
  const { form } = edit;
  // It is gone at once: the second tap of a double tap would hit what lay below.
  useEffect(() => raiseShield, []);
  return (
    <DialogCard visible title={itemTitle} onClose={onClose} action={{ label: 'Modificar', onPress: edit.save }}>
      <FormField form={form} name="name" icon={itemIcon} label={`Nombre del ${itemWord}`} />
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          <Labelled label="Cantidad">
            <Stepper
              label="Cantidad"
              value={form.values.quantity}
              error={!!form.marks.quantity}
              onChange={(value) => form.set('quantity', String(value))}
            />
          </Labelled>
        </View>
        <FormField
          form={form}
          name="price"
          prefix={edit.symbol}
          label="Precio:"
          amount
          half
          editable={edit.canChangePrice}
        />
      </View>
      <FormField
        form={form}
        name="discount"
        label={`Descuento: (Máximo: ${edit.maximum}%)`}
        placeholder={`Descuento del ${itemWord}`}
        icon="percent-outline"
        inputMode="decimal"
        editable={edit.canDiscount}
        onChangeText={edit.setDiscount}
      />
      <FormField form={form} name="observation" label="Observaciones" multiline />
    </DialogCard>
  );
});
