/*
 * Lets the doctor correct the patient's photo, personal data, birth date and contacts. Inputs hold
 * no copy of their own: they show the customer inside the open record, and changes go back through
 * PatientDetails into that same object, which is what gets saved later. The birth date and the
 * contacts are observers apart, so a change there redraws a small part of the tab.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, View } from 'react-native';
import type { Contact } from '../../api/medical';
import { UploadPaths } from '../../api/paths';
import { AppConfig } from '../../core/config';
import { getYear } from '../../core/dates';
import { positionOf } from '../../core/positions';
import { textOf } from '../../core/shown';
import { BirthDate } from '../../ui/BirthDate';
import { emailInput, Field } from '../../ui/Field';
import { GenderField } from '../../ui/GenderField';
import { headerInk } from '../../ui/HeaderBar';
import { Icon, type IconName } from '../../ui/Icon';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { Ink, Palette } from '../../ui/palette';
import { Section } from '../../ui/Section';
import { SelectField } from '../../ui/SelectField';
import { CommonStyles } from '../../ui/styles';
import { raiseShield } from '../../ui/TapShield';
import { Nothing } from '../Nothing';
import { PatientBand } from '../PatientBand';
import type { OpenConsultation } from './MedicalConsultation';
import type { PatientDetails } from './PatientDetails';

export const PatientTab = observer(function PatientTab({ open }: { open: OpenConsultation }) {
  const { details, photo, identification_type, civil_status } = open;
  // Taking set off its object works because PatientDetails binds its methods; without autoBind it
  // would lose its this.
  const { customer, set } = details;
  // Texts that are null are shown as empty strings, which keeps the inputs controlled, and nothing
  // is written until the user types. The selects work with positions: the stored id is turned into
  // an index for display, and the chosen index back into the id of that entry.
  return (
    <>
      <View style={styles.band}>
        <PatientBand>
          <PhotoSlot
            photo={photo}
            folder={UploadPaths.CUSTOMER_URL}
            fallback="account"
            label="Selecciona una foto"
            ink={headerInk}
            onPress={() => void details.pickPhoto()}
          />
        </PatientBand>
      </View>
      <Field
        label="Nombre del paciente"
        placeholder="Nombre del paciente"
        autoCapitalize="words"
        value={customer.name ?? ''}
        onChangeText={(name) => set('name', name)}
      />
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          {/* One that the list lacks shows the first entry, and stays until another is chosen. */}
          <SelectField
            label="Tipo de identificación"
            items={identification_type}
            index={positionOf(identification_type, customer.identification_type)}
            showsFirst
            onSelect={(index) => set('identification_type', identification_type[index].id)}
          />
        </View>
        <View style={CommonStyles.column}>
          <Field
            label="Identificación"
            placeholder="Identificación"
            value={customer.identification ?? ''}
            onChangeText={(identification) => set('identification', identification)}
          />
        </View>
      </View>
      <Birth details={details} />
      <GenderField value={customer.gender} onChange={(gender) => set('gender', gender)} />
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          <SelectField
            label="Estado civil"
            items={civil_status}
            index={positionOf(civil_status, customer.civil_status_id)}
            showsFirst
            onSelect={(index) => set('civil_status_id', civil_status[index].id)}
          />
        </View>
        <View style={CommonStyles.column}>
          <Field
            label="Teléfono Celular (Whatsapp)"
            placeholder="Teléfono Celular"
            inputMode="tel"
            value={customer.phone ?? ''}
            onChangeText={(phone) => set('phone', phone)}
          />
        </View>
      </View>
      <Field
        label="Correo electrónico"
        placeholder="Correo electrónico"
        {...emailInput}
        value={customer.email ?? ''}
        onChangeText={(email) => set('email', email)}
      />
      <Contacts details={details} />
    </>
  );
});

/**
 * Made once when the module loads. Birth uses this one array both to find the index and to read
 * the choice, so the two cannot drift apart.
 */
const YEARS = getYear();

/**
 * The three parts are stored separately, and not alike: day and year keep the name of the entry,
 * the month keeps its id. The lookups are given those same values, so a change to what is stored
 * must be made on both sides. Nothing here checks that the parts form a real date, such as 31 with
 * a month of 30 days.
 */
const Birth = observer(function Birth({ details }: { details: PatientDetails }) {
  const { birth_day, birth_month, birth_year } = details.customer;
  const { days, months } = AppConfig;
  return (
    <BirthDate
      day={
        <SelectField
          placeholder="Día"
          items={days}
          index={positionOf(days, birth_day)}
          onSelect={(index) => details.set('birth_day', days[index].name)}
        />
      }
      month={
        <SelectField
          placeholder="Mes"
          items={months}
          index={positionOf(months, birth_month)}
          onSelect={(index) => details.set('birth_month', months[index].id)}
        />
      }
      year={
        <SelectField
          placeholder="Año"
          items={YEARS}
          index={positionOf(YEARS, birth_year)}
          onSelect={(index) => details.set('birth_year', YEARS[index].name)}
        />
      }
    />
  );
});

const Contacts = observer(function Contacts({ details }: { details: PatientDetails }) {
  // A patient without a list is treated like one with an empty list. The real list comes into
  // being when addContact() writes it.
  const contacts = details.customer.contacts ?? [];
  const add = () => {
    details.addContact();
    raiseShield();
  };
  // Rows are keyed by position, so after deleting the first of two contacts, row 0 stays mounted
  // and simply receives the other contact. That works as long as a row keeps no state of its own;
  // a local draft would end up beside the wrong person.
  return (
    <Section title="Contactos" onAdd={add}>
      {contacts.map((contact, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: contacts have nothing else, and a row keeps no state
        <ContactRow key={position} contact={contact} details={details} />
      ))}
      {contacts.length === 0 && <Nothing text="No hay contactos para mostrar" />}
    </Section>
  );
});

/**
 * Typing changes the contact in place instead of replacing it. Its identity therefore holds, and
 * deleteContact(), which filters by identity, still finds it after edits. Both handlers need the
 * contact from the list, not a copy.
 */
const ContactRow = observer(function ContactRow({ contact, details }: { contact: Contact; details: PatientDetails }) {
  const { name, phone } = contact;
  // A phone of nothing but spaces trims to an empty text and closes the call button, so no call is
  // tried without a number. Deleting stays possible for a blank row.
  return (
    <View style={styles.contact}>
      <View style={[CommonStyles.columns, CommonStyles.fill]}>
        <View style={CommonStyles.column}>
          <Field
            placeholder="Nombre del contacto"
            autoCapitalize="words"
            value={name ?? ''}
            onChangeText={(text) => details.setContact(contact, { name: text })}
          />
        </View>
        <View style={CommonStyles.column}>
          <Field
            placeholder="Teléfono del contacto"
            inputMode="tel"
            value={phone ?? ''}
            onChangeText={(text) => details.setContact(contact, { phone: text })}
          />
        </View>
      </View>
      <Action
        label={`Llamar a ${textOf(name)}`}
        icon="phone"
        color={Ink.go}
        disabled={!textOf(phone).trim()}
        onPress={() => void details.callContact(contact)}
      />
      <Action
        label={`Borrar a ${textOf(name)}`}
        icon="delete"
        color={Ink.stop}
        onPress={() => void details.deleteContact(contact)}
      />
    </View>
  );
});

interface ActionProps {
  label: string;
  icon: IconName;
  color: string;
  /**
   * Left out means enabled, as for the delete button.
   */
  disabled?: boolean;
  onPress: () => void;
}

/**
 * The button shows an icon and no text, so the label is all that a screen reader can announce.
 */
const Action = ({ label, icon, color, disabled, onPress }: ActionProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.action, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} color={color} />
  </Pressable>
);

/**
 * The hidden overflow makes the band's content follow its rounded corners. The action's fixed 48
 * by 48 keeps a small icon easy to hit.
 */
const styles = StyleSheet.create({
  band: { marginBottom: 16, borderRadius: 12, overflow: 'hidden' },
  contact: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    paddingLeft: 12,
    paddingTop: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  action: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
});
