/*
 * Draws the fields for a product's code, maximum discount and description, under a block that
 * depends on `service`: three duration selects for a service, brand and bar code for anything
 * else. Fields are bound by name to the one `form` of the `AddProduct` passed in, so the tab keeps
 * no copy of their values. The discount also hands its typed text to `product.change`. The only
 * state held here is whether the bar code scanner is open.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppConfig, Edition } from '../../core/config';
import { Button } from '../../ui/Button';
import { Labelled } from '../../ui/Field';
import { FormField, FormSelect } from '../../ui/FormScreen';
import { BarcodeScanner } from '../../ui/scanner/BarcodeScanner';
import { CommonStyles } from '../../ui/styles';
import type { AddProduct } from './AddProduct';

interface Props {
  product: AddProduct;
}

export const AdvancedTab = observer(function AdvancedTab({ product }: Props) {
  const { form, service, noun } = product;
  return (
    <>
      {service ? <Duration product={product} /> : <Identity product={product} />}
      <FormField
        form={form}
        name="product_code"
        label={`Código del ${noun}`}
        placeholder={`Código del ${noun}`}
        icon="card-text-outline"
      />
      <FormField
        form={form}
        name="max_discount"
        label="Descuento máximo (%)"
        placeholder="Descuento máximo"
        icon="sale"
        amount
        onChangeText={(text) => product.change({ max_discount: text })}
      />
      <FormField
        form={form}
        name="product_description"
        label={`Descripción del ${noun}`}
        placeholder={`Descripción del ${noun}`}
        icon="note-text-outline"
        multiline
        numberOfLines={5}
      />
    </>
  );
});

/**
 * Passes the form on without reading a value from it, so it works without an `observer` wrapper.
 * Days, hours and minutes stay three separate form fields; nothing here adds them up.
 */
const Duration = ({ product: { form } }: Props) => (
  <Labelled label="Tiempo de duración">
    <View style={styles.duration}>
      <View style={CommonStyles.fill}>
        <FormSelect form={form} name="day_index" label="Días" placeholder="—" items={AppConfig.days} />
      </View>
      <View style={CommonStyles.fill}>
        <FormSelect form={form} name="hour_index" label="Horas" placeholder="—" items={AppConfig.hours} />
      </View>
      <View style={CommonStyles.fill}>
        <FormSelect form={form} name="minute_index" label="Minutos" placeholder="—" items={AppConfig.minutes} />
      </View>
    </View>
  </Labelled>
);

/**
 * `scanning` is local state: it starts as false at each mount and is lost when the tab switches to
 * the service layout.
 */
function Identity({ product: { form } }: Props) {
  const [scanning, setScanning] = useState(false);
  const brand = AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR ? 'Marca del medicamentos' : 'Marca del producto';
  return (
    <>
      <FormField form={form} name="product_brand" label="Marca del producto" placeholder={brand} icon="tag-outline" />
      <View style={styles.barcode}>
        <View style={CommonStyles.fill}>
          <FormField
            form={form}
            name="bar_code"
            label="Código de barra"
            placeholder="Código de barra"
            icon="barcode"
            inputMode="numeric"
          />
        </View>
        <Button label="Escaner" icon="barcode-scan" onPress={() => setScanning(true)} style={styles.scan} />
      </View>
      {scanning && (
        <View style={styles.scanner}>
          <BarcodeScanner
            close={() => setScanning(false)}
            onBarCodeRead={(code) => {
              // The code replaces whatever was typed in the field. Closing right after it unmounts
              // the scanner, so one read ends the scan; left open, a later read could overwrite
              // the first.
              form.set('bar_code', code);
              setScanning(false);
            }}
          />
        </View>
      )}
    </>
  );
}

/**
 * In the `barcode` row `flex-end` puts the button at the bottom edge, and the margin of 14 on
 * `scan` lifts it from there by that much. The -14 on `duration` pulls up whatever follows the
 * row.
 */
const styles = StyleSheet.create({
  duration: { flexDirection: 'row', gap: 8, marginBottom: -14 },
  barcode: { flexDirection: 'row', alignItems: 'flex-end', gap: 10 },
  scan: { marginBottom: 14 },
  scanner: { height: 250, marginBottom: 14 },
});
