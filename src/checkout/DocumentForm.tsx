/*
 * Holds the sections of the checkout that say who buys, which electronic document goes out, on
 * what day and with what remarks. The sections keep almost nothing themselves: they read the
 * Payment, its buyer and its details, and hand edits back to their setters. Each section decides
 * alone whether it applies and otherwise draws nothing, so a screen can place them without
 * conditions. The only local state is the name field, which lives as long as its section is
 * mounted.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import { Person } from '../customers/person';
import { tell } from '../platform/dialogs';
import { NameField } from '../sale/views/NameField';
import { Button } from '../ui/Button';
import { CheckBox } from '../ui/CheckBox';
import { DateField } from '../ui/DateField';
import { Field } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import type { Contingency } from './Contingency';
import { DOCUMENTS } from './InvoiceDetails';
import type { Payment } from './payment';
import { Section } from './Section';

interface Props {
  checkout: Payment;
}

/**
 * Without onType, typing goes to the section's own NameField; with it, each typed text goes to the
 * caller instead.
 */
interface CustomerProps extends Props {
  /** Where a typed name is not the same customer with another name. */
  onType?: (name: string) => void;
}

/**
 * The state initializer runs once per mount, so the NameField stays tied to the buyer of the first
 * render; another checkout needs a remount, for instance through a key. The hook stands before the
 * early return because React needs the same hooks in every render. Leaving the field calls
 * field.leave even where onType handles the typing.
 */
export const CustomerSection = observer(function CustomerSection({ checkout, onType }: CustomerProps) {
  const { buyer, isSale, showCustomers } = checkout;
  const [field] = useState(() => new NameField(buyer, buyer.setName));
  if (!isSale) return null;
  return (
    <Section title={Person()} icon="account">
      <View style={styles.beside}>
        <View style={CommonStyles.fill}>
          <Field
            placeholder="Nombre del cliente"
            autoCapitalize="words"
            value={field.text}
            error={buyer.nameError}
            onChangeText={onType ?? field.type}
            onBlur={field.leave}
          />
        </View>
        <Button label="Agregar" icon="account-plus" color={Ink.go} onPress={showCustomers} style={styles.add} />
      </View>
    </Section>
  );
});

/** What the tax authority receives. */
export const DocumentSection = observer(function DocumentSection({ checkout }: Props) {
  // typeIndex is compared with null because 0 is a real position: 0 shows Factura Electrónica, 1
  // Tiquete Electrónico, and null hides the choice together with the contingency form. The
  // activity section follows its own condition, so it can appear without the document section. The
  // setters survive destructuring because InvoiceDetails binds its methods.
  const { typeIndex, selectType, contingency, needsActivity } = checkout.details;
  return (
    <>
      {checkout.isSale && typeIndex !== null && (
        <Section title="Documento Electrónico" icon="receipt-text-outline">
          <SelectField placeholder="Documento Electrónico" items={DOCUMENTS} index={typeIndex} onSelect={selectType} />
          <ContingencyForm contingency={contingency} />
        </Section>
      )}
      {needsActivity && (
        <Section title="Actividad económica" icon="card-account-details-outline">
          <Activity checkout={checkout} />
        </Section>
      )}
    </>
  );
});

/**
 * Rendered only while needsActivity holds, so lacksActivity comes down to an empty
 * economic_activity list. With nothing to choose from, the alert takes the place of the select
 * field and sends the user to the settings.
 */
const Activity = observer(function Activity({ checkout }: Props) {
  const { request, details } = checkout;
  if (!details.lacksActivity) {
    return (
      <SelectField
        placeholder="Actividad económica"
        items={request.economic_activity}
        index={details.activityIndex}
        onSelect={details.selectActivity}
      />
    );
  }
  return (
    <View style={styles.alert} role="alert">
      <Icon name="alert" color={Ink.stop} />
      <Text style={styles.alertText}>
        Debe de seleccionar una actividad econónmica en la configuración de factura electrónica
      </Text>
    </View>
  );
});

/**
 * A blank line separates the points in the dialog, which receives them as one string.
 */
const EXPLANATION = [
  '1. No. Comprobante: Consecutivo detallado en la factura de contingencia entregado al cliente.',
  '2. Fecha: Fecha de creación de la factura de contingencia.',
  '3. Razón: Razón por la cual no se pudo generar una factura electrónica al crear la factura de contingencia.',
].join('\n\n');

/**
 * The number, date and reason unfold only while the contingency applies. The form hangs on a
 * non-null typeIndex, in step with validateContingency, which accepts a sale without electronic
 * billing before it looks at the number.
 */
const ContingencyForm = observer(function ContingencyForm({ contingency }: { contingency: Contingency }) {
  return (
    <>
      <View style={[CommonStyles.spread, styles.contingency]}>
        <CheckBox label="Factura por contingencia" checked={contingency.applies} onPress={contingency.toggle} />
        <Button
          label="Información"
          kind="text"
          color={Ink.go}
          icon="information"
          onPress={() => tell('Factura por contingencia', EXPLANATION)}
          style={styles.information}
        />
      </View>
      {contingency.applies && (
        <>
          <Text style={[CommonStyles.note, styles.required]}>
            Los espacios marcados con (<Text style={styles.star}> * </Text>) son requeridos
          </Text>
          <View style={CommonStyles.columns}>
            <View style={CommonStyles.column}>
              <Field
                label="No. Comprobante"
                placeholder="No. Comprobante"
                required
                value={contingency.number}
                error={contingency.numberError}
                onChangeText={contingency.setNumber}
              />
            </View>
            <View style={CommonStyles.column}>
              <DateField label="Fecha de vencimiento: " value={contingency.date} onChange={contingency.setDate} />
            </View>
          </View>
          <Field
            label="Razón"
            placeholder="Razón"
            multiline
            value={contingency.reason}
            onChangeText={contingency.setReason}
          />
        </>
      )}
    </>
  );
});

/**
 * Until a day is chosen, the field shows the company's current day, worked out anew at each
 * render. A chosen day replaces only the date part: details.moment still adds the present time of
 * day to it.
 */
export const DateSection = observer(function DateSection({ checkout }: Props) {
  const { date, setDate } = checkout.details;
  if (!isSet(checkout.request.setting.change_sale_date)) return null;
  return (
    <Section>
      <DateField label="Fecha de facturación" value={date} onChange={setDate} />
    </Section>
  );
});

/**
 * Has no condition of its own, so the remarks can be written for a credit payment as well as for a
 * sale.
 */
export const ObservationsSection = observer(function ObservationsSection({ checkout }: Props) {
  const { observations, setObservations } = checkout.details;
  return (
    <Section title="Observaciones" icon="note-text-outline">
      <Field placeholder="Observaciones" multiline value={observations} onChangeText={setObservations} />
    </Section>
  );
});

const styles = StyleSheet.create({
  beside: { flexDirection: 'row', gap: 8, alignItems: 'flex-start' },
  // Narrow, for the name beside it.
  add: { paddingHorizontal: 8 },
  contingency: { flexWrap: 'wrap', marginBottom: 8 },
  information: { paddingHorizontal: 8 },
  required: { marginBottom: 10 },
  star: { color: Ink.stop, fontWeight: 'bold' },
  alert: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    marginBottom: 12,
    borderRadius: 10,
    backgroundColor: Palette.alert_danger,
  },
  alertText: { flex: 1, fontSize: 16, textAlign: 'center' },
});
