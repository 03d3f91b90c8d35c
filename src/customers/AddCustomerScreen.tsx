/*
 * Draws the form for making or correcting a customer. One `AddCustomer` is made per mounted screen
 * and handed to every section; the sections read and write its form directly, so they pass no
 * values among themselves. Each section is an observer of its own and is drawn again when
 * something it has read changes. The choice of a place goes through `screen.picking`: a field in
 * `Address` sets it, and the picker beside the form gets that level and gives the choice back to
 * `selectPlace`.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { isSet, whole } from '../api/answers';
import type { Client } from '../api/customer';
import { UploadPaths } from '../api/paths';
import { AppConfig, COSTA_RICA, Edition } from '../core/config';
import { BirthDate } from '../ui/BirthDate';
import { CheckBox } from '../ui/CheckBox';
import { CompanyBoxes } from '../ui/CompanyBoxes';
import { emailInput } from '../ui/Field';
import { FormField, FormScreen, FormSelect } from '../ui/FormScreen';
import { GenderField } from '../ui/GenderField';
import { Icon } from '../ui/Icon';
import { PhotoSlot } from '../ui/PhotoSlot';
import { PickerButton } from '../ui/PickerButton';
import { Ink } from '../ui/palette';
import { Segments } from '../ui/Segments';
import { CommonStyles } from '../ui/styles';
import { AddCustomer } from './AddCustomer';
import { type Level, LocationPicker } from './LocationPicker';
import { person } from './person';

export default observer(function AddCustomerScreen({ customer }: { customer: Client | null }) {
  // The initialiser runs once per mount, so redrawing keeps what was typed. Another `customer` in
  // the props doesn't replace the form; for that the screen has to be mounted anew.
  const [screen] = useState(() => new AddCustomer(customer));
  const { form, lists } = screen;
  // Closing the picker passes null to `pick`, which releases the level held since its field was
  // tapped. `selectPlace` can be handed over bare because it is bound.
  return (
    <>
      <FormScreen
        title={`${customer ? 'Editar' : 'Agregar'} ${person()}`}
        form={form}
        onBack={() => void form.leave()}
        onSave={() => void screen.saveCustomer()}
        load={lists}
      >
        <PhotoSlot photo={screen.photo} folder={UploadPaths.CUSTOMER_URL} fallback="account" />
        <Identity screen={screen} />
        <Details screen={screen} />
        <Address screen={screen} />
        <Companies screen={screen} />
      </FormScreen>
      <LocationPicker
        level={screen.picking}
        places={form.values}
        onSelect={screen.selectPlace}
        onClose={() => screen.pick(null)}
      />
    </>
  );
});

const Identity = observer(function Identity({ screen }: { screen: AddCustomer }) {
  const { form } = screen;
  // The search key on the keyboard starts the look-up for every customer, whereas the button is
  // there only when `country_search` is true. The types are an empty list until they are loaded.
  return (
    <>
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="identification"
          label="Identificación"
          placeholder
          required
          half
          returnKeyType="search"
          onSubmitEditing={() => void screen.getCustomerHacienda()}
        >
          {screen.country_search && <LookUp screen={screen} />}
        </FormField>
        <FormSelect
          form={form}
          name="identification_type_index"
          label="Tipo de identificación"
          required
          half
          items={screen.lists.value?.identification_type ?? []}
        />
      </View>
      <FormField form={form} name="name" label="Nombre completo" placeholder required autoCapitalize="words" />
      <FormField form={form} name="email" label="Correo electrónico" placeholder required {...emailInput} />
    </>
  );
});

/**
 * `searching` comes from the look-up itself, so the spinner also turns for a search started from
 * the keyboard.
 */
const LookUp = observer(function LookUp({ screen }: { screen: AddCustomer }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Buscar identificación"
      aria-busy={screen.lookup.searching}
      onPress={() => void screen.getCustomerHacienda()}
      style={({ pressed }) => [styles.search, pressed && CommonStyles.pressed]}
    >
      {screen.lookup.searching ? <ActivityIndicator color="white" /> : <Icon name="magnify" color="white" />}
    </Pressable>
  );
});

/**
 * The values go into `is_person` and to the back end as they are, 1 for a person and 2 for a
 * company.
 */
const KINDS = [
  { value: 1, label: 'Persona' },
  { value: 2, label: 'Empresa' },
];

const Details = observer(function Details({ screen }: { screen: AddCustomer }) {
  const { form } = screen;
  // Where the edition is `DOCTOR` the kind of customer isn't shown, but `is_person` keeps its
  // value and is sent with the rest. It may come as a text or a number, so `whole` makes it match
  // the choices 1 and 2.
  return (
    <>
      <BirthDate
        day={<FormSelect form={form} name="day_index" placeholder="Día" items={AppConfig.days} />}
        month={<FormSelect form={form} name="month_index" placeholder="Mes" items={AppConfig.months} />}
        year={<FormSelect form={form} name="year_index" placeholder="Año" items={screen.years} />}
      />
      <View style={CommonStyles.columns}>
        <FormSelect
          form={form}
          name="civil_status_index"
          label="Estado civil"
          half
          items={screen.lists.value?.civil_status ?? []}
        />
        <FormField form={form} name="phone" label="Teléfono" placeholder half inputMode="tel" />
      </View>
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          <GenderField value={form.values.gender} onChange={(value) => form.set('gender', value)} />
        </View>
        {AppConfig.COMPANY_TYPE_ID !== Edition.DOCTOR && (
          <View style={CommonStyles.column}>
            <Segments
              label="Tipo de Cliente"
              choices={KINDS}
              value={whole(form.values.is_person)}
              onChange={(value) => form.set('is_person', value)}
            />
          </View>
        )}
      </View>
      <View style={[CommonStyles.columns, styles.checks]}>
        <View style={CommonStyles.column}>
          <CheckBox
            label="Exento de pago impuestos de venta en un 100%"
            checked={isSet(form.values.is_exempt)}
            onPress={() => screen.toggle('is_exempt')}
          />
        </View>
        <View style={CommonStyles.column}>
          <CheckBox
            label="Partner (Socio comercial)"
            checked={isSet(form.values.is_partner)}
            onPress={() => screen.toggle('is_partner')}
          />
        </View>
      </View>
    </>
  );
});

const Address = observer(function Address({ screen }: { screen: AddCustomer }) {
  const { country, province, canton } = screen.form.values;
  // The three levels below the country can be chosen for Costa Rica alone; `whole` lets the id be
  // compared as a number.
  const home = whole(country.id) === COSTA_RICA;
  // Canton and district open only when the level above them is chosen. With province 1 and no
  // canton the canton can be tapped and the district can't; a new province empties the canton and
  // so closes the district again.
  return (
    <>
      <View style={CommonStyles.columns}>
        <PlaceField screen={screen} level="country" label="Pais" empty="" enabled />
        <PlaceField
          screen={screen}
          level="province"
          label="Provincia"
          empty="Seleccione una provincia"
          enabled={home}
        />
      </View>
      <View style={CommonStyles.columns}>
        <PlaceField
          screen={screen}
          level="canton"
          label="Cantón"
          empty="Seleccione un cantón"
          enabled={home && !!province}
        />
        <PlaceField
          screen={screen}
          level="district"
          label="Distrito"
          empty="Seleccione un distrito"
          enabled={home && !!canton}
        />
      </View>
      <FormField form={screen.form} name="address" label="Dirección" placeholder multiline />
    </>
  );
});

interface PlaceFieldProps {
  screen: AddCustomer;
  level: Level;
  label: string;
  /**
   * A country is never missing in the form, so its field has nothing to say here.
   */
  empty: string;
  enabled: boolean;
}

/**
 * A tap only names the level in `screen.picking`; the form changes once a place is chosen there,
 * and the new name then comes back through `chosen`.
 */
const PlaceField = observer(function PlaceField({ screen, level, label, empty, enabled }: PlaceFieldProps) {
  const chosen = screen.form.values[level];
  return (
    <View style={CommonStyles.column}>
      <PickerButton
        label={label}
        chosen={chosen?.name}
        empty={empty}
        enabled={enabled}
        onPress={() => screen.pick(level)}
      />
    </View>
  );
});

const Companies = observer(function Companies({ screen }: { screen: AddCustomer }) {
  const { companies } = screen.form.values;
  // `map` keeps the order, and that matters: `selectCompany` takes a position in this list and no
  // id. `is_selected` is taken off each company, and `checked` stands in its place.
  return (
    <CompanyBoxes
      label="Seleccionar empresa(s) a la que pertenece"
      error={screen.form.marks.companies}
      companies={companies.map(({ is_selected, ...company }) => ({ ...company, checked: is_selected === 1 }))}
      onPress={screen.selectCompany}
    />
  );
});

const styles = StyleSheet.create({
  search: {
    width: 44,
    height: 44,
    marginRight: -10,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.go,
  },
  checks: { marginBottom: 14 },
});
