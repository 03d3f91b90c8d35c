/*
 * Draws the form in which a reader finds a meter, types its reading and saves it. What is typed
 * and chosen lives in the ReadingForm that is handed to the parts; they themselves keep refs to
 * their fields and whether the cursor is in them. Control goes round: a search in the meter field
 * sets the client, whose id brings the cursor to the amount, and a save sets `saved`, which brings
 * it back to the meter. The house block between them shows the subscriber, or after a save the
 * reading just stored.
 */
import { observer } from 'mobx-react-lite';
import { Fragment, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import { quantityText } from '../../core/shown';
import type { TextInput } from '../../platform/textInput';
import { Button } from '../../ui/Button';
import { AmountField, Field } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { late, useLateText } from '../../ui/late';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { failureReports } from './FailureReports';
import type { ReadingForm } from './ReadingForm';

interface Props {
  form: ReadingForm;
}

/**
 * Meter, reading, save: all three in sight above the keyboard, and the cursor goes from one to the next by itself. Whose
 * meter it is, and that its reading is stored, is painted before all else.
 */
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

/** A field that closes goes on taking what is typed until the cursor has left it. */
function useOpen(open: boolean) {
  // onFocus keeps the value `open` has at that moment. A meter field focused while nothing is
  // chosen stays editable when the search closes it, so fast digits still reach the form; onBlur
  // ends that. A field focused while closed stores false and stays closed.
  const [typing, setTyping] = useState(false);
  return { editable: open || typing, onFocus: () => setTyping(open), onBlur: () => setTyping(false) };
}

const Meter = late(function Meter({ form }: Props) {
  const { chosen, saved } = form;
  const field = useRef<TextInput>(null);
  const typing = useLateText(() => form.meter_number, form.setMeter);
  // Runs when `saved` becomes another object, and not on each render, so the cursor isn't pulled
  // back while the next meter is being typed. Without a saved reading, as when the form first
  // opens, it does nothing.
  useEffect(() => {
    if (saved) field.current?.focus();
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
          {...useOpen(!chosen)}
          {...typing}
          error={form.meter_error}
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

/**
 * The stored reading is shown only between a save and the next choice: then client.id is 0 and
 * `saved` is set. With id 0 and nothing saved yet, Subscriber shows its labels with whatever the
 * empty client holds.
 */
const House = observer(function House({ form }: Props) {
  const { client, saved } = form;
  return client.id || !saved ? <Subscriber form={form} /> : <Saved {...saved} />;
});

const Measure = late(function Measure({ form }: Props) {
  const { client, chosen } = form;
  const field = useRef<TextInput>(null);
  const typing = useLateText(() => form.measure, form.setMeasure);
  // Tied to the id and not to the client object, so a client replaced by one with the same id
  // leaves the cursor where it is. An emptied form has id 0 and moves nothing.
  useEffect(() => {
    if (client.id) field.current?.focus();
  }, [client.id]);
  // Serves both the button and the keyboard's done key. `chosen` from the render is out of date
  // after the await, so the form itself is asked again: a choice that is still there means that
  // nothing was stored.
  const save = async () => {
    await form.addRegister();
    // What was not saved is to be corrected.
    if (form.chosen) field.current?.focus();
  };
  return (
    <View style={styles.row}>
      <View style={CommonStyles.fill}>
        <AmountField
          ref={field}
          large
          placeholder="Lectura actual"
          returnKeyType="done"
          submitBehavior="submit"
          {...useOpen(chosen)}
          selectTextOnFocus={!!form.edited}
          {...typing}
          error={form.measure_error}
          onSubmitEditing={save}
        />
      </View>
      <Button label="Guardar" color={Palette.success} onPress={save} style={styles.side} />
    </View>
  );
});

/**
 * Unlike the other two fields this one doesn't go through useOpen: it closes as soon as the choice
 * is gone, even with the cursor in it.
 */
const Observation = late(function Observation({ form }: Props) {
  return (
    <Field
      multiline
      numberOfLines={5}
      placeholder="Observación"
      editable={form.chosen}
      {...useLateText(() => form.observation, form.setObservation)}
    />
  );
});

/**
 * A last reading that `whole` doesn't accept leaves its label with an empty value. The labels also
 * serve as React keys, so no two may be the same.
 */
const Subscriber = observer(function Subscriber({ form: { client } }: Props) {
  const last = whole(client.last_mether_cubic) ? quantityText(client.last_mether_cubic) : '';
  const facts = [
    ['Nombre: ', client.name],
    ['Cédula: ', client.identification],
    ['Dirección: ', client.address],
    ['Fecha última medición: ', client.last_measurement_date],
    ['Última medición: ', last],
  ];
  return (
    <View style={styles.subscriber}>
      <Text style={styles.line}>
        {facts.map(([label, value], position) => (
          <Fragment key={label}>
            {position > 0 && '\n'}
            {label}
            <Text style={styles.value}>{value}</Text>
          </Fragment>
        ))}
      </Text>
    </View>
  );
});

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

/**
 * The test is for undefined, not for falsy, because 0 is a result to show: "Consumo: 0 m³". A
 * consumption of -5 shows the warning in its place, without the number.
 */
const Consumption = late(function Consumption({ form: { consumption } }: Props) {
  if (consumption === undefined) return null;
  const less = consumption < 0;
  return (
    <Text style={[styles.consumption, less && { color: Ink.stop }]}>
      {less ? 'Menor a la lectura anterior' : `Consumo: ${quantityText(consumption)} m³`}
    </Text>
  );
});

/**
 * Subscriber and Saved share the minimum height, so the amount field below stays in place when one
 * replaces the other. Five facts at a line height of 20 take 100 and fit into the 120; a long
 * address that wraps twice makes the block grow.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10 },
  side: { width: 116, height: 52, paddingHorizontal: 8 },
  subscriber: { marginBottom: 12, minHeight: 120, justifyContent: 'center' },
  saved: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  line: { fontSize: 15, lineHeight: 20, color: Ink.soft },
  value: { fontWeight: 'bold', color: 'black' },
  consumption: { fontSize: 16, fontWeight: 'bold', color: Ink.go, marginTop: -8, marginBottom: 10 },
});
