/*
 * Shows one appointment for reading only: its general facts, the customer, and the services booked
 * with their total. All of it comes from the reservation and the company handed over with the
 * scene, and nothing is loaded here. Most values pass through Known, while amounts and quantities
 * are formatted on the way into the service rows. The back button is given a result that asks for
 * a refresh.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { UploadPaths } from '../../api/paths';
import { AppConfig, Edition } from '../../core/config';
import type { SceneInputs } from '../../core/scenes';
import { moneyText, quantityText, textOf } from '../../core/shown';
import { person } from '../../customers/person';
import { useBackButton } from '../../platform/backButton';
import { totalOf } from '../../sale/services/booked';
import { ServiceRow } from '../../sale/services/ServiceRow';
import { EmptyState } from '../../ui/EmptyState';
import { HeaderBar } from '../../ui/HeaderBar';
import { leave, leaveWith } from '../../ui/leave';
import { Palette } from '../../ui/palette';
import { Facts, Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { Known } from '../Known';

/**
 * Whoever opens this scene has to supply both inputs, as its type in SceneInputs demands. The
 * company is only passed on to the service rows; the company name and photo among the facts are
 * those that the reservation carries itself.
 */
export default function ReservationDetailScreen({ reservation, company }: SceneInputs['reservationDetail']) {
  // Added to the 16 of padding below the content, so that the end of the list can be scrolled
  // clear of the system's own bar: an inset of 34 makes 50.
  const { bottom } = useSafeAreaInsets();
  // With no services given, an empty list takes their place, so the rows, the count and the total
  // can all use it without a check. An empty list shows a notice in place of a total of nothing.
  const services = reservation.services ?? [];
  // Used for the price of each line and for the total alike, so the two can't show different
  // currencies. It is the reservation's own and not read from the company input.
  const currency = reservation.company_currency;
  // The agenda may have changed meanwhile.
  useBackButton(leaveWith({ refresh: 1 }));
  // The identification stands inside a label, which is built as text, so it brings its own "No
  // definido" where the other facts leave a missing value to Known. It is trimmed first, because
  // blanks alone would otherwise count as an answer. The company's icon is a hospital in the
  // doctor's edition and a store in the others. Service rows are keyed by id, so no two lines may
  // share one.
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="Detalle de la cita" onBack={leave} />
      <ScrollView contentContainerStyle={[styles.body, { paddingBottom: 16 + bottom }]}>
        <Section title="Información general de la cita">
          <Facts
            facts={[
              { label: 'Asunto de la cita', value: <Known value={reservation.title} />, icon: 'text-short' },
              { label: 'Fecha de la cita', value: <Known value={reservation.creation_date} />, icon: 'calendar' },
              {
                label: 'Compañía',
                value: <Known value={reservation.company_name} />,
                icon: AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR ? 'hospital-building' : 'store',
                photo: { folder: UploadPaths.COMPANY_URL, file: reservation.company_photo_url },
              },
              {
                label: 'Responsable',
                value: <Known value={reservation.responsable_name} />,
                icon: 'account',
                photo: { folder: UploadPaths.USER_URL, file: reservation.responsable_photo_url },
              },
              { label: 'Fecha y hora de inicio', value: <Known value={reservation.start_date} />, icon: 'clock-start' },
              { label: 'Fecha y hora de salida', value: <Known value={reservation.end_date} />, icon: 'clock-end' },
            ]}
          />
          <Facts
            facts={[
              { label: 'Observaciones', value: <Known value={reservation.observation} />, icon: 'note-text-outline' },
            ]}
          />
        </Section>
        <Section title={`Información del ${person()}`}>
          <Facts
            facts={[
              {
                label: `Identificación: ${textOf(reservation.customer_identification).trim() || 'No definido'}`,
                value: (
                  <Text style={CommonStyles.textBold}>
                    <Known value={reservation.customer_name} />
                  </Text>
                ),
                icon: 'account',
                photo: { folder: UploadPaths.CUSTOMER_URL, file: reservation.customer_photo_url },
              },
              { label: 'Número de teléfono', value: <Known value={reservation.customer_phone} />, icon: 'phone' },
              {
                label: 'Correo electrónico',
                value: <Known value={reservation.customer_email} />,
                icon: 'email-outline',
              },
            ]}
          />
        </Section>
        <Section title="Servicios">
          {services.map((line) => (
            <ServiceRow
              key={line.id}
              line={line}
              company={company}
              note={`Cant: ${quantityText(line.quantity)}\nPrecio: ${moneyText(currency, line.price)}`}
            />
          ))}
          {services.length > 0 ? (
            <Text style={styles.total}>Total: {moneyText(currency, totalOf(services))}</Text>
          ) : (
            <EmptyState icon="room-service-outline" text="No hay servicios relacionados" />
          )}
        </Section>
      </ScrollView>
    </View>
  );
}

/**
 * The content is held to a width of 1000 and centred: a window of 1400 leaves 200 free at either
 * side. The bottom padding set in the screen comes later in the style list and replaces the one
 * given here.
 */
const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  body: { width: '100%', maxWidth: 1000, alignSelf: 'center', padding: 16 },
  total: { padding: 12, textAlign: 'right', fontSize: 18, fontWeight: 'bold', backgroundColor: Palette.light },
});
