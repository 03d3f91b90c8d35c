/*
 * Lets the person change the name, quantity and price of one listed product. The outer component
 * decides whether there is a dialog at all. The inner one makes a ProductEdit on its first render
 * and draws the form of that object, so typed values, marks and the lock live there and not in
 * React state. The button runs its save, which asks first, writes to the device's store and calls
 * onChanged only once that has succeeded.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Money } from '../../sale/Money';
import { DialogCard } from '../../ui/DialogCard';
import { Labelled } from '../../ui/Field';
import { FormField } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { Stepper } from '../../ui/Stepper';
import { CommonStyles } from '../../ui/styles';
import { raiseShield } from '../../ui/TapShield';
import { type EditedProduct, ProductEdit } from './ProductEdit';
import { itemIcon, itemTitle, itemWord } from './words';

interface Props {
  /** Null while the dialog is closed. */
  product: EditedProduct | null;
  /**
   * Quantity and price are written for this company alone, while a new name goes to the product
   * itself and so shows in every company.
   */
  company_id: number;
  /**
   * Gives the symbol and the rate for the price field. At a rate of 0.5 a base price of 3000 is
   * edited as 1500, and a changed price is divided by the rate again before it is stored.
   */
  money: Money;
  onClose: () => void;
  /** The change is stored: the product list has to be read again. */
  onChanged: () => void;
}

/** Changes a product on this device until the products are synchronised. Put it last in the screen. */
export function ProductEditDialog({ product, ...props }: Props) {
  // The key mounts a new Dialog for another product. Without it the state of the former one would
  // stay, and save would write to the former id.
  return product && <Dialog key={product.id} product={product} {...props} />;
}

const Dialog = observer(function Dialog({
  product,
  company_id,
  money,
  onClose,
  onChanged,
}: Props & { product: EditedProduct }) {
  // Made once for each mount: a later change of money does not reach it, so the symbol, the rate
  // and the price that was converted with it stay together.
  const [edit] = useState(() => new ProductEdit(product, company_id, money, onChanged));
  const { form } = edit;
  // It is gone at once: the second tap of a double tap would hit what lay below.
  useEffect(() => raiseShield, []);
  // The stepper has no lower limit, so a stock below zero can be entered. The button is disabled
  // by the same lock at which save returns early.
  return (
    <DialogCard
      visible
      title={itemTitle}
      onClose={onClose}
      action={{ label: 'Modificar', onPress: () => void edit.save(), disabled: form.locked }}
    >
      <View style={styles.notice}>
        <Icon name="alert" size={22} color={Ink.soft} />
        <Text style={styles.noticeText}>
          El {itemWord} será modificado de su inventario local, para que los cambios se reflejen en el módulo con
          conexión debe de <Text style={styles.bold}>Sincronizar productos</Text>
        </Text>
      </View>
      <FormField form={form} name="name" icon={itemIcon} label={`Nombre del ${itemWord}`} />
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          <Labelled label="Cantidad">
            <Stepper
              label="Cantidad"
              value={form.values.quantity}
              least={Number.NEGATIVE_INFINITY}
              error={!!form.marks.quantity}
              onChange={(value) => form.set('quantity', String(value))}
            />
          </Labelled>
        </View>
        <FormField form={form} name="price" icon="cash" prefix={edit.symbol} label="Precio:" amount half />
      </View>
    </DialogCard>
  );
});

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    gap: 10,
    padding: 12,
    marginBottom: 14,
    borderRadius: 8,
    backgroundColor: Palette.alert_warning,
    borderWidth: 1,
    borderColor: Palette.warning,
  },
  noticeText: { flex: 1, fontSize: 15, color: Ink.soft },
  bold: { fontWeight: 'bold' },
});
