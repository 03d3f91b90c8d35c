/*
 * Draws the form that adds or edits a work order. The screen makes one `WorkOrder` and hands it to
 * its sections, which read values and marks from `order.form` and send changes back through the
 * form fields or the order's methods. Two answers steer the rest: the quantity of STB opens serial
 * slots and inventory photos, and the package opens the device fields. The package is chosen in a
 * picker that lies beside the form and not inside it.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import type { DeviceKey } from '../api/installation';
import { shownPhoto } from '../core/Photo';
import type { SceneInputs } from '../core/scenes';
import { Field } from '../ui/Field';
import { FormField, FormScreen, FormSelect, Place } from '../ui/FormScreen';
import { PhotoGrid } from '../ui/PhotoGrid';
import { PickerButton } from '../ui/PickerButton';
import { Palette } from '../ui/palette';
import { SearchPicker } from '../ui/SearchPicker';
import { Section } from '../ui/Section';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { plans } from './orderService';
import { CATEGORIES, CONSUMABLES, ORDER_TYPES, QUANTITIES } from './record';
import { WorkOrder } from './WorkOrder';

interface Props {
  order: WorkOrder;
}

/**
 * Without an `id` this is a new order, so there is no loading state to show. The package picker
 * wants a `name`, so each plan is given one from `nombre`; `onSelect` takes it off again before
 * the plan reaches the order. Until `plans` has a value, the picker gets null instead of an empty
 * list.
 */
export default observer(function AddOrderScreen({ id }: SceneInputs['addOrder']) {
  // The initializer keeps one order for as long as the screen is mounted, so typed values survive
  // each redraw. A changed `id` alone wouldn't make another order; the screen has to be mounted
  // anew.
  const [order] = useState(() => new WorkOrder(id));
  // `void` drops the promise, since React takes whatever an effect returns for its cleanup
  // function. `order` keeps its identity, so redraws don't resume it again.
  useEffect(() => void order.resume(), [order]);
  return (
    <>
      <FormScreen
        title={id ? 'Editar orden' : 'Agregar orden'}
        form={order.form}
        load={id ? order.loading : undefined}
        onBack={() => void order.leave()}
        onSave={() => void order.addOrder()}
      >
        <General order={order} />
        <Inventory order={order} />
        <Section title="Consumibles" icon="screw-flat-top">
          <View style={styles.body}>
            <Pairs>
              {CONSUMABLES.map(({ key, label, placeholder }) => (
                <FormField
                  key={key}
                  form={order.form}
                  name={key}
                  label={label}
                  placeholder={placeholder}
                  inputMode="numeric"
                  selectTextOnFocus
                  half
                />
              ))}
            </Pairs>
          </View>
        </Section>
        <Text style={[CommonStyles.textBold, styles.heading]}>Fotografías</Text>
        <Photos order={order} />
      </FormScreen>
      <SearchPicker
        visible={order.plan_modal}
        title="Seleccionar paquete"
        items={plans.value?.map((plan) => ({ ...plan, name: plan.nombre })) ?? null}
        failed={plans.failed}
        onRetry={() => void plans.start()}
        isSelected={({ nombre }) => nombre === order.form.values.plan?.nombre}
        onSelect={({ name: _name, ...plan }) => order.selectPlan(plan)}
        onClose={order.closePlans}
        empty="No hay paquetes que mostrar"
      />
    </>
  );
});

/** Two side by side where they fit, never three. */
const Pairs = ({ children }: { children: ReactNode[] }) =>
  children.map(
    (field, place) =>
      place % 2 === 0 && (
        // biome-ignore lint/suspicious/noArrayIndexKey: fields keep their places
        <View key={place} style={CommonStyles.columns}>
          {field}
          {children[place + 1]}
        </View>
      ),
  );

/**
 * `as const` keeps 'words' a literal type; as a plain string it wouldn't fit the property once
 * spread.
 */
const typed = { autoCapitalize: 'words', autoCorrect: false, required: true } as const;

/**
 * The quantity also goes through `order.selectQuantity`. Its `quantity_index` is used as a count
 * further down, so the value of a choice must equal the number of serial slots it opens. The
 * package isn't a form field but a button, so its place, chosen text and error mark are wired by
 * hand.
 */
const General = observer(function General({ order }: Props) {
  const { form } = order;
  return (
    <Section title="Información general de la orden" icon="information">
      <View style={styles.body}>
        <View style={CommonStyles.columns}>
          <FormField form={form} name="order_number" label="Número de orden" placeholder {...typed} half />
          <FormField
            form={form}
            name="customer_identification"
            label="Cédula del cliente"
            placeholder
            {...typed}
            half
          />
        </View>
        <FormSelect form={form} name="order_type_index" label="Tipo de orden" items={ORDER_TYPES} required />
        <View style={CommonStyles.columns}>
          <FormSelect
            form={form}
            name="quantity_index"
            label="Cantidad de STB"
            items={QUANTITIES}
            onSelect={order.selectQuantity}
            required
            half
          />
          <Place name="plan" half>
            <PickerButton
              label="Paquete"
              required
              chosen={form.values.plan?.nombre}
              empty="Seleccione una opción"
              error={form.marks.plan}
              onPress={order.getPlan}
            />
          </Place>
        </View>
      </View>
    </Section>
  );
});

const Inventory = observer(function Inventory({ order }: Props) {
  // Read here, inside an observer, so that choosing another package redraws both devices. `Device`
  // itself isn't an observer and gets the outcome as `enabled`; observable values read directly in
  // it wouldn't be tracked.
  const { plan } = order.form.values;
  return (
    <Section title="Inventario" icon="package-variant">
      <View style={styles.body}>
        <Serials order={order} name="stb" label="STB" />
        <Serials order={order} name="smartcard" label="SMARTCARD" />
        <Device
          order={order}
          label="IMEI INTERNET"
          enabled={isSet(plan?.is_internet)}
          serial={['imei_internet', 'IMEI']}
          sim="sim_imei_internet"
        />
        <Device
          order={order}
          label="LFI INTERNET"
          enabled={isSet(plan?.is_lfi)}
          serial={['lfi_internet', 'LFI']}
          sim="sim_lfi_internet"
        />
      </View>
    </Section>
  );
});

interface SerialsProps extends Props {
  /**
   * One key for three things: the list of serials, the error mark and the place in the form.
   */
  name: 'stb' | 'smartcard';
  label: string;
}

/**
 * Draws every slot of the list but opens just the first `quantity`: with 2, slots 1 and 2 can be
 * typed in and the others are locked. The group has a single mark, which is narrowed to the open
 * slots that are still blank. With quantity 3 and the serials 'A1', ' ' and 'B2', a mark turns
 * only the second one red.
 */
const Serials = observer(function Serials({ order, name, label }: SerialsProps) {
  const { values, marks } = order.form;
  // Nothing chosen yet counts as 0, which locks all slots.
  const quantity = values.quantity_index ?? 0;
  return (
    <Place name={name}>
      <Text style={styles.label}>{label}</Text>
      <Pairs>
        {values[name].map((serial, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the place is what a slot is known by
          <View key={place} style={CommonStyles.column}>
            <Field
              accessibilityLabel={`${label} ${place + 1}`}
              placeholder={label}
              prefix={`${place + 1}.`}
              autoCapitalize="words"
              autoCorrect={false}
              editable={place < quantity}
              error={!!marks[name] && place < quantity && !serial.trim()}
              value={serial}
              onChangeText={(text) => order.setSerial(name, place, text)}
            />
          </View>
        ))}
      </Pairs>
    </Place>
  );
});

interface DeviceProps extends Props {
  label: string;
  enabled: boolean;
  /**
   * Name and placeholder travel together because they differ between devices; the SIM field has
   * the same placeholder in both, so `sim` is a name alone.
   */
  serial: [name: DeviceKey, placeholder: string];
  sim: DeviceKey;
}

/**
 * Both fields open and lock together. The spoken label joins device and placeholder, as in 'LFI
 * INTERNET: Sim internet', because the placeholder alone would sound the same for both devices.
 */
const Device = ({ order: { form }, label, enabled, serial: [name, placeholder], sim }: DeviceProps) => (
  <>
    <Text style={styles.label}>{label}</Text>
    <View style={CommonStyles.columns}>
      {(
        [
          [name, placeholder],
          [sim, 'Sim internet'],
        ] as const
      ).map(([key, text]) => (
        <FormField
          key={key}
          form={form}
          name={key}
          accessibilityLabel={`${label}: ${text}`}
          placeholder={text}
          autoCapitalize="words"
          autoCorrect={false}
          editable={enabled}
          half
        />
      ))}
    </View>
  </>
);

const Photos = observer(function Photos({ order }: Props) {
  const { wide } = useShape();
  const { values, marks } = order.form;
  const quantity = values.quantity_index ?? 0;
  // Inventory photos depend on the quantity, so that category stays away while it is 0; the others
  // are always drawn.
  return CATEGORIES.filter(({ key }) => key !== 'inventory' || quantity > 0).map(({ key, title, icon }) => {
    // Four slots and two more for each STB: a quantity of 3 shows up to 10. The cut starts at the
    // front, so the place pressed in the grid is also the place in the full list, as `selectPhoto`
    // needs. A slot with a `photo_url` shows that one even if it has an `image` too. A mark frames
    // all photos of its category.
    const slots = key === 'inventory' ? values[key].slice(0, 2 * quantity + 4) : values[key];
    return (
      <Place key={key} name={key}>
        <Section title={title} icon={icon} error={marks[key]}>
          <View style={styles.photos}>
            <PhotoGrid
              photos={slots.map(({ image, photo_url }) => ({
                ...(photo_url ? shownPhoto(photo_url) : { uri: image ? image.uri : '' }),
                frame: marks[key] ? Palette.danger : undefined,
              }))}
              columns={wide ? 4 : 2}
              onPress={(place) => void order.selectPhoto(key, place)}
            />
          </View>
        </Section>
      </Place>
    );
  });
});

const styles = StyleSheet.create({
  body: { padding: 12, paddingBottom: 0 },
  heading: { fontSize: 20, marginBottom: 12 },
  photos: { padding: 12 },
  label: { ...CommonStyles.textBold, marginBottom: 6 },
});
