/*
 * Draws one appointment as a row with its title, its times, its people and a menu. stateOf turns
 * the flags of the reservation into one state, and SIGNS gives the word and colour for it, shown
 * as a stamp over the row or as a word after the title. The menu reads the same flags again to
 * choose what can still be done. The row keeps no state of its own: presses go to the agenda it
 * was given.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import type { Reservation } from '../../api/reservation';
import { getPermission } from '../../core/session';
import { textOf } from '../../core/shown';
import { Person } from '../../customers/person';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { useShape } from '../../ui/shape';
import { spoken } from '../../ui/spoken';
import { CommonStyles, linesFor } from '../../ui/styles';
import type { Agenda } from './Agenda';
import { isOwnConsultation, SIGNS, stateOf } from './state';

/**
 * Shared by the card and its menu, which both need the reservation to read and the agenda to act
 * on.
 */
interface Props {
  reservation: Reservation;
  agenda: Agenda;
}

/** An appointment of the agenda. Only where a word beside its title needs a line more does its state change its height. */
export function ReservationCard({ reservation, agenda }: Props) {
  // The width that counts is what the list has left. Upright, a window of 900 is over 640 and gets
  // two columns; sideways, 900 - 360 leaves 540 and the two blocks stand one below the other.
  const { width, landscape } = useShape();
  // Held sideways, the calendar stands beside the list.
  const wide = width - (landscape ? 360 : 0) > 640;
  // A title of blanks alone becomes an empty text and is then treated like a missing one, here and
  // in the menu.
  const title = reservation.title?.trim();
  // The first flag that fits decides: a reservation that is done reads as finished even when it is
  // no longer active.
  const state = stateOf(reservation);
  // Undefined for a pending one, which therefore gets the plain divider colour at its edge and no
  // word.
  const sign = SIGNS[state];
  // Without this permission the row can still be read, but it is neither pressed nor announced as
  // a button.
  const details = getPermission('detailreservation');
  return (
    <View style={[styles.card, { borderLeftColor: sign?.color ?? Palette.divider }]}>
      <Pressable
        accessibilityRole={details ? 'button' : undefined}
        accessibilityLabel={spoken(
          `${title || 'Sin título'}, ${textOf(reservation.customer_name)}`,
          reservation.start_date,
          sign?.text,
        )}
        disabled={!details}
        onPress={() => agenda.detail(reservation)}
        style={({ pressed }) => [styles.body, pressed && CommonStyles.pressed]}
      >
        {/* Below the text, which a phone has no room for elsewhere. */}
        {sign?.stamp && (
          <View style={[styles.stamp, { borderColor: sign.color }]} pointerEvents="none">
            <Text style={[styles.stampText, { color: sign.color }]}>{sign.text}</Text>
          </View>
        )}
        <Text style={[styles.title, !title && styles.untitled]}>
          {title || 'Sin título '}
          {sign && !sign.stamp && (
            <Text style={[styles.sign, { color: sign.color }]}>{` \u00a0${sign.text.replace(' ', '\u00a0')}`}</Text>
          )}
        </Text>
        <View style={wide && styles.columns}>
          <View style={wide && CommonStyles.fill}>
            <Moment label="Desde: " text={reservation.start_date} />
            <Moment label="Hasta: " text={reservation.end_date} />
          </View>
          <View style={wide && CommonStyles.fill}>
            <Line label={`${Person()}: `} text={reservation.customer_name} />
            <Line label="Responsale: " text={reservation.responsable_name} />
          </View>
        </View>
      </Pressable>
      <Menu reservation={reservation} agenda={agenda} />
    </View>
  );
}

/**
 * A missing name leaves the label standing alone. Long names are cut by the line limit, unlike the
 * times below.
 */
const Line = ({ label, text }: { label: string; text: string | null }) => (
  <Text style={styles.line} numberOfLines={linesFor(2)}>
    {label}
    <Text style={styles.value}>{text}</Text>
  </Text>
);

/** The day stands beside the rows already: the eye looks for the hour, which is never cut. */
const Moment = ({ label, text }: { label: string; text: string | null }) => {
  // The first group takes as little as it can, so the second begins at the first hour that runs to
  // the end: "2024-05-03 09:30 AM" gives "2024-05-03 " and "09:30 AM". Without an hour the whole
  // text is the day, and null counts as empty. The hour's blanks are made non-breaking so that it
  // isn't split over two lines.
  const [, day, hour] = /^(.*?)(\d{1,2}:\d{2}.*)?$/.exec(text ?? '') ?? [];
  return (
    <Text style={styles.line}>
      {label}
      {day}
      <Text style={styles.hour}>{hour?.replaceAll(' ', '\u00a0')}</Text>
    </Text>
  );
};

/**
 * Shown to whoever holds at least one of these three permissions. The two consultation entries
 * name no permission of their own, so they depend on this line as well.
 */
function Menu({ reservation, agenda }: Props) {
  if (!['detailreservation', 'editreservation', 'deletereservation'].some(getPermission)) return null;
  const active = isSet(reservation.is_active);
  const done = isSet(reservation.is_done);
  // True for exactly the states pending and confirmed. Editing, cancelling, confirming and
  // starting all hang on it, so none of them is offered once the consultation has begun.
  const waits = active && !done && !isSet(reservation.is_started);
  // True only in the doctor's edition, and there only for the user who is responsible for the
  // appointment.
  const own = isOwnConsultation(reservation);
  return (
    <RowMenu
      title={reservation.title?.trim() || 'Sin título'}
      entries={[
        {
          label: 'Ver detalles',
          icon: 'text-box-outline',
          needs: 'detailreservation',
          onPress: () => agenda.detail(reservation),
        },
        waits && {
          label: 'Editar cita',
          icon: 'pencil',
          needs: 'editreservation',
          onPress: () => agenda.edit(reservation),
        },
        waits && {
          label: 'Cancelar cita',
          icon: 'calendar-remove',
          needs: 'deletereservation',
          danger: true,
          onPress: () => void agenda.cancel(reservation),
        },
        waits &&
          !isSet(reservation.is_confirm) && {
            label: 'Confirmar cita',
            icon: 'calendar-check',
            needs: 'confirmreservation',
            onPress: () => void agenda.confirm(reservation),
          },
        waits &&
          own && {
            label: 'Empezar Consulta',
            icon: 'stethoscope',
            onPress: () => void agenda.start(reservation),
          },
        active &&
          !done &&
          !waits &&
          own && {
            label: 'Ver Consulta',
            icon: 'stethoscope',
            // Active, not done and no longer waiting leaves just the started ones. Starting and
            // viewing a consultation are therefore never offered together.
            onPress: () => agenda.openConsultation(reservation),
          },
      ]}
    />
  );
}

/**
 * The stamp is taken out of the flow, so it adds no height to the row. It hangs from the middle,
 * and its negative margin lifts it by roughly half its own height.
 */
const styles = StyleSheet.create({
  card: {
    flex: 1,
    flexDirection: 'row',
    backgroundColor: 'white',
    borderLeftWidth: 5,
    borderBottomWidth: 1,
    borderBottomColor: Palette.divider,
  },
  body: { flex: 1, paddingHorizontal: 10, paddingVertical: 7, justifyContent: 'center' },
  title: { fontSize: 16, fontWeight: 'bold', color: Palette.primary_text },
  untitled: { color: Ink.faint },
  sign: { fontSize: 14 },
  columns: { flexDirection: 'row', gap: 12 },
  line: { fontSize: 14, lineHeight: 19, color: Ink.faint },
  value: { color: Palette.primary_text },
  hour: { color: Palette.primary_text, fontWeight: 'bold' },
  stamp: {
    position: 'absolute',
    right: 4,
    top: '50%',
    marginTop: -16,
    borderWidth: 2.5,
    borderRadius: 8,
    paddingHorizontal: 10,
    paddingVertical: 2,
    opacity: 0.6,
    transform: [{ rotate: '335deg' }],
  },
  stampText: { fontSize: 18, fontWeight: 'bold' },
});
