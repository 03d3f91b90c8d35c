/*
 * Edits one product of an order or a job on top of a ProductLine, which holds all the state. The
 * fields call its setters, and the figures in the foot, the tax section and the quantity error are
 * read back from it on the next render. Saving and going back are its methods too, so nothing is
 * stored in this component.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import type { SceneInputs } from '../../core/scenes';
import { quantityText, shortAmount, shownQuantity, textOf } from '../../core/shown';
import { Button } from '../../ui/Button';
import { Field, Labelled } from '../../ui/Field';
import { FormScreen, Place } from '../../ui/FormScreen';
import { Palette } from '../../ui/palette';
import { Section } from '../../ui/Section';
import { Stepper } from '../../ui/Stepper';
import { CommonStyles } from '../../ui/styles';
import { TaxPicker } from '../../ui/TaxPicker';
import { FiguresFoot, PriceFields } from '../PriceFields';
import { ProductLine } from './ProductLine';

export default observer(function ProductOrderScreen({ order, product, service_item }: SceneInputs['productOrder']) {
  // Created once per mount, so typed values outlive re-renders; another product needs a new mount.
  const [screen] = useState(() => new ProductLine(order, product, service_item));
  // Reading these during render is what subscribes the observer to them.
  const { line, taxed, taxes, rates, stored } = screen;
  useEffect(() => screen.start(), [screen]);
  // The name can be typed only for a product that is neither in the catalogue nor on the order
  // yet; otherwise it is plain text, with cost and inventory for catalogue products alone. On a
  // stored line the tax handlers are left undefined, so its taxes are shown but can't be changed.
  // The retry appears if either list failed, but only while taxes are switched on, since nobody
  // needs the lists before that.
  return (
    <FormScreen
      title={textOf(screen.owner.name).toUpperCase()}
      twoLines
      form={screen.form}
      required={false}
      onBack={screen.back}
      onSave={() => void screen.save()}
      sum={<FiguresFoot figures={screen.figures} />}
    >
      {!!line.photo_url_large && (
        <Image source={{ uri: line.photo_url_large }} resizeMode="contain" style={styles.picture} aria-hidden />
      )}
      {screen.inCatalogue || stored ? (
        <View style={styles.about}>
          <Text style={styles.name}>{line.name}</Text>
          {!!line.code && <Text style={CommonStyles.text}>Codigo: {line.code}</Text>}
          {!!line.responsible_mechanic && (
            <Text style={CommonStyles.text}>Mecánico responsable: {line.responsible_mechanic}</Text>
          )}
          {screen.inCatalogue && (
            <Text style={CommonStyles.text}>
              Costo: {shortAmount(line.cost)}
              {'   '}
              Inventario: {quantityText(line.inventory)}
            </Text>
          )}
        </View>
      ) : (
        <Field
          label="Nombre del producto"
          icon="package-variant"
          placeholder="Nombre del producto"
          value={screen.name}
          onChangeText={screen.setName}
        />
      )}
      <PriceFields pair={screen.pair} taxed={taxed.apply_iva === 1} />
      <Section title="Aplicar IVA" toggle={{ value: taxed.apply_iva === 1, onChange: screen.toggleTaxes }}>
        {taxed.apply_iva === 1 && (taxes.failed || rates.failed) && (
          <Button label="Reintentar" icon="reload" kind="text" onPress={screen.start} />
        )}
        {taxed.apply_iva === 1 && (
          <TaxPicker
            taxes={taxes.value ?? []}
            rates={rates.value ?? []}
            chosen={taxed.tax_list}
            onAdd={stored ? undefined : screen.addTax}
            onRemove={stored ? undefined : screen.removeTax}
          />
        )}
      </Section>
      <Place name="quantity">
        <Labelled label="Cantidad" error={screen.missing}>
          <Stepper
            label="Cantidad"
            value={shownQuantity(screen.quantity)}
            least={1}
            error={!!screen.missing}
            onChange={screen.setQuantity}
            large
          />
        </Labelled>
      </Place>
    </FormScreen>
  );
});

/**
 * The picture has a fixed height and is fitted whole into it, so the fields below don't move when
 * it arrives.
 */
const styles = StyleSheet.create({
  picture: { height: 160, marginBottom: 14, borderRadius: 10, backgroundColor: Palette.light },
  about: { gap: 4, marginBottom: 16 },
  name: { fontSize: 19, fontWeight: 'bold', color: Palette.primary_text },
});
