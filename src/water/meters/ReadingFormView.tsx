import { observer } from 'mobx-react-lite';
import { memo, type RefObject, useDeferredValue, useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import { quantityText } from '../../core/shown';
import type { TextInput } from '../../platform/textInput';
import { Button } from '../../ui/Button';
import { AmountField, Field } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { afterPaint } from '../../ui/late';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { failureReports } from './FailureReports';
import type { ReadingForm } from './ReadingForm';

interface Props {
  form: ReadingForm;
}

/** Meter, reading, save: all three in sight above the keyboard, and the cursor goes from one to the next by itself. */
export const ReadingFormView = ({ form }: Props) => (
  <View>
    <Meter form={form} />
    <View testID="subscriber">
      <House form={form} />
    </View>
    <Measure form={form} />
    <Consumption form={form} />
    <Observation form={form} />
    <Button
      label="Avería"
      icon="pipe-leak"
      kind="outline"
      color={Palette.danger}
      onPress={() => failureReports.addFailureModal(form.client)}
    />
  </View>
);

/** A browser lays out the page to move the cursor; what was found or saved is shown first. */
const focusNext = (field: RefObject<TextInput | null>) => afterPaint(() => field.current?.focus());

const Meter = observer(function Meter({ form }: Props) {
  const { chosen, saved } = form;
  const field = useRef<TextInput>(null);
  useEffect(() => {
    if (saved) focusNext(field);
  }, [saved]);
  return (
    <View style={styles.row}>
      <View style={CommonStyles.fill}>
        <Field
          ref={field}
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
      <Button
        label={chosen ? 'Cancelar' : 'Buscar'}
        kind="outline"
        color={chosen ? Palette.danger : Palette.success}
        onPress={chosen ? form.deleteCustomer : form.searchCustomer}
        style={styles.side}
      />
    </View>
  );
});

const House = observer(function House({ form }: Props) {
  const { client, saved } = form;
  return client.id || !saved ? <Subscriber form={form} /> : <Saved {...saved} />;
});

const Measure = observer(function Measure({ form }: Props) {
  const { client, chosen } = form;
  const field = useRef<TextInput>(null);
  useEffect(() => {
    if (client.id) focusNext(field);
  }, [client.id]);
  return (
    <View style={styles.row}>
      <View style={CommonStyles.fill}>
        <AmountField
          ref={field}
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
  );
});

const NoteField = memo(Field);

const Observation = observer(function Observation({ form }: Props) {
  // Whoever waits for the next house is not waiting for this field.
  const editable = useDeferredValue(form.chosen);
  return (
    <NoteField
      multiline
      numberOfLines={5}
      placeholder="Observación"
      editable={editable}
      value={form.observation}
      onChangeText={form.setObservation}
    />
  );
});

const Subscriber = observer(function Subscriber({ form: { client } }: Props) {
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

const Consumption = observer(function Consumption({ form: { consumption } }: Props) {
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
  subscriber: { marginBottom: 12, minHeight: 120, justifyContent: 'center' },
  saved: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  line: { fontSize: 15, lineHeight: 20, color: Ink.soft },
  value: { fontWeight: 'bold', color: 'black' },
  consumption: { fontSize: 16, fontWeight: 'bold', color: Ink.go, marginTop: -8, marginBottom: 10 },
});
