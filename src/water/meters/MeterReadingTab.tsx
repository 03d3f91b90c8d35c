/*
 * Builds the screen for reading the meters of a zone: picker, form and lists, with the upload, the
 * download and the failure reports laid over them. The tab makes one MeterReading, starts it when
 * mounted and hands it down to the parts, which observe it and call its methods. Uploads and
 * failure reports live in shared module objects instead, so the parts that show them take no
 * MeterReading. In a wide window the picker and the form get a column beside the lists; otherwise
 * they are the header that scrolls with them.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ORDINARY_WINDOW } from '../../core/deviceStore';
import { toast } from '../../platform/dialogs';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { Icon } from '../../ui/Icon';
import { KeyboardRoom } from '../../ui/KeyboardRoom';
import { AddButton, LoadingOrFailed } from '../../ui/ListView';
import { late } from '../../ui/late';
import { Overlay } from '../../ui/Overlay';
import { Portal } from '../../ui/Portal';
import { ProgressRing } from '../../ui/ProgressRing';
import { Ink, Palette } from '../../ui/palette';
import { Options } from '../../ui/SelectField';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { FieldReportDialog } from '../FieldReportDialog';
import { ZonePicker } from '../ZonePicker';
import type { Download } from './Download';
import { failureReports } from './FailureReports';
import { MeterLists } from './MeterLists';
import { MeterReading } from './MeterReading';
import { ReadingFormView } from './ReadingFormView';
import { upload } from './Upload';

/** Reads the meters of a zone, with or without a signal. */
export const MeterReadingTab = observer(function MeterReadingTab({ company_id }: { company_id: number }) {
  // The function makes the MeterReading on the first render alone, so the zone, the typed form and
  // the lists survive every later one.
  const [reading] = useState(() => new MeterReading());
  const { wide } = useShape();
  // What start() answers becomes the cleanup of the effect, so its reactions end when the tab is
  // unmounted.
  useEffect(() => reading.start(), [reading]);
  // Without the device's store there is nothing to bring back.
  useEffect(() => void failureReports.restore().catch(() => undefined), []);
  // Tested before the failure, because open() sets failed and isPrivate together: here a retry
  // would meet the same refusal, so no retry is offered.
  if (reading.isPrivate) return <EmptyState icon="incognito-off" text={ORDINARY_WINDOW} />;
  // This replaces the whole screen, but loading is set by open() alone. The reload after a save or
  // an upload leaves it untouched, so the form and the lists stay mounted meanwhile.
  if (reading.loading || reading.failed) return <LoadingOrFailed failed={reading.failed} onRetry={reading.open} />;
  return (
    <View style={CommonStyles.fill}>
      <KeyboardRoom style={CommonStyles.fill}>
        {wide ? (
          <View style={styles.columns}>
            <ScrollView style={styles.left} keyboardShouldPersistTaps="handled">
              <Top reading={reading} company_id={company_id} />
            </ScrollView>
            <MeterLists reading={reading} />
          </View>
        ) : (
          <MeterLists reading={reading} header={<Top reading={reading} company_id={company_id} />} />
        )}
      </KeyboardRoom>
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
  // The order must stay that of reading.zones, since the picker's index is used as zone_index. A
  // zone "Norte" with 3 waiting is listed as "Norte (3 sin enviar)", with 0 as "Norte". These are
  // copies: upload() adds a count of its own to the names, so the mark must not get into the
  // stored ones.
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
  // Counts the reports that weren't sent, whatever zone is chosen; at 0 the whole strip is gone.
  const { length } = failureReports.unsent;
  if (length === 0) return null;
  return (
    <View style={styles.unsent} role="status">
      {/* At the end the round button could lie over it. */}
      <Button label="Enviar" onPress={() => void failureReports.sendUnsent(company_id)} />
      <Icon name="cloud-alert" color={Ink.stop} />
      <Text style={[CommonStyles.text, CommonStyles.fill]}>
        {length === 1 ? 'Una avería sin enviar' : `${length} averías sin enviar`}
      </Text>
    </View>
  );
});

/** What needs a connection. */
const Actions = late(function Actions({ reading, company_id }: Props) {
  // The hook has to stand before the early return below, as React needs the same hooks on each
  // render, whether a house is chosen or not.
  const [open, setOpen] = useState(false);
  // It would lie over the form.
  if (reading.form.chosen) return null;
  // The position that Options answers is used as an index into this list, so the rows and their
  // actions can't be ordered separately.
  const entries = [
    {
      label: 'Actualizar lecturas',
      icon: 'cloud-upload',
      color: reading.getSync ? Ink.go : Palette.divider,
      // The grey icon doesn't disable the row. Pressed with nothing to send in this zone, upload()
      // tells which other zones still have readings waiting, or that there are none.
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
  /**
   * From 0 to 1. Anything below 1 draws the ring and the busy word, and 1 brings the check mark,
   * so a caller must hold back the 1 until the work is really finished.
   */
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
  // With progress at 1 and the state not yet done, the share is 0.99 and the ring stays; the state
  // done makes it 1, whatever the progress says.
  return (
    <View style={[CommonStyles.card, styles.upload]}>
      <Steps share={share} busy="Actualizando..." done="Actualizado!" />
    </View>
  );
});

/**
 * Needs no observer, because it just passes the download on; Downloading reads the changing fields
 * itself and is redrawn for them inside the portal.
 */
const DownloadDialog = ({ download }: { download: Download }) => (
  <Portal>
    <Downloading download={download} />
  </Portal>
);

const Downloading = observer(function Downloading({ download }: { download: Download }) {
  // No way to close it is given here: it comes and goes with download.open alone.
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
  // Keeps the last report once shown is empty again. After report A is closed, the dialog still
  // has A to draw while visible is already false.
  const last = useRef(shown);
  last.current = shown ?? last.current;
  // Until a first report has been shown there is nothing to draw, so the dialog isn't mounted at
  // all.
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

/**
 * The check mark's circle has the 56 of the progress ring, so the box keeps its size when one
 * takes the place of the other; the radius of 28 is half of that.
 */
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
