/*
 * Lets the details of the vehicle and its insurance be entered on one scrolling page. The fields
 * keep no values themselves: they show what the order or the page holds, and each change goes to a
 * method of VehicleDetails, whose result comes back through the observers. Small components here
 * join one label, one key of the record and one way of writing it. A brief page shows plate, year,
 * brand and model alone.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { decimal, isSet, whole } from '../../api/answers';
import type { Choice } from '../../api/reference';
import type { Vehicle } from '../../api/workshop/records';
import type { Load } from '../../core/Load';
import { moneyMark } from '../../core/typed';
import { AmountField, Field, Labelled } from '../../ui/Field';
import type { IconName } from '../../ui/Icon';
import { KeyboardRoom } from '../../ui/KeyboardRoom';
import { PickerButton } from '../../ui/PickerButton';
import { Palette } from '../../ui/palette';
import { Section } from '../../ui/Section';
import { SelectField } from '../../ui/SelectField';
import { Slider } from '../../ui/Slider';
import { CommonStyles, searchedList } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { CataloguePicker } from './CataloguePicker';
import type { PageProps } from './ReceptionFrame';
import type { VehicleDetails } from './VehicleDetails';

type Props = PageProps<VehicleDetails>;

export const DetailsStep = (props: Props) => {
  // Added to the padding under the last field, so that it can be scrolled clear of the system's
  // bar: an inset of 34 leaves 50.
  const { bottom } = useSafeAreaInsets();
  return (
    <KeyboardRoom style={styles.page}>
      <ScrollView {...searchedList} contentContainerStyle={[styles.body, { paddingBottom: 16 + bottom }]}>
        <General {...props} />
        {!props.page.brief && <Insurance {...props} />}
      </ScrollView>
      <CataloguePicker page={props.page} />
    </KeyboardRoom>
  );
};

/**
 * The years are passed as plain items, while transmissions and fuels come as a Load that can still
 * be running or have failed. An empty brand or model name becomes undefined, so that the button
 * shows its own text for nothing chosen.
 */
const General = observer(function General({ order, page }: Props) {
  const { vehicle } = order;
  return (
    <Fields title="Detalles generales">
      <Half>
        <Field
          label="Placa"
          placeholder="Placa"
          icon="card-text-outline"
          value={page.plaque}
          {...CAPITALS}
          onChangeText={page.typePlaque}
        />
      </Half>
      <Choices
        label="Año"
        icon="calendar"
        items={page.years}
        id={vehicle.year}
        onSelect={({ id }) => page.set({ year: id })}
      />
      <Half>
        <PickerButton
          label="Marca"
          chosen={vehicle.brand_name || undefined}
          empty="Marca"
          enabled
          onPress={page.pickBrand}
        />
      </Half>
      <Half>
        <PickerButton
          label="Modelo"
          chosen={vehicle.model_name || undefined}
          empty="Modelo"
          enabled
          onPress={page.pickModel}
        />
      </Half>
      {!page.brief && (
        <>
          <Choices
            label="Trasmisión"
            icon="car-shift-pattern"
            of={page.transmissions}
            id={vehicle.vehicle_transmission?.id}
            name={vehicle.vehicle_transmission?.name}
            onSelect={page.selectTransmission}
          />
          <Choices
            label="Combustible"
            icon="gas-station"
            of={page.fuels}
            id={vehicle.vehicle_fuel?.id}
            name={vehicle.vehicle_fuel?.name}
            onSelect={page.selectFuel}
          />
          <Odometer {...{ order, page }} />
          <VehicleText {...{ order, page }} name="chassis" label="Numero de chasis" icon="barcode" capitals />
          <VehicleText {...{ order, page }} name="oil_type" label="Aceite" icon="oil" />
          <VehicleText {...{ order, page }} name="oil_filter" label="Filtro de Aceite" icon="filter-outline" />
          <VehicleText {...{ order, page }} name="fleet" label="Activo/Flotilla" icon="car-multiple" />
          <Level {...{ order, page }} name="fuel" label="Nivel de combustible" unit="%" />
          <Level {...{ order, page }} name="temperature" label="Nivel de temperatura A/C C°" unit="C°" />
        </>
      )}
    </Fields>
  );
});

/**
 * An insurer goes through a method of its own, while a contact is written as a mere id. Each
 * stored name is passed along too, for an id that its list does not contain.
 */
const Insurance = observer(function Insurance({ order, page }: Props) {
  const { vehicle } = order;
  return (
    <Fields title="Detalles de seguradora">
      <Choices
        label="Aseguradora"
        icon="shield-car"
        of={page.insurers}
        id={vehicle.insurance_policy_id}
        name={vehicle.insurance_policy_name}
        onSelect={(insurer) => void page.selectInsurancePolicy(insurer)}
      />
      <Choices
        label="Contacto"
        icon="account-tie"
        of={page.contacts}
        id={vehicle.insurance_contact_id}
        name={vehicle.insurance_contact_name}
        onSelect={({ id }) => page.set({ insurance_contact_id: id })}
      />
      <VehicleText {...{ order, page }} name="policy" label="Póliza" icon="file-document-outline" />
      <VehicleText {...{ order, page }} name="name_insure" label="Nombre del asegurado" icon="account" />
      <VehicleText {...{ order, page }} name="notice_number" label="Numero de aviso" icon="numeric" row />
      <Paid {...{ order, page }} label="Paga deducible" flag="is_deductible" amount="deductible" />
      <Paid {...{ order, page }} label="Paga demerito" flag="is_demerito" amount="demerito" />
    </Fields>
  );
});

const Fields = ({ title, children }: { title: string; children: ReactNode }) => (
  <Section title={title}>
    <View style={[CommonStyles.columns, styles.fields]}>{children}</View>
  </Section>
);

/**
 * In a box 600 wide the basis of 45% is 270, and two fit side by side. In one of 500 it would be
 * 225, but minWidth lifts it to 260, and two no longer fit. With row it starts from the full
 * width.
 */
const Half = ({ row, children }: { row?: boolean; children: ReactNode }) => (
  <View style={[styles.half, row && styles.row]}>{children}</View>
);

/**
 * The const assertion keeps 'characters' as a literal; as a plain string it would not match the
 * field's set of allowed values.
 */
const CAPITALS = { autoCapitalize: 'characters', autoCorrect: false } as const;

/**
 * Keys of the vehicle that hold free text. VehicleText reads and writes by the same key, so one
 * that holds a number or a record does not belong here.
 */
type TextKey = 'chassis' | 'oil_type' | 'oil_filter' | 'fleet' | 'policy' | 'name_insure' | 'notice_number';

interface TextProps extends Props {
  name: TextKey;
  label: string;
  icon: IconName;
  capitals?: boolean;
  /** In a row of its own. */
  row?: boolean;
}

/**
 * The text makes a full round: typing sends a patch with one key to the page, and the field shows
 * what the vehicle then holds. The cast is needed because TypeScript widens a computed key to any
 * string. A missing value shows as an empty field.
 */
const VehicleText = observer(function VehicleText({ order, page, name, label, icon, capitals, row }: TextProps) {
  return (
    <Half row={row}>
      <Field
        label={label}
        placeholder={label}
        icon={icon}
        value={order.vehicle[name] ?? ''}
        {...(capitals && CAPITALS)}
        onChangeText={(text) => page.set({ [name]: text } as Partial<Vehicle>)}
      />
    </Half>
  );
});

/**
 * The choices come either as items or from a Load. Where both are given, items are shown, but the
 * Load still decides about waiting and retrying.
 */
interface ChoicesProps {
  label: string;
  icon: IconName;
  items?: readonly Choice[];
  /** Where the choices must be asked for first. */
  of?: Load<Choice[]>;
  id: unknown;
  /** What the order calls the one chosen, which may not be among the choices. */
  name?: string | null;
  onSelect: (choice: Choice) => void;
}

/**
 * A select field that can show the stored choice even when its list is still empty, has failed or
 * no longer contains it. A failed list turns the field into a button that starts the Load again.
 */
const Choices = observer(function Choices({
  label,
  icon,
  of,
  items = of?.value ?? [],
  id,
  name,
  onSelect,
}: ChoicesProps) {
  // Zero stands for nothing chosen; an id that is missing or not a number ends up there too.
  const chosen = whole(id) || 0;
  const stored = { id: chosen, name: name || String(chosen) };
  // The stored choice is put in front when the list lacks it. With 7 stored and the choices 3 and
  // 5, the list becomes 7, 3, 5 and the index 0; with 5 stored it stays 3, 5 and the index is 1.
  // Without this, findIndex would give -1. A stored choice without a name shows its id.
  const all = !chosen || items.some((item) => whole(item.id) === chosen) ? items : [stored, ...items];
  if (of?.failed) {
    return (
      <Half>
        <PickerButton
          label={label}
          chosen={chosen ? stored.name : undefined}
          empty="Reintentar"
          enabled
          error="No se pudo cargar la lista"
          onPress={() => void of.start()}
        />
      </Half>
    );
  }
  // The position counts in all, not in items: with the stored choice in front, items would be off
  // by one.
  return (
    <Half>
      <SelectField
        label={label}
        icon={icon}
        items={all}
        index={chosen ? all.findIndex((item) => whole(item.id) === chosen) : null}
        disabled={of?.loading}
        onSelect={(position) => onSelect(all[position])}
      />
    </Half>
  );
});

interface SwitchedProps {
  label: string;
  value: boolean;
  onChange: (on: boolean) => void;
}

const Switched = ({ label, value, onChange }: SwitchedProps) => (
  <ToggleRow style={styles.switch}>
    <Text style={[CommonStyles.text, CommonStyles.fill]}>{label}</Text>
    <Toggle label={label} value={value} onChange={onChange} />
  </ToggleRow>
);

/**
 * Flag and amount must be passed as a pair, is_deductible with deductible and is_demerito with
 * demerito, since nothing in the types ties them together.
 */
interface PaidProps extends Props {
  label: string;
  flag: 'is_deductible' | 'is_demerito';
  amount: 'deductible' | 'demerito';
}

/** What the client pays himself. The amount is kept while it is switched off. */
const Paid = observer(function Paid({ order: { vehicle }, page, label, flag, amount }: PaidProps) {
  // The flag is stored as 1 or 0 and decides whether the amount is shown. Text in page.unread goes
  // before the stored amount and is also what the error mark is made from, so the field keeps what
  // was typed.
  const on = isSet(vehicle[flag]);
  return (
    <Half>
      <Switched label={label} value={on} onChange={(next) => page.set({ [flag]: next ? 1 : 0 })} />
      {on && (
        <AmountField
          icon="cash"
          placeholder={label}
          value={page.unread[amount] || String(vehicle[amount] ?? '')}
          error={moneyMark(page.unread[amount])}
          onChangeText={(text) => page.typePaid(amount, text)}
        />
      )}
    </Half>
  );
});

/**
 * The switch passes on only the flag for the unit, with no converted reading.
 */
const Odometer = observer(function Odometer({ order, page }: Props) {
  const miles = isSet(order.is_miles);
  const unit = miles ? 'Millas' : 'kilometros';
  // Tested for NaN and not for falsehood, so a reading of 0 shows as "0" and only one that is no
  // number leaves the field empty.
  const reading = whole(order.kilometers);
  return (
    <Half>
      <Switched label={unit} value={miles} onChange={(on) => page.setOrder({ is_miles: on ? 1 : 0 })} />
      <Field
        icon="gauge"
        placeholder={unit}
        inputMode="numeric"
        maxLength={9}
        value={Number.isNaN(reading) ? '' : String(reading)}
        onChangeText={page.setKilometers}
      />
    </Half>
  );
});

/**
 * These two keys lie on the order itself, not on its vehicle, so they are written with setOrder.
 */
interface LevelProps extends Props {
  name: 'fuel' | 'temperature';
  label: string;
  unit: string;
}

const Level = observer(function Level({ order, page, name, label, unit }: LevelProps) {
  // Keeps the slider within 0 to 100: 130 becomes 100 and -5 becomes 0. The fallback to 0 comes
  // first, because NaN would pass through both min and max. Only the text is rounded: 42.6 reads
  // as 43, while the slider's own value goes to the order.
  const level = Math.min(100, Math.max(0, decimal(order[name]) || 0));
  return (
    <Half>
      <Labelled label={label}>
        <Slider label={label} value={level} onChange={(value) => page.setOrder({ [name]: value })} />
        <Text style={CommonStyles.text}>
          Value: {Math.round(level)} {unit}
        </Text>
      </Labelled>
    </Half>
  );
});

/**
 * The body stops at 1000 and is centred, so the fields do not stretch across a wider screen.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: 'white' },
  body: { width: '100%', maxWidth: 1000, alignSelf: 'center', padding: 12 },
  fields: { padding: 12 },
  half: { flexGrow: 1, flexBasis: '45%', minWidth: 260 },
  row: { flexBasis: '100%' },
  switch: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginBottom: 6,
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: Palette.light,
  },
});
