/*
 * Lists the jobs of one service on a repair order as cards, where switches say what is done on the
 * vehicle. A single Jobs object, made when the screen mounts, holds the list, the touches under
 * way and the job whose notes are being written; the cards call its methods and redraw from what
 * they read of the job. Worked-on jobs also get a menu and a state line, and an opened card adds
 * mechanics, notes and prices. The trade supplies wording and decides whether there is a second
 * switch.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { decimal, isSet } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderServiceItem, RepairOrder, ServiceItemMechanic } from '../../api/workshop/records';
import { currencyFormat } from '../../core/money';
import { Avatar } from '../../ui/Avatar';
import { Icon } from '../../ui/Icon';
import { ListScreen } from '../../ui/ListScreen';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { CommonStyles, longestWord } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { isWorkedOn, Jobs } from './Jobs';
import { NotesDialog } from './NotesDialog';
import { StateLine } from './StateLine';
import { NAMELESS, stateOf } from './state';
import { peopleWord, type Trade } from './trade';

/**
 * The order and service go to Jobs, while the trade goes to the cards for their words. Of the
 * service, an id and a name are enough.
 */
interface Props {
  order: RepairOrder;
  service: { id: number; name: string };
  trade: Trade;
}

/** What a service consists of, and what of it is done on the order's vehicle. */
export const JobsScreen = observer(function JobsScreen({ order, service, trade }: Props) {
  // Made once, through the initializer: building Jobs in the render itself would lose the loaded
  // list and the touches in progress at the next redraw. In return, a new order or service passed
  // to a mounted screen is not picked up.
  const [jobs] = useState(() => new Jobs(order, service));
  return (
    <ListScreen
      title={service.name.toUpperCase()}
      search
      cards
      list={jobs.list}
      returns={{ refresh: 1, action: Is.ACTION_SERVICE_ITEM }}
      keyOf={({ id }) => id}
      icon="car-wrench"
      empty="No hay servicios que mostrar"
      renderRow={(job) => <Card job={job} jobs={jobs} trade={trade} />}
    >
      <NotesDialog job={jobs.noted} onPressClose={jobs.closeNotes} onPressSave={(text) => void jobs.saveNotes(text)} />
    </ListScreen>
  );
});

/**
 * An observer of its own, because renderRow runs inside ListScreen, where the observer around
 * JobsScreen doesn't track what is read. A change to one job can then redraw its card alone.
 */
const Card = observer(function Card({ job, jobs, trade }: { job: OrderServiceItem; jobs: Jobs; trade: Trade }) {
  // Kept in the card and not on the job, so a card that is unmounted and mounted again starts
  // closed.
  const [open, setOpen] = useState(false);
  // Decides both the menu and the state line, so the two appear and vanish together.
  const worked = isWorkedOn(job);
  // A trade without this word gets no second switch, since the word is both its label and the
  // condition for drawing it.
  const { observation } = trade;
  return (
    <View style={[CommonStyles.card, styles.card]}>
      <View style={CommonStyles.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={job.name || NAMELESS}
          aria-expanded={open}
          onPress={() => setOpen(!open)}
          style={({ pressed }) => [styles.head, pressed && CommonStyles.pressed]}
        >
          <Icon name={open ? 'chevron-up' : 'chevron-down'} color={Ink.faint} />
          <Text style={[CommonStyles.textBold, CommonStyles.fill]}>{job.name || NAMELESS}</Text>
        </Pressable>
        {worked && (
          <RowMenu
            title={job.name}
            entries={[
              { label: trade.people.one, icon: 'account-hard-hat', onPress: () => jobs.openPeople(job) },
              { label: 'Estado', icon: 'progress-clock', onPress: () => jobs.openWork('serviceStatus', job) },
              { label: 'Precio', icon: 'cash', onPress: () => jobs.openWork('servicePrice', job) },
              { label: 'Producto', icon: 'package-variant', onPress: () => jobs.openWork('productsOrder', job) },
              { label: 'Nota', icon: 'note-edit-outline', onPress: () => jobs.writeNotes(job) },
            ]}
          />
        )}
      </View>
      <View style={styles.switches}>
        <Switch job={job} jobs={jobs} kind="is_repair" label={trade.work} />
        {observation && <Switch job={job} jobs={jobs} kind="is_observation" label={observation} />}
      </View>
      {worked && (
        <View style={styles.state}>
          <StateLine state={stateOf(job.status)} />
        </View>
      )}
      {open && <Details job={job} trade={trade} />}
    </View>
  );
});

/**
 * The kind names the field of the job that the switch shows, and the same name goes to
 * jobs.switch, so what is read and what is changed can't drift apart.
 */
interface SwitchProps {
  job: OrderServiceItem;
  jobs: Jobs;
  kind: 'is_repair' | 'is_observation';
  label: string;
}

/**
 * Shows the job's own field and keeps no copy of it, so the position follows the job and not the
 * finger. Busyness is asked for the whole job: while one switch is being stored, its neighbour is
 * locked too.
 */
const Switch = observer(function Switch({ job, jobs, kind, label }: SwitchProps) {
  // The basis makes two switches share a row when both fit and wrap otherwise. If longestWord
  // gives 90, each asks for 52 + 90 = 142; two need 284, so they stand side by side once the row
  // has that much inside its padding. The 16 must match the font size of the label style.
  return (
    <ToggleRow style={[styles.switch, { flexBasis: BESIDE_LABEL + longestWord(label, 16) }]}>
      <Toggle
        label={label}
        value={isSet(job[kind])}
        disabled={jobs.touches.isBusy(job)}
        onChange={(on) => void jobs.switch(job, kind, on)}
      />
      <Text style={styles.label}>{label}</Text>
    </ToggleRow>
  );
});

/**
 * Drawn while the card is open. The mechanics' heading stays even with nobody assigned, whereas
 * notes and prices are left out when there are none.
 */
const Details = observer(function Details({ job, trade }: { job: OrderServiceItem; trade: Trade }) {
  const people = job.mechanics ?? [];
  // A missing or unreadable amount becomes 0, and a total of 0 hides the whole price block,
  // subtotal included.
  const total = decimal(job.total) || 0;
  // Used as the amount before tax, and the tax is worked out as the difference: a total of 116
  // with 100 here shows a subtotal of 100 and a tax of 16.
  const net = decimal(job.price_iva) || 0;
  return (
    <View style={styles.details}>
      <Text style={styles.heading}>{peopleWord(trade, people.length)}</Text>
      {people.map((person, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two may have one name, and they keep no state
        <Person key={position} person={person} />
      ))}
      {!!job.notes && (
        <>
          <Text style={styles.heading}>Notas del servicio</Text>
          <Text style={styles.notes}>{job.notes}</Text>
        </>
      )}
      {total !== 0 && (
        <>
          <Text style={styles.heading}>Precio del servicio</Text>
          <Text style={styles.amount}>Sub-total: {currencyFormat(net)}</Text>
          <Text style={styles.amount}>Impuesto: {currencyFormat(total - net)}</Text>
          <Text style={[styles.amount, styles.total]}>Total: {currencyFormat(total)}</Text>
        </>
      )}
    </View>
  );
});

/**
 * Hours and minutes are printed as they come, without padding: 2 and 5 read "2: 5". The state is
 * the mechanic's own and may differ from that of the job.
 */
const Person = ({ person: { name, photo_url, status_id, hours, minutes } }: { person: ServiceItemMechanic }) => (
  <View style={styles.person}>
    <Avatar folder="" file={photo_url} name={name} size={40} round />
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.text}>{name}</Text>
      <StateLine state={stateOf(status_id)} />
    </View>
    <Text style={CommonStyles.text}>{` ${hours}: ${minutes}`}</Text>
  </View>
);

/** The switch and its distance. */
const BESIDE_LABEL = 52;

/**
 * The gap of 10 in the switch style is part of BESIDE_LABEL, so changing one calls for changing
 * the other.
 */
const styles = StyleSheet.create({
  card: { marginTop: 10, marginHorizontal: 8, paddingBottom: 6 },
  head: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 52, paddingHorizontal: 12 },
  switches: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: 12 },
  switch: { flexDirection: 'row', alignItems: 'center', gap: 10, flexGrow: 1 },
  label: { fontSize: 16, color: Palette.primary_text },
  state: { paddingHorizontal: 12, paddingVertical: 6 },
  details: {
    marginTop: 6,
    marginHorizontal: 12,
    paddingBottom: 8,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  heading: { marginTop: 10, marginBottom: 4, fontSize: 15, fontWeight: 'bold', color: Ink.soft },
  person: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 4 },
  notes: { fontSize: 16, textAlign: 'justify', color: Palette.primary_text },
  amount: { fontSize: 16, textAlign: 'right', color: Palette.primary_text },
  total: { fontWeight: 'bold', color: Ink.stop },
});
