import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import { quantityText } from '../../core/shown';
import type { TextInput } from '../../platform/textInput';
import { Button } from '../../ui/Button';
import { AmountField, Field } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { failureReports } from './FailureReports';
import type { ReadingForm } from './ReadingForm';

/** Meter, reading, save: all three in sight above the keyboard, and the cursor goes from one to the next by itself. */
export const ReadingFormView = observer(function ReadingFormView({ form }: { form: ReadingForm }) {
  const { client, chosen, saved } = form;
  const meter = useRef<TextInput>(null);
  const measure = useRef<TextInput>(null);
  useEffect(() => {
    if (client.id) measure.current?.focus();
  }, [client.id]);
  useEffect(() => {
    if (saved) meter.current?.focus();
  }, [saved]);
  return (
    <View>
      <View style={styles.row}>
        <View style={CommonStyles.fill}>
          <Field
            ref={meter}
            large
            icon="gauge"
            placeholder="Número de medidor"
            inputMode="numeric"
            returnKeyType="search"
            submitBehavior="submit"
            editable={!chosen}
            value={form.meter_number}
            error={form.meter_error}
            onChangeText={form.setMeter}
            onSubmitEditing={form.searchCustomer}
          />
        </View>
        {chosen ? (
          <Button
            label="Cancelar"
            kind="outline"
            color={Palette.danger}
            onPress={form.deleteCustomer}
            style={styles.side}
          />
        ) : (
          <Button
            label="Buscar"
            kind="outline"
            color={Palette.success}
            onPress={form.searchCustomer}
            style={styles.side}
          />
        )}
      </View>
      {chosen || !saved ? <Subscriber form={form} /> : <Saved {...saved} />}
      <View style={styles.row}>
        <View style={CommonStyles.fill}>
          <AmountField
            ref={measure}
            large
            placeholder="Lectura actual"
            returnKeyType="done"
            submitBehavior="submit"
            editable={chosen}
            value={form.measure}
            error={form.measure_error}
            onChangeText={form.setMeasure}
            onSubmitEditing={form.addRegister}
          />
        </View>
        <Button label="Guardar" color={Palette.success} onPress={form.addRegister} style={styles.side} />
      </View>
      <Consumption form={form} />
      <Field
        multiline
        numberOfLines={5}
        placeholder="Observación"
        editable={chosen}
        value={form.observation}
        onChangeText={form.setObservation}
      />
      <Button
        label="Avería"
        icon="pipe-leak"
        kind="outline"
        color={Palette.danger}
        onPress={() => failureReports.addFailureModal(client)}
      />
    </View>
  );
});

const Subscriber = observer(function Subscriber({ form: { client } }: { form: ReadingForm }) {
  const last = whole(client.last_mether_cubic) ? quantityText(client.last_mether_cubic) : '';
  return (
    <View style={styles.subscriber}>
      <Line label="Nombre: " text={client.name} />
      <Line label="Cédula: " text={client.identification} />
      <Line label="Dirección: " text={client.address} />
      <Line label="Fecha última medición: " text={client.last_measurement_date} />
      <Line label="Última medición: " text={String(last)} />
    </View>
  );
});

const Line = ({ label, text }: { label: string; text: string | null }) => (
  <Text style={styles.line} numberOfLines={2}>
    {label}
    <Text style={styles.value}>{text}</Text>
  </Text>
);

/** The house before: whoever was disturbed sees where to go on. */
const Saved = ({ meter_number, measure }: { meter_number: string; measure: number }) => (
  <View style={[styles.subscriber, styles.saved]} role="status">
    <Icon name="check-circle" size={32} color={Ink.go} />
    <View style={CommonStyles.fill}>
      <Text style={styles.value}>Lectura guardada: {quantityText(measure)} m³</Text>
      <Text style={styles.line}>Medidor {meter_number}</Text>
    </View>
  </View>
);

const Consumption = observer(function Consumption({ form: { consumption } }: { form: ReadingForm }) {
  if (consumption === undefined) return null;
  const less = consumption < 0;
  return (
    <Text style={[styles.consumption, less && { color: Ink.stop }]}>
      {less ? 'Menor a la lectura anterior' : `Consumo: ${quantityText(consumption)} m³`}
    </Text>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10 },
  side: { width: 116, height: 52, paddingHorizontal: 8 },
  subscriber: { marginBottom: 12, minHeight: 100, justifyContent: 'center' },
  saved: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  line: { fontSize: 15, lineHeight: 20, color: Ink.soft },
  value: { fontWeight: 'bold', color: 'black' },
  consumption: { fontSize: 16, fontWeight: 'bold', color: Ink.go, marginTop: -8, marginBottom: 10 },
});
