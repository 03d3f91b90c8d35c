/*
 * Lets somebody enter or change an appointment in three sections: who it is for, which services it
 * has and when it takes place. One Booking, made from the scene's inputs, holds the form and is
 * handed to each section. The sections read its values and pass choices back through its methods,
 * keeping only the state of their pickers themselves. As observers they draw again when the values
 * they read change, so a section must read them while it renders.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AppConfig, Edition } from '../../core/config';
import { currencyFormat } from '../../core/money';
import type { SceneInputs } from '../../core/scenes';
import { quantityText } from '../../core/shown';
import { CustomerPicker } from '../../customers/CustomerPicker';
import { Person, person } from '../../customers/person';
import { amountOf, durationText, totalOf } from '../../sale/services/booked';
import { ServicePicker } from '../../sale/services/ServicePicker';
import { ServiceRow } from '../../sale/services/ServiceRow';
import { CompanyField } from '../../ui/CompanyField';
import { EmptyState } from '../../ui/EmptyState';
import { FormField, FormScreen, Place } from '../../ui/FormScreen';
import { PhoneNoticeField } from '../../ui/PhoneNoticeField';
import { PickerButton } from '../../ui/PickerButton';
import { Portal } from '../../ui/Portal';
import { Palette } from '../../ui/palette';
import { Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { UserPicker } from '../../ui/UserPicker';
import { Booking } from './Booking';
import { MomentField } from './MomentField';

export default observer(function AddReservationScreen(inputs: SceneInputs['addReservation']) {
  // The initializer runs on the first render only, so what has been typed outlives later renders.
  // Inputs that change while the screen is mounted don't reach this Booking.
  const [booking] = useState(() => new Booking(inputs));
  const { form } = booking;
  return (
    <FormScreen
      title={booking.isNew ? 'Agregar cita' : 'Editar cita'}
      form={form}
      onBack={() => void form.leave()}
      onSave={() => void booking.save()}
    >
      <General booking={booking} />
      <Services booking={booking} />
      <Duration booking={booking} />
    </FormScreen>
  );
});

interface Props {
  booking: Booking;
}

/**
 * Both pickers stand at the end of the section and show themselves by one shared state. The
 * customer may be null, as when it has been removed: the button then falls back to its empty text
 * and the phone notice can't be edited.
 */
const General = observer(function General({ booking }: Props) {
  const { form, company } = booking;
  const { company_index, user, customer } = form.values;
  // One value for two pickers, so they can't be open together; undefined means that both are
  // closed.
  const [picking, setPicking] = useState<'user' | 'customer'>();
  const close = () => setPicking(undefined);
  return (
    <Section title="Información general de la cita">
      <View style={styles.company}>
        <CompanyField index={company_index} onSelect={booking.selectCompany} />
      </View>
      <View style={[CommonStyles.columns, styles.body]}>
        <FormField form={form} name="title" half label="Asunto de la cita" placeholder="Título de la cita" />
        <Place name="user" half>
          <PickerButton
            label="Responsable"
            icon={AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR ? 'doctor' : 'account'}
            chosen={user.name}
            empty="Responsable"
            onPress={() => setPicking('user')}
          />
        </Place>
      </View>
      <View style={[CommonStyles.columns, styles.body]}>
        <Place name="customer" half>
          <PickerButton
            label={Person()}
            required
            icon="account-heart-outline"
            chosen={customer?.name}
            empty={`Seleccione un ${person()}`}
            error={form.marks.customer}
            onPress={() => setPicking('customer')}
          />
        </Place>
        <Place name="phone" half>
          <PhoneNoticeField notice={booking.notice} editable={customer !== null} />
        </Place>
      </View>
      <UserPicker
        visible={picking === 'user'}
        company={company}
        selectUser={(chosen) => {
          // The booking gets the choice first, then the picker closes. Closing is left to this
          // handler, since the state that shows the picker lives here.
          booking.selectUser(chosen);
          close();
        }}
        close={close}
      />
      <Portal>
        <CustomerPicker
          visible={picking === 'customer'}
          update={false}
          add
          company={company}
          customer={customer}
          selectCustomer={(chosen) => {
            // A chosen customer closes the picker, whereas removing one through deleteCustomer
            // only sets null and leaves the picker's state as it is.
            booking.selectCustomer(chosen);
            close();
          }}
          deleteCustomer={() => booking.selectCustomer(null)}
          close={close}
        />
      </Portal>
    </Section>
  );
});

/**
 * Lists the booked lines with quantity, duration and price, then their total, or an empty state
 * instead of a total of zero when there are none. Rows are keyed by line.id, so two lines with the
 * same id would confuse React about which row is which.
 */
const Services = observer(function Services({ booking }: Props) {
  const { company } = booking;
  const { services } = booking.form.values;
  const [picking, setPicking] = useState(false);
  const close = () => setPicking(false);
  return (
    <Section title="Servicios de la cita" note="Servicios" onAdd={() => setPicking(true)}>
      {services.map((line) => (
        <ServiceRow
          key={line.id}
          line={line}
          company={company}
          onRemove={() => booking.removeService(line)}
          note={`Cantidad: ${quantityText(line.quantity)}\nDuración: ${durationText(line)}\nPrecio: ${company.currency} ${currencyFormat(amountOf(line))}`}
        />
      ))}
      {services.length > 0 ? (
        <Text style={styles.total}>
          Total: {company.currency}
          {currencyFormat(totalOf(services))}
        </Text>
      ) : (
        <EmptyState icon="alert-outline" text="¡No hay servicios seleccionados" />
      )}
      <ServicePicker
        visible={picking}
        company={company}
        selectService={(service) => {
          // Whether the service becomes a new line or alters one is up to the booking; this
          // section just draws form.values.services again.
          booking.selectService(service);
          close();
        }}
        close={close}
      />
    </Section>
  );
});

/**
 * Start and end each have one handler for the day and another for the time, so changing one part
 * doesn't require the other. The fields hold no moment of their own here: they show what the
 * booking has made of the last change.
 */
const Duration = observer(function Duration({ booking }: Props) {
  const { form, today } = booking;
  const { start, end } = form.values;
  return (
    <Section title="Duración de la cita">
      <View style={[CommonStyles.columns, styles.body, styles.company]}>
        <Place name="start" half>
          <MomentField
            label="Fecha de inicio"
            value={start}
            today={today}
            onDay={booking.setStartDay}
            onTime={booking.setStartTime}
          />
        </Place>
        <Place name="end" half>
          <MomentField
            label="Fecha de finalización"
            value={end}
            today={today}
            onDay={booking.setEndDay}
            onTime={booking.setEndTime}
          />
        </Place>
      </View>
      <View style={styles.body}>
        <FormField
          form={form}
          name="observation"
          label="Información adicional"
          placeholder
          multiline
          numberOfLines={6}
        />
      </View>
    </Section>
  );
});

/**
 * The company style also serves the columns of the duration section, where it follows body and
 * adds the space above. A change to its padding moves both places.
 */
const styles = StyleSheet.create({
  company: { paddingTop: 12, paddingHorizontal: 12 },
  body: { paddingHorizontal: 12 },
  total: {
    padding: 12,
    textAlign: 'right',
    fontSize: 18,
    fontWeight: 'bold',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
});
