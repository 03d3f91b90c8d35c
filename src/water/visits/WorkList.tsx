/*
 * Lists the work of the chosen zone, with a strip of filters above it and a bar for reports that
 * still wait. The rows come from the caller, while the kept jobs tell which of them are unsent.
 * Those jobs are brought back from the device when the list mounts, and the observers draw the
 * marks and the bar as soon as they are there. Pressing a row is left to the caller; the bar sends
 * by itself, through sendUnsent.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { toast } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { Button } from '../../ui/Button';
import { CheckBox } from '../../ui/CheckBox';
import { EmptyState } from '../../ui/EmptyState';
import { Icon, type IconName } from '../../ui/Icon';
import { ListRow } from '../../ui/ListRow';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { FieldWork } from '../FieldWork';
import { ZonePicker } from '../ZonePicker';
import { sendUnsent } from './FieldVisit';
import { begunJob, restoreJobs, unsentJobs } from './jobs';
import { isOpen, type Kind, stateOf, type Work } from './kinds';
import { stateColor } from './stateColor';

/**
 * The cast after observer keeps Item open, so onPress gets back the caller's own type and not a
 * bare Work.
 */
interface Props<Item> {
  work: FieldWork;
  kind: Kind;
  /**
   * Finished work included: the list filters it out itself.
   */
  items: readonly Item[];
  icon: IconName;
  /**
   * Shown when items is empty and an answer is known, not when finished work is merely hidden.
   */
  empty: string;
  /** Between the zone and the check. */
  children?: ReactNode;
  onPress: (item: Item) => void;
}

/** What is to be done in the chosen zone; what is finished shows when somebody asks for it. */
export const WorkList = observer(function WorkList<Item extends Work>(props: Props<Item>) {
  const { work, kind, items, icon, empty, children, onPress } = props;
  // Also the key of the FlatList, which can't change its number of columns while mounted: a new
  // width mounts it anew.
  const { wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  const [show_ended, setShowEnded] = useState(false);
  // Without the device's store the reports of this run are all there is.
  useEffect(() => void restoreJobs().catch(() => undefined), []);
  // An order with responsable_id 0 is "Pendiente" and stays; with 57 it is "Finalizado" and goes
  // until the box is checked. If that leaves no rows although items has some, the list stays
  // blank.
  const rows = show_ended ? items : items.filter(isOpen);
  return (
    <View style={styles.screen}>
      <View style={[styles.strip, wide && styles.wide]}>
        <View style={wide && styles.zone}>
          <ZonePicker
            zones={work.zones}
            index={work.zone_index}
            onSelect={work.selectZone}
            onNone={() => toast.warning('¡No hay zonas que mostrar!')}
          />
        </View>
        {children && <View style={wide && styles.segments}>{children}</View>}
        <View style={styles.check}>
          <CheckBox dark label="Mostrar finalizadas" checked={show_ended} onPress={() => setShowEnded(!show_ended)} />
        </View>
      </View>
      <Unsent />
      <FlatList
        key={Number(wide)}
        numColumns={wide ? 2 : 1}
        data={rows}
        keyExtractor={({ id }) => String(id)}
        contentContainerStyle={[styles.rows, { paddingBottom: 12 + bottom }]}
        ListEmptyComponent={items.length === 0 ? <Nothing known={work.known} icon={icon} text={empty} /> : null}
        renderItem={({ item }) => (
          <View style={wide && styles.half}>
            <WorkRow kind={kind} item={item} onPress={() => onPress(item)} />
          </View>
        )}
      />
    </View>
  );
}) as <Item extends Work>(props: Props<Item>) => ReactNode;

/** Before the first answer nobody can say that there is nothing to do. */
const Nothing = observer(function Nothing({ known, ...empty }: { known: boolean; icon: IconName; text: string }) {
  if (known) return <EmptyState {...empty} />;
  // A spinner promises an answer, and without a signal none is on its way.
  return network.online ? <LoadingSpinner /> : <EmptyState icon="wifi-off" text="Sin conexión a internet" />;
});

/**
 * "Pendiente" has no entry, so its rows fall back to white, as would a state unknown here.
 */
const GROUNDS: Record<string, string> = { Trabajando: Palette.alert_warning, Finalizado: Palette.alert_success };

/**
 * An observer of its own, because FlatList calls renderItem outside the render of WorkList. So a
 * row gets or loses its "Sin enviar" when the waits of its job changes.
 */
const WorkRow = observer(function WorkRow({ kind, item, onPress }: { kind: Kind; item: Work; onPress: () => void }) {
  // The state comes from the list's row and not from the job: work that was finished offline still
  // looks open here, with "Sin enviar" beside it.
  const state = stateOf(item);
  return (
    <ListRow
      name={item.client ?? ''}
      notes={[
        item.date && `Fecha: ${item.date}`,
        `Zona: ${item.zone ?? ''}`,
        `Número de medidor: ${item.meter_number ?? ''}`,
        `Dirección: ${item.address ?? ''}`,
        <Text key="state">
          Estado: <Text style={{ color: stateColor(state), fontWeight: 'bold' }}>{state}</Text>
          {begunJob(kind, item)?.waits && ' · Sin enviar'}
        </Text>,
      ].filter(Boolean)}
      onPress={onPress}
      style={{ backgroundColor: GROUNDS[state] ?? 'white' }}
    />
  );
});

/** Finished where there was no signal. */
const Unsent = observer(function Unsent() {
  // Holds the jobs of whoever is signed in. Reading them here makes the bar come and go with them;
  // its button is busy while one of them is on its way, even if its own screen sends it.
  const jobs = unsentJobs();
  if (jobs.length === 0) return null;
  return (
    <View style={styles.unsent}>
      <Icon name="cloud-upload-outline" color={Ink.soft} />
      <Text style={[CommonStyles.text, CommonStyles.fill]}>
        {jobs.length === 1 ? '1 trabajo sin enviar' : `${jobs.length} trabajos sin enviar`}
      </Text>
      <Button label="Enviar" icon="send" busy={jobs.some(({ busy }) => busy)} onPress={() => void sendUnsent()} />
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'white' },
  strip: { paddingHorizontal: 12, paddingTop: 10, paddingBottom: 2, backgroundColor: Palette.footer },
  wide: { flexDirection: 'row', gap: 16 },
  zone: { flex: 2 },
  segments: { flex: 3 },
  check: { height: 48, justifyContent: 'center' },
  rows: { flexGrow: 1 },
  half: { width: '50%' },
  unsent: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    backgroundColor: Palette.alert_warning,
    borderBottomWidth: 1,
    borderBottomColor: Palette.divider,
  },
});
