/*
 * The form for a company's electronic billing settings: issuer, activities, address, access and
 * certificate. One BillingSetup is created here and passed to every section; they read values and
 * error marks from its form and report each change back to it, keeping nothing themselves.
 * Starting it loads the records, and until it is ready the form can't be saved and shows loading
 * or a retry. The pickers for places and activities stand beside the form and open by fields of
 * the same setup, so a section only has to say what is being picked.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentProps, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Level, LocationPicker } from '../customers/LocationPicker';
import { Button } from '../ui/Button';
import { CompanyBar } from '../ui/CompanyBar';
import { emailInput, Field, Labelled } from '../ui/Field';
import { FormScreen, Place } from '../ui/FormScreen';
import { Icon } from '../ui/Icon';
import { LoadingOrFailed } from '../ui/ListView';
import { PickerButton } from '../ui/PickerButton';
import { Ink, Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { Toggle, ToggleRow } from '../ui/Toggle';
import { BillingSetup, type SetupValues } from './BillingSetup';
import { ActivityText, EconomicActivityPicker } from './EconomicActivityPicker';

/**
 * Sections receive the whole setup instead of single values, so each one observes just what it
 * reads and typing in one need not redraw the others.
 */
interface Part {
  setup: BillingSetup;
}

export default observer(function ElectronicBillingScreen() {
  // Made once and kept until the screen goes, also when another company is selected: that goes
  // through selectCompany on the same object.
  const [setup] = useState(() => new BillingSetup());
  // Without ready, onSave is undefined and the waiting element is passed instead. The retry there
  // calls the same start as the first load.
  const { records, form, ready } = setup;
  useEffect(() => void setup.start(), [setup]);
  // Both pickers come after the form, so that they lie over it. Each is open while its field in
  // the setup is not null, and closing sets that field back to null.
  return (
    <View style={CommonStyles.screen}>
      <FormScreen
        title="Configuración de Facturación Electrónica"
        twoLines
        form={form}
        onBack={() => void setup.back()}
        onSave={ready ? () => void setup.save() : undefined}
        bar={<CompanyBar index={records.filter.company_index} onSelect={(index) => void setup.selectCompany(index)} />}
        waiting={!ready && <LoadingOrFailed failed={records.failed} onRetry={() => void setup.start()} />}
      >
        <Text style={styles.advice}>
          Información brindada por Ministerio de Hacienda, por favor verifique que todos los datos sean correctos para
          evitar problemas futuros.
        </Text>
        <ToggleRow style={[CommonStyles.row, styles.enabled]}>
          <Text style={CommonStyles.textBold}>Habilitar:</Text>
          <Toggle label="Habilitar" value={form.values.is_active} onChange={(on) => setup.set('is_active', on)} />
        </ToggleRow>
        <Issuer setup={setup} />
        <Activities setup={setup} />
        <Address setup={setup} />
        <Access setup={setup} />
        <Certificate setup={setup} />
      </FormScreen>
      <LocationPicker
        level={setup.picking}
        places={form.values}
        onSelect={setup.selectPlace}
        onClose={() => setup.pick(null)}
      />
      <EconomicActivityPicker
        visible={setup.activity !== null}
        onSelect={setup.selectActivity}
        onClose={() => setup.chooseActivity(null)}
      />
    </View>
  );
});

const Section = ({ title, note, children }: { title: string; note?: string; children: ReactNode }) => (
  <View style={styles.section}>
    <Text style={styles.title}>{title}</Text>
    {note && <Text style={styles.note}>{note}</Text>}
    {children}
  </View>
);

/** Stands in a field that lacks nothing. */
const Done = ({ shown }: { shown: boolean }) => (shown ? <Icon name="check-circle" size={22} color={Ink.go} /> : null);

/**
 * The names of those values that are strings. Each name is mapped to itself or to never, and the
 * lookup at the end gathers what is left: is_active is a boolean and drops out, name stays. An
 * Input for a value of another type therefore doesn't compile.
 */
type TextName = {
  [Name in keyof SetupValues]: SetupValues[Name] extends string ? Name : never;
}[keyof SetupValues];

/**
 * Takes whatever Field takes, except its ref. A value or error passed in has no effect, since
 * Input sets its own after the others.
 */
type InputProps = Part & { name: TextName; half?: boolean } & Omit<ComponentProps<typeof Field>, 'ref'>;

/**
 * Fields are required unless told otherwise; fax is the one that says so.
 */
const Input = observer(function Input({ setup, name, half, required = true, ...field }: InputProps) {
  // The order of the props decides who wins. The placeholder precedes the spread, so a caller can
  // replace the label as the default, as fax does. Value and error follow it, so they always come
  // from the form. A caller's onChangeText is used instead of setup.set, which is how the
  // passwords get to setSecret. The tick tests required first, so missing is never asked about
  // fax, the name that the cast leaves out.
  return (
    <Place name={name} half={half}>
      <Field
        placeholder={field.label}
        {...field}
        required={required}
        value={setup.form.values[name]}
        error={setup.form.marks[name]}
        onChangeText={field.onChangeText ?? ((text) => setup.set(name, text))}
      >
        <Done shown={required && !setup.missing[name as Exclude<TextName, 'fax'>]} />
      </Field>
    </Place>
  );
});

const Issuer = observer(function Issuer({ setup }: Part) {
  // The form stores the position within types, not the type itself, so the order of types must not
  // change while the form is open.
  const { form, types } = setup;
  return (
    <Section title="Datos de Compañia">
      <Input setup={setup} name="name" label="Nombre del emisor" autoCapitalize="words" />
      <View style={CommonStyles.columns}>
        <Place name="rfc_index" half>
          <SelectField
            label="Tipo de RFC"
            required
            items={types}
            index={form.values.rfc_index}
            error={form.marks.rfc_index}
            onSelect={(position) => setup.set('rfc_index', position)}
          />
        </Place>
        <Input setup={setup} name="rfc" label="RFC" half />
      </View>
      <Input setup={setup} name="email" label="Correo electrónico" {...emailInput} />
      <View style={CommonStyles.columns}>
        <Input setup={setup} name="phone" label="Teléfono" inputMode="tel" half />
        <Input setup={setup} name="fax" label="Fax" placeholder="Teléfono" inputMode="tel" required={false} half />
      </View>
    </Section>
  );
});

const Activities = observer(function Activities({ setup }: Part) {
  // The order carries meaning: the first is the main activity and all others are secondary.
  const { activities } = setup;
  // There is one mark for the whole list, shown on the card of the main activity.
  const error = setup.form.marks.activities;
  // The secondary cards are drawn from slice(1), so their positions are one too low for the full
  // list: with A, B and C, the card of C has position 1 and removes index 2. The main activity has
  // no button to remove it and can only be replaced. Fewer than two activities means no secondary
  // ones, whether or not there is a main one. Ids are the keys, so an activity may be listed only
  // once.
  return (
    <Section
      title="Código de la actividad económica"
      note="Seleccione la actividad de su negocio, con el sector respectivo al que pertenece dicha actividad. Sí dispone de más de una actividad, agregar una principal y la o las restantes como secundarias. Al momento de facturar, podrá seleccionar la actividad que corresponda al documento electrónico a emitir. "
    >
      <Place name="activities">
        <Labelled label="Actividad Principal" required error={error}>
          <View style={[styles.card, !!error && { borderColor: Palette.danger }]}>
            <View style={CommonStyles.fill}>
              <ActivityText activity={activities[0]} />
            </View>
            <Button label="Editar" icon="pencil" kind="text" onPress={() => setup.chooseActivity('main')} />
          </View>
        </Labelled>
      </Place>
      <Labelled label="Actividades Secundarias">
        {activities.length < 2 && <Text style={styles.none}>No posee activides secundarias</Text>}
        {activities.slice(1).map((activity, position) => (
          <View key={activity.id} style={styles.card}>
            <View style={CommonStyles.fill}>
              <ActivityText activity={activity} />
            </View>
            <Button
              label="Quitar"
              icon="delete"
              kind="text"
              color={Ink.stop}
              onPress={() => setup.removeActivity(position + 1)}
            />
          </View>
        ))}
        <Button
          label="Agregar"
          icon="plus"
          kind="outline"
          onPress={() => setup.chooseActivity('secondary')}
          style={styles.add}
        />
      </Labelled>
    </Section>
  );
});

const Address = observer(function Address({ setup }: Part) {
  // Places are chosen from the top down: the canton opens once there is a province, and the
  // district once there is a canton.
  const { province, canton } = setup.form.values;
  return (
    <Section title="Ubicación">
      <View style={CommonStyles.columns}>
        <PlaceField setup={setup} level="province" label="Provincia" empty="Seleccione una provincia" enabled />
        <PlaceField setup={setup} level="canton" label="Cantón" empty="Seleccione un cantón" enabled={!!province} />
        <PlaceField setup={setup} level="district" label="Distrito" empty="Seleccione un distrito" enabled={!!canton} />
      </View>
      <Input setup={setup} name="address" label="Dirección" multiline />
    </Section>
  );
});

interface PlaceProps extends Part {
  /**
   * The form has no field for the country, so that level can't be asked for here.
   */
  level: Exclude<Level, 'country'>;
  label: string;
  empty: string;
  enabled: boolean;
}

/**
 * The level is used as the name of the value, of the error mark and of the place in the form, and
 * as what the picker is opened for. These names have to stay the same in all four.
 */
const PlaceField = observer(function PlaceField({ setup, level, label, empty, enabled }: PlaceProps) {
  // A place as an object, or nothing yet; in that case the button shows the text for empty.
  const chosen = setup.form.values[level];
  const error = setup.form.marks[level];
  return (
    <Place name={level} half>
      <PickerButton
        label={label}
        chosen={chosen?.name}
        empty={empty}
        enabled={enabled}
        error={error}
        onPress={() => setup.pick(level)}
      />
    </Place>
  );
});

/**
 * Neither shown nor offered to the device's own store of passwords; a browser would fill in the one for this app unless
 * told that it is another. What comes stored is replaced as a whole.
 */
const SECRET = {
  secureTextEntry: true,
  autoComplete: 'new-password',
  importantForAutofill: 'no',
  textContentType: 'none',
  autoCorrect: false,
  selectTextOnFocus: true,
} as const;

/**
 * The user name and password issued for the tax authority's service, with a button to try them.
 * The password goes through setSecret, and its onChangeText must stay on the Input, or plain
 * setup.set would take over. The button shows as busy for as long as setup.testing is on.
 */
const Access = observer(function Access({ setup }: Part) {
  return (
    <Section title="Contraseña" note="(Generado por hacienda)">
      <View style={CommonStyles.columns}>
        <Input
          setup={setup}
          name="user_name"
          label="Usuario"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          half
        />
        <Input
          setup={setup}
          name="password"
          label="Contraseña"
          {...SECRET}
          onChangeText={(text) => setup.setSecret('password', text)}
          half
        />
      </View>
      <Button
        label="Probar Acceso"
        icon="connection"
        kind="outline"
        busy={setup.testing}
        onPress={() => void setup.test()}
      />
    </Section>
  );
});

/**
 * The key file and its password. The password takes at most four characters; inputMode merely
 * picks the keyboard that is offered.
 */
const Certificate = observer(function Certificate({ setup }: Part) {
  // The chosen file, or null. Only its name is shown.
  const { key } = setup.form.values;
  const error = setup.form.marks.key;
  // The key's field can't be typed in: it displays the name, and the button inside it starts the
  // choice of a file through pickKey. Since this is a plain Field and not an Input, it needs its
  // own Place, mark and tick, and the tick depends only on there being a key.
  return (
    <Section title="Certificado" note="(Llave criptográfica generada por hacienda)">
      <View style={CommonStyles.columns}>
        <Input
          setup={setup}
          name="certified_password"
          label="Contraseña"
          note="(Número de 4 dígitos)"
          inputMode="numeric"
          maxLength={4}
          {...SECRET}
          onChangeText={(text) => setup.setSecret('certified_password', text)}
          half
        />
        <Place name="key" half>
          <Field
            label="Llave Criptográfica"
            placeholder="Llave Criptográfica"
            note="(Extensíon: .p12)"
            required
            editable={false}
            value={key?.name ?? ''}
            error={error}
          >
            <Done shown={key !== null} />
            <Button label="Subir" icon="cloud-upload-outline" kind="text" onPress={() => void setup.pickKey()} />
          </Field>
        </Place>
      </View>
    </Section>
  );
});

/**
 * A note moves up by 6 into the 10 that the title leaves below itself, which puts 4 between them.
 * Changing one of these margins calls for a look at the other.
 */
const styles = StyleSheet.create({
  advice: { fontSize: 15, color: Ink.soft, marginBottom: 14 },
  enabled: { gap: 12, marginBottom: 6 },
  section: { marginTop: 12, paddingTop: 14, borderTopWidth: 1, borderTopColor: Palette.divider },
  title: { fontSize: 18, fontWeight: 'bold', marginBottom: 10 },
  note: { fontSize: 14, color: Ink.faint, marginTop: -6, marginBottom: 12 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 60,
    paddingLeft: 12,
    paddingVertical: 6,
    marginBottom: 8,
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
  },
  none: { fontSize: 16, color: Ink.faint, marginBottom: 10 },
  add: { alignSelf: 'flex-start' },
});
