/*
 * Shows a past consultation for reading: vital signs, gynaecological dates, symptoms and findings.
 * The screen loads the record once it is mounted, and `Loaded` passes it on to `Body`, which lays
 * out the sections. Labels, units and lists come from the tables that the consultation itself
 * uses, so a row added there appears here too.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { asRecord, isSet } from '../../api/answers';
import { type ConsultationRecord, getMedicalFile, type VitalSigns } from '../../api/medical';
import type { Value } from '../../api/pos';
import { Load } from '../../core/Load';
import { router } from '../../core/router';
import { quantityText } from '../../core/shown';
import { HeaderBar } from '../../ui/HeaderBar';
import { Loaded } from '../../ui/Loaded';
import { Ink, Palette } from '../../ui/palette';
import { Facts, Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { shownDay } from '../consultation/calendarDay';
import { FindingRow, ProcedureRow } from '../consultation/FindingRows';
import { DIAGNOSTICS, type FindingKind, PRESCRIPTIONS, PROCEDURES, STUDIES } from '../consultation/findings';
import { DATES, SIGNS } from '../consultation/signTable';
import { readable } from '../consultation/VitalSigns';
import { Known } from '../Known';
import { Nothing } from '../Nothing';

/**
 * Just the parts that `Body` reads; they are also the ones named to `asRecord` below.
 */
type Past = Pick<ConsultationRecord, 'consultation' | 'diagnosis'>;

interface Props {
  id: number;
  pacient: string;
  /**
   * Counts as male when `isSet` holds for it, which decides whether the dates apply.
   */
  gender: Value;
}

/** A consultation of earlier days, to read. */
export default observer(function FileConsultationScreen({ id, pacient, gender }: Props) {
  // The initializer runs at the first render only, so the same `Load` serves all later ones. It
  // keeps the id of that render: another consultation needs a newly mounted screen.
  const [past] = useState(
    () => new Load(async () => asRecord<Past>(await getMedicalFile(id), 'consultation', 'diagnosis')),
  );
  // `void` drops the promise, since React would take a returned value for the effect's cleanup.
  useEffect(() => void past.start(), [past]);
  return (
    <View style={[CommonStyles.screen, styles.page]}>
      <HeaderBar title={pacient} onBack={() => router.back()} />
      <Loaded of={past}>{(found) => <Body past={found} male={isSet(gender)} />}</Loaded>
    </View>
  );
});

function Body({ past: { consultation, diagnosis }, male }: { past: Past; male: boolean }) {
  // The inset is added to the padding, so that the last section can be scrolled clear of the
  // system's bar.
  const { bottom } = useSafeAreaInsets();
  // The list may be missing, and both the rows and the check for an empty one need an array.
  const procedures = diagnosis.procedures ?? [];
  return (
    <ScrollView contentContainerStyle={[styles.body, { paddingBottom: 24 + bottom }]}>
      <Section title="Signos Vitales">
        <Facts facts={signsOf(consultation)} />
      </Section>
      <Section title="Antecendentes Gineco-Obstretricios">
        <Facts facts={datesOf(consultation, male)} />
      </Section>
      <Text style={styles.heading}>Consulta</Text>
      <Section title="Síntomas" icon="clipboard-pulse-outline">
        <Text style={styles.symptom}>
          <Known value={consultation.symptom} />
        </Text>
      </Section>
      <Findings kind={DIAGNOSTICS} diagnosis={diagnosis} />
      <Findings kind={STUDIES} diagnosis={diagnosis} />
      <Section title={PROCEDURES.title} icon={PROCEDURES.icon}>
        {procedures.map((procedure) => (
          <ProcedureRow
            key={procedure.id}
            procedure={procedure}
            note={`Cantidad: ${quantityText(procedure.quantity)}`}
          />
        ))}
        {procedures.length === 0 && <Nothing text={PROCEDURES.empty} />}
      </Section>
      <Findings kind={PRESCRIPTIONS} diagnosis={diagnosis} />
    </ScrollView>
  );
}

/**
 * A pair of 120 and nothing reads '120/— mmHg', so that the missing figure is noticed. With both
 * missing the text is empty, and no unit stands alone.
 */
const signsOf = (signs: VitalSigns) =>
  SIGNS.map(({ field, and, label, icon, unit }) => {
    // `readable` turns null into an empty text, while a zero becomes '0', which still counts as a
    // figure below.
    const figures = [signs[field], ...(and ? [signs[and]] : [])].map(readable);
    const text = figures.some(Boolean) ? figures.map((figure) => figure || '—').join('/') : '';
    // The unit follows only where there is a digit: '80 a 90' becomes '80 a 90 l/m', but a remark
    // in words stays as it is.
    return { label, icon, value: <Known value={/\d/.test(text) ? `${text} ${unit}` : text} /> };
  });

/**
 * For a man the stored dates aren't looked at. Otherwise a date reads like 06-09-2026, and a text
 * that is no date is shown as written.
 */
const datesOf = (signs: VitalSigns, male: boolean) =>
  DATES.map(({ field, label }) => ({
    label,
    icon: 'calendar-heart' as const,
    value: male ? 'No aplica' : <Known value={shownDay(signs[field])} />,
    color: male ? Ink.stop : undefined,
  }));

/**
 * Serves the three handwritten lists; `kind.key` picks the one to show, and a missing list is
 * treated as an empty one.
 */
function Findings({ kind, diagnosis }: { kind: FindingKind; diagnosis: Past['diagnosis'] }) {
  const list = diagnosis[kind.key] ?? [];
  return (
    <Section title={kind.title} icon={kind.icon}>
      {list.map((finding, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: one may stand there twice, and a row keeps no state
        <FindingRow key={position} finding={finding} />
      ))}
      {list.length === 0 && <Nothing text={kind.empty} />}
    </Section>
  );
}

const styles = StyleSheet.create({
  page: { backgroundColor: 'white' },
  body: { width: '100%', maxWidth: 1000, alignSelf: 'center', padding: 16 },
  heading: { fontSize: 17, fontWeight: 'bold', color: Ink.soft, marginTop: 4, marginBottom: 10 },
  symptom: {
    fontSize: 17,
    padding: 12,
    color: Palette.primary_text,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
});
