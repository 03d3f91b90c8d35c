/*
 * Draws the form of one sub-service: its name, its taxes and its prices. The state lives in a
 * `SubServiceForm`, and the screen passes taps and typing on to it. The stored sub-service is
 * handed to `FormScreen` as its load, while the taxes and rates to choose from are started here.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { SceneInputs } from '../../core/scenes';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { FormField, FormScreen } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { TaxPicker } from '../../ui/TaxPicker';
import { PriceFields } from '../../workshop/PriceFields';
import { SubServiceForm } from './SubServiceForm';

export default observer(function ServiceItemFormScreen({ serviceItem, company_id }: SceneInputs['serviceItemForm']) {
  // The function runs at the first render only, so what was typed outlives later renders; other
  // props would not make a new form.
  const [screen] = useState(() => new SubServiceForm(serviceItem, company_id));
  const { form, taxed, taxes, rates, prices } = screen;
  // One flag for the switch, the tax picker and the price fields, so they can't disagree.
  const applies = taxed.apply_iva === 1;
  // `start` is bound to its object, so the retry button below can take it as it is; a retry starts
  // both loads, even if just one has failed.
  useEffect(() => screen.start(), [screen]);
  // Price rows go by `key`, which comes from a counter: new prices share the id 0, and with
  // positions as keys the fields would move to another row when one above is removed. The number
  // in the label is the position, counted from 1.
  return (
    <FormScreen
      title={form.values.name}
      twoLines
      form={form}
      required={false}
      load={screen.stored}
      onBack={() => void screen.back()}
      onSave={() => void screen.save()}
    >
      <FormField form={form} name="name" label="Nombre" icon="car" placeholder autoCapitalize="sentences" />
      <Section title="Aplicar Impuestos" icon="tag-multiple" toggle={{ value: applies, onChange: screen.toggleTaxes }}>
        {applies && (taxes.failed || rates.failed) && (
          <Button label="Reintentar" icon="reload" kind="text" onPress={screen.start} />
        )}
        {applies && (
          <TaxPicker
            taxes={taxes.value ?? []}
            rates={rates.value ?? []}
            chosen={taxed.tax_list}
            onAdd={screen.addTax}
            onRemove={(position) => void screen.removeTax(position)}
          />
        )}
      </Section>
      <Section title="Lista de Precios">
        {prices.length === 0 && <EmptyState icon="cash-multiple" text="No hay precios que mostrar" />}
        {prices.map((row, position) => (
          <View key={row.key} style={styles.price}>
            <View style={CommonStyles.fill}>
              <PriceFields pair={row.pair} taxed={applies} name={row.key} gross="Total" />
            </View>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`Quitar precio ${position + 1}`}
              onPress={() => void screen.removePrice(row)}
              style={({ pressed }) => [styles.bin, pressed && CommonStyles.pressed]}
            >
              <Icon name="delete" color={Ink.stop} />
            </Pressable>
          </View>
        ))}
        <View style={styles.foot}>
          <Button label="Agregar precio" icon="plus" kind="outline" onPress={screen.addPrice} />
        </View>
      </Section>
    </FormScreen>
  );
});

const styles = StyleSheet.create({
  price: {
    flexDirection: 'row',
    gap: 4,
    paddingTop: 12,
    paddingLeft: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  // Beside the first field, below its label.
  bin: { width: 48, height: 48, marginTop: 26, alignItems: 'center', justifyContent: 'center' },
  foot: { padding: 12 },
});
