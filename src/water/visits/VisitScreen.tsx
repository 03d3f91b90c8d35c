/*
 * Shows one piece of work with a header button for the next step, its facts and the dialog for the
 * report. The item goes into a FieldVisit, and from then on the screen draws what the visit's job
 * holds. Taps go back to the visit's methods, and the observer draws again when these change the
 * job.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BusyLine } from '../../ui/BusyLine';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { leave } from '../../ui/leave';
import { type FactRow, Facts } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { FieldReportDialog } from '../FieldReportDialog';
import { FieldVisit } from './FieldVisit';
import type { Kind, Work } from './kinds';
import { stateColor } from './stateColor';

interface Props {
  kind: Kind;
  title: string;
  /**
   * The row as the list had it on opening. What the job learns from the back end later shows
   * through job.work.
   */
  item: Work;
  company_id: number;
  /** Of this kind alone. */
  facts?: readonly FactRow[];
  children?: ReactNode;
}

/** One piece of work in the field: whom it is for, where, and the way to report on it. */
export const VisitScreen = observer(function VisitScreen({ kind, title, item, company_id, facts, children }: Props) {
  const { bottom } = useSafeAreaInsets();
  // Made once, on the first render, so the visit lasts as long as the screen and a later item
  // doesn't reach it. Its methods are bound, so they can be handed over as they are.
  const [visit] = useState(() => new FieldVisit(kind, item, company_id));
  // Read anew on each render, since start and open may put a kept job in the place of the first
  // one.
  const { job, next } = visit;
  const { work, state, busy, report } = job;
  return (
    <View style={styles.screen}>
      <HeaderBar title={title} onBack={leave}>
        {next === 'start' && <HeaderButton label="Reparar" icon="check" onPress={visit.start} disabled={busy} />}
        {next === 'finish' && <HeaderButton label="Finalizar" icon="check" onPress={visit.open} disabled={busy} />}
      </HeaderBar>
      <BusyLine visible={busy} />
      <ScrollView contentContainerStyle={[styles.body, { paddingBottom: 16 + bottom }]}>
        <Facts
          facts={[
            { label: 'Abonado', value: work.client, icon: 'account' },
            { label: 'Estado', value: state, icon: 'progress-check', color: stateColor(state) },
            { label: 'Responsable', value: work.responsable || '—', icon: 'account-hard-hat' },
            { label: 'Zona', value: work.zone, icon: 'map' },
            { label: 'Dirección', value: work.address, icon: 'map-marker' },
            { label: 'Medidor', value: `# ${work.meter_number ?? ''}`, icon: 'gauge' },
            ...(facts ?? []),
          ]}
        />
        {children}
      </ScrollView>
      <FieldReportDialog
        report={report}
        visible={visit.reporting}
        title={work.client ?? title}
        action={{ label: 'Finalizar', onPress: visit.finish }}
        onClose={visit.close}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { ...CommonStyles.fill, backgroundColor: 'white' },
  body: { width: '100%', maxWidth: 1000, alignSelf: 'center', paddingVertical: 8 },
});
