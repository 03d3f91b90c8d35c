import { compareStructural, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { memo, type ReactElement, useEffect, useRef, useState } from 'react';
import { FlatList, ScrollView, StyleSheet, Text, View } from 'react-native';
import { toast } from '../../platform/dialogs';
import { Avatar } from '../../ui/Avatar';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { Icon, type IconName } from '../../ui/Icon';
import { Legend } from '../../ui/Legend';
import { ListRow } from '../../ui/ListRow';
import { AddButton, LoadingOrFailed } from '../../ui/ListView';
import { late } from '../../ui/late';
import { MoreButton } from '../../ui/MoreButton';
import { Overlay } from '../../ui/Overlay';
import { Portal } from '../../ui/Portal';
import { ProgressRing } from '../../ui/ProgressRing';
import { Ink, Palette } from '../../ui/palette';
import { SearchField } from '../../ui/SearchField';
import { Options } from '../../ui/SelectField';
import { useShape } from '../../ui/shape';
import { CommonStyles, searchedList } from '../../ui/styles';
import { TabStrip } from '../../ui/TabStrip';
import { FieldReportDialog } from '../FieldReportDialog';
import { ZonePicker } from '../ZonePicker';
import type { Download } from './Download';
import { failureReports } from './FailureReports';
import { MeterReading } from './MeterReading';
import { ReadingFormView } from './ReadingFormView';
import { type CustomerRow, type ReadingRow, Sync } from './store';
import { upload } from './Upload';

/** The state of a reading, in the order of the legend. */
const STATES: { is_sync: number; icon: IconName; color: string; text: string }[] = [
  { is_sync: Sync.WAITS, icon: 'check', color: Ink.faint, text: 'Registrado pero no guardado' },
  { is_sync: Sync.REFUSED, icon: 'close', color: Ink.stop, text: 'Error al guardar' },
  { is_sync: Sync.SAVED, icon: 'check', color: Ink.go, text: 'Guardó correctamente' },
  { is_sync: Sync.EXISTS, icon: 'check-all', color: '#9a5b00', text: 'Ya había sido registrado' },
  { is_sync: Sync.ZERO, icon: 'refresh', color: '#0b63b0', text: 'Monto en 0, verificar medición' },
];

const TABS = [
  { icon: 'clipboard-check-outline', title: 'REGISTROS REALIZADOS' },
  { icon: 'clipboard-clock-outline', title: 'REGISTROS PENDIENTES' },
] as const;

/** Reads the meters of a zone, with or without a signal. */
export const MeterReadingTab = observer(function MeterReadingTab({ company_id }: { company_id: number }) {
  const [reading] = useState(() => new MeterReading());
  const { wide } = useShape();
  useEffect(() => reading.start(), [reading]);
  // Without the device's store there is nothing to bring back.
  useEffect(() => void failureReports.restore().catch(() => undefined), []);
  if (reading.loading || reading.failed) return <LoadingOrFailed failed={reading.failed} onRetry={reading.open} />;
  return (
    <View style={CommonStyles.fill}>
      {wide ? (
        <View style={styles.columns}>
          <ScrollView style={styles.left} keyboardShouldPersistTaps="handled">
            <Top reading={reading} company_id={company_id} />
          </ScrollView>
          <Lists reading={reading} />
        </View>
      ) : (
        <Lists reading={reading} header={<Top reading={reading} company_id={company_id} />} />
      )}
      <Actions reading={reading} company_id={company_id} />
      <UploadProgress />
      <DownloadDialog download={reading.download} />
      <FailureDialog company_id={company_id} />
    </View>
  );
});

interface Props {
  reading: MeterReading;
  company_id: number;
}

const Top = observer(function Top({ reading, company_id }: Props) {
  const zones = reading.zones.map(({ waiting, name, ...zone }) => ({
    ...zone,
    name: waiting ? `${name ?? ''} (${waiting} sin enviar)` : (name ?? ''),
  }));
  return (
    <View style={styles.form}>
      <ZonePicker
        zones={zones}
        index={reading.zone_index}
        onSelect={reading.onChangeZone}
        onNone={() => toast.warning('¡Advertencia!', '¡No hay zonas que mostrar!')}
      />
      <ReadingFormView form={reading.form} />
      <UnsentFailures company_id={company_id} />
    </View>
  );
});

const UnsentFailures = observer(function UnsentFailures({ company_id }: { company_id: number }) {
  const { length } = failureReports.unsent;
  if (length === 0) return null;
  return (
    <View style={styles.unsent} role="status">
      <Icon name="cloud-alert" color={Ink.stop} />
      <Text style={[CommonStyles.text, CommonStyles.fill]}>
        {length === 1 ? 'Una avería sin enviar' : `${length} averías sin enviar`}
      </Text>
      <Button label="Enviar" onPress={() => void failureReports.sendUnsent(company_id)} />
    </View>
  );
});

const Lists = observer(function Lists({ reading, header }: { reading: MeterReading; header?: ReactElement }) {
  const { tab_index, register_measurement, customers, form } = reading;
  const list = useRef<FlatList>(null);
  // The form is at the top of it.
  useEffect(
    () =>
      reaction(
        () => form.client.id,
        (id) => id && list.current?.scrollToOffset({ offset: 0, animated: false }),
      ),
    [form],
  );
  const common = {
    ref: list,
    ...searchedList,
    // Whatever is drawn out of sight is drawn again by each letter of a search.
    initialNumToRender: 8,
    windowSize: 3,
    ListHeaderComponent: <Head reading={reading}>{header}</Head>,
    contentContainerStyle: styles.rows,
  };
  return tab_index === 0 ? (
    <FlatList
      {...common}
      data={register_measurement}
      keyExtractor={({ id }) => `reading ${id}`}
      renderItem={({ item }) => <Reading row={item} reading={reading} />}
      ListEmptyComponent={<EmptyState icon="clipboard-text-outline" text="No hay registros realizados" />}
    />
  ) : (
    <FlatList
      {...common}
      testID="houses"
      data={customers.rows}
      // A letter of a search changes what the rows in sight say, and makes no new ones.
      keyExtractor={(_row, position) => String(position)}
      renderItem={({ item }) => <Pending row={item} onPress={form.selectCustomer} />}
      ListEmptyComponent={<EmptyState icon="clipboard-text-outline" text="No hay registros pendientes" />}
      ListFooterComponent={<More list={customers} />}
    />
  );
});

/** Apart from the rows: a search would draw all of them again when it begins and when it ends. */
const More = observer(function More({ list }: { list: MeterReading['customers'] }) {
  return <MoreButton visible={list.more} loading={list.loading && !list.searching} onPress={list.next} />;
});

const Head = observer(function Head({ reading, children }: { reading: MeterReading; children?: ReactElement }) {
  return (
    <>
      {children}
      <View style={styles.tabs}>
        <View style={CommonStyles.fill}>
          <TabStrip index={reading.tab_index} data={TABS} onSelect={reading.selectTab} />
        </View>
        <Legend label="Estados de las lecturas" icon="help-circle" color="white" entries={STATES} />
      </View>
      {reading.tab_index === 1 && <SearchField list={reading.customers} />}
    </>
  );
});

/** Every save reads the lists anew, and most of their rows are as they were. */
const sameRow = (one: { row: object }, other: { row: object }) => compareStructural(one.row, other.row);

const Reading = memo(function Reading({ row, reading }: { row: ReadingRow; reading: MeterReading }) {
  const { icon, color, text } = STATES.find(({ is_sync }) => is_sync === row.is_sync) ?? STATES[0];
  return (
    <ListRow
      name={`Abonado: ${row.customer_name ?? ''}`}
      notes={[
        `Zona: ${row.zone_name ?? ''}`,
        `Medidor #${row.meter_number}`,
        `Fecha: ${row.date}`,
        `Medida: ${row.measure} m³`,
      ]}
      end={
        <View style={[styles.state, { borderColor: color }]} role="img" aria-label={text}>
          <Icon name={icon} size={22} color={color} />
        </View>
      }
      entries={[
        { label: 'Editar', icon: 'pencil', onPress: () => reading.edit(row) },
        { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void reading.deleteMeasure(row) },
      ]}
      style={styles.white}
    />
  );
}, sameRow);

const Pending = memo(function Pending({ row, onPress }: { row: CustomerRow; onPress: (row: CustomerRow) => void }) {
  return (
    <ListRow
      name={row.name ?? ''}
      picture={<Avatar folder="" file={null} name={row.name ?? ''} size={48} round />}
      notes={[
        `Medidor: ${row.meter_number ?? ''}`,
        row.last_measurement_date ? (
          `Ultima medición: ${row.last_measurement_date}`
        ) : (
          <Text key="none">
            Ultima medición: <Text style={{ color: Ink.stop }}>No posee fecha de medición</Text>
          </Text>
        ),
      ]}
      onPress={() => onPress(row)}
      style={styles.white}
    />
  );
}, sameRow);

/** What needs a connection. */
const Actions = late(function Actions({ reading, company_id }: Props) {
  const [open, setOpen] = useState(false);
  // It would lie over the form.
  if (reading.form.chosen) return null;
  const entries = [
    {
      label: 'Actualizar lecturas',
      icon: 'cloud-upload',
      color: reading.getSync ? Ink.go : Palette.divider,
      onPress: () => reading.upload(company_id),
    },
    { label: 'Descargar abonados', icon: 'account-group', color: Ink.go, onPress: () => reading.download.getClient() },
  ] as const;
  return (
    <>
      <AddButton label="Sincronizar" icon="sync" onPress={() => setOpen(true)} />
      {open && (
        <Options
          title="Sincronizar"
          items={entries}
          index={null}
          renderRow={({ label, icon, color }) => (
            <View style={styles.action}>
              <Icon name={icon} size={30} color={color} />
              <Text style={CommonStyles.text}>{label}</Text>
            </View>
          )}
          onClose={() => setOpen(false)}
          onSelect={(position) => void entries[position].onPress()}
        />
      )}
    </>
  );
});

interface StepsProps {
  share: number;
  busy: string;
  done: string;
}

/** The way to the end, and then that it was reached. */
const Steps = ({ share, busy, done }: StepsProps) => (
  <View style={styles.steps} role="status">
    {share < 1 ? (
      <ProgressRing share={share} size={56} />
    ) : (
      <View style={styles.done}>
        <Icon name="check" size={34} color="white" />
      </View>
    )}
    <Text style={[styles.word, { color: share < 1 ? Palette.main : Ink.go }]}>{share < 1 ? busy : done}</Text>
  </View>
);

const UploadProgress = observer(function UploadProgress() {
  if (upload.state === 'idle') return null;
  // All answers may be there while the last one is still being written down.
  const share = upload.state === 'done' ? 1 : Math.min(upload.progress, 0.99);
  return (
    <View style={[CommonStyles.card, styles.upload]}>
      <Steps share={share} busy="Actualizando..." done="Actualizado!" />
    </View>
  );
});

const DownloadDialog = ({ download }: { download: Download }) => (
  <Portal>
    <Downloading download={download} />
  </Portal>
);

const Downloading = observer(function Downloading({ download }: { download: Download }) {
  return (
    <Overlay visible={download.open}>
      <View style={[CommonStyles.card, styles.download]} role="alert" aria-label="Descargando abonados">
        <Text style={styles.title}>Descargando abonados</Text>
        <Steps share={download.progress} busy="Descargando..." done="Descargado!" />
      </View>
    </Overlay>
  );
});

const FailureDialog = observer(function FailureDialog({ company_id }: { company_id: number }) {
  const { shown, failure_description_error } = failureReports;
  const last = useRef(shown);
  last.current = shown ?? last.current;
  if (!last.current) return null;
  return (
    <Portal>
      <FieldReportDialog
        report={last.current.report}
        visible={!!shown}
        title="Reportar Avería"
        action={{ label: 'Agregar', onPress: () => void failureReports.addFailure(company_id) }}
        onClose={() => void failureReports.close()}
        error={failure_description_error && '¡Debe de escribir la descripción de la avería!'}
      />
    </Portal>
  );
});

const styles = StyleSheet.create({
  columns: { flex: 1, flexDirection: 'row' },
  left: { flexGrow: 0, width: 460, backgroundColor: 'white' },
  form: { padding: 12, paddingBottom: 16, backgroundColor: 'white' },
  unsent: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 10,
    marginTop: 12,
    borderRadius: 10,
    backgroundColor: Palette.alert_danger,
  },
  tabs: { flexDirection: 'row', alignItems: 'center', backgroundColor: Palette.footer },
  rows: { flexGrow: 1, paddingBottom: 100 },
  white: { backgroundColor: 'white' },
  state: { width: 36, height: 36, borderWidth: 1.5, borderRadius: 5, alignItems: 'center', justifyContent: 'center' },
  action: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 14 },
  steps: { alignItems: 'center', gap: 8 },
  done: {
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.go,
  },
  word: { fontSize: 16, fontWeight: 'bold' },
  upload: { position: 'absolute', left: 30, bottom: 30, padding: 10 },
  download: { width: '92%', maxWidth: 400, padding: 20, gap: 18 },
  title: { fontSize: 20, fontWeight: 'bold', textAlign: 'center' },
});
