/*
 * Draws one patient's file from top to bottom: picture, personal facts, clinical history and
 * consultations. The file comes in whole as a prop, and nothing is fetched or changed here.
 * factsOf turns it into labelled rows, History into folding panels, and Visit draws one
 * consultation and leads on to the 'fileConsultation' route. A list that is null is read as an
 * empty one, and an empty one shows a 'No posee' text in place of rows.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isSet } from '../../api/answers';
import type { ConsultationSummary, HistoryItem, MedicalFile } from '../../api/medical';
import { UploadPaths } from '../../api/paths';
import { router } from '../../core/router';
import { HeaderBar } from '../../ui/HeaderBar';
import { Icon } from '../../ui/Icon';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { ChosenRow, Facts, Section } from '../../ui/Section';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { Known } from '../Known';
import { Nothing } from '../Nothing';
import { PatientBand } from '../PatientBand';
import { applying, birthDate } from './patient';

export default function MedicalFileScreen({ file }: { file: MedicalFile }) {
  // The inset comes on top of the body's own 24 of padding: an inset of 34 leaves 58 under the
  // last section, so its end can be scrolled clear of the system's bar.
  const { bottom } = useSafeAreaInsets();
  const consultations = file.consultations ?? [];
  return (
    <View style={[CommonStyles.screen, styles.page]}>
      <HeaderBar title="Expediente del paciente" onBack={() => router.back()} />
      <ScrollView>
        <PatientBand>
          <Picture
            folder={UploadPaths.CUSTOMER_URL}
            file={file.photo_url?.trim()}
            fallback="account"
            size={130}
            style={CommonStyles.imageContainer}
          />
        </PatientBand>
        <View style={[styles.body, { paddingBottom: 24 + bottom }]}>
          <Section title="Información del paciente">
            <Facts facts={factsOf(file)} />
          </Section>
          <Text style={styles.heading}>Antecedentes clínicos</Text>
          <History file={file} />
          <Section title="Consultas">
            {consultations.map((consultation) => (
              <Visit key={consultation.id} consultation={consultation} file={file} />
            ))}
            {consultations.length === 0 && <Nothing text="No posee consultas" />}
          </Section>
        </View>
      </ScrollView>
    </View>
  );
}

/**
 * The const assertion keeps the icons as exact names; without it they would widen to plain string.
 * Values that may be missing go through Known, while the gender comes out as one of two words and
 * needs no such wrapping.
 */
const factsOf = (file: MedicalFile) => {
  // One flag picks both the word and the icon of the gender, so the two can't disagree.
  const male = isSet(file.gender);
  return [
    { label: 'Nombre', value: <Known value={file.name} />, icon: 'account' },
    { label: 'Fecha de nacimiento', value: <Known value={birthDate(file)} />, icon: 'calendar-blank-outline' },
    {
      label: 'Tipo de identificación',
      value: <Known value={file.identification_type} />,
      icon: 'card-account-details-outline',
    },
    { label: 'Número de cédula', value: <Known value={file.identification} />, icon: 'card-account-details-outline' },
    { label: 'Género', value: male ? 'Masculino' : 'Femenino', icon: male ? 'gender-male' : 'gender-female' },
    { label: 'Estado civil', value: <Known value={file.civil_status} />, icon: 'file-account' },
    { label: 'Correo electrónico', value: <Known value={file.email} />, icon: 'email-outline' },
    { label: 'Teléfono', value: <Known value={file.phone} />, icon: 'phone' },
  ] as const;
};

function History({ file }: { file: MedicalFile }) {
  // The title is also the React key of its panel, so no two may be alike. The last text completes
  // "No posee …" when there are no entries. The four histories pass through applying, which drops
  // the items not selected for this patient; allergies and medicines are listed as they come.
  const panels: [
    title: string,
    entries: { name: string | null; observation?: HistoryItem['observation'] }[],
    empty: string,
  ][] = [
    ['Antecedentes Heredofamiliares', applying(file.medical_history), 'antecedentes heredofamiliares'],
    ['Alergias', file.alergies ?? [], 'alergias'],
    ['Antecedentes Patológicos', applying(file.pathological_history), 'antecedentes patológicos'],
    ['Antecedentes no Patológicos', applying(file.non_pathological_history), 'antecedentes no patológicos'],
    ['Antecedentes Gineco-Obstétricos', applying(file.gynecological_history), 'antecedentes gineco-obstétricos'],
    ['Medicamentos activos', file.active_medicine ?? [], 'medicamentos activos'],
  ];
  // An entry without an observation gets no note at all, whereas one whose observation is null
  // still gets "Observación: " with nothing after it. That is why undefined is tested for by
  // itself.
  return panels.map(([title, entries, empty]) => (
    <Section key={title} title={title} folds="closed">
      {entries.map(({ name, observation }, position) => (
        <ChosenRow
          // biome-ignore lint/suspicious/noArrayIndexKey: a text may stand there twice, and a row keeps no state
          key={position}
          name={name ?? ''}
          note={observation === undefined ? undefined : `Observación: ${observation ?? ''}`}
        />
      ))}
      {entries.length === 0 && <Nothing text={`No posee ${empty}`} />}
    </Section>
  ));
}

/**
 * The consultation gives the id, but the patient's name and gender come from the file, so both
 * have to be passed in. They travel along to the next screen, with null turned into an empty text.
 */
function Visit({ consultation, file }: { consultation: ConsultationSummary; file: MedicalFile }) {
  const { id, title, responsable, date } = consultation;
  const { wide } = useShape();
  // Built once and placed in one of two spots: beside the texts on a wide screen, below them on a
  // narrow one.
  const day = <Text style={styles.date}>{date}</Text>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Consulta ${date ?? ''}`.trim()}
      onPress={() => router.open('fileConsultation', { id, pacient: file.name ?? '', gender: file.gender ?? '' })}
      style={({ pressed }) => [styles.visit, pressed && CommonStyles.pressed]}
    >
      <View style={CommonStyles.fill}>
        <Labelled label="Motivo: " value={title} />
        <Labelled label="Responsable: " value={responsable} />
        {!wide && day}
      </View>
      {wide && day}
      <Icon name="chevron-right" color={Ink.faint} />
    </Pressable>
  );
}

const Labelled = ({ label, value }: { label: string; value: string | null }) => (
  <Text style={CommonStyles.text}>
    {label}
    <Text style={CommonStyles.textBold}>
      <Known value={value} />
    </Text>
  </Text>
);

/**
 * Stands below the components that use it, which works because they read it when they render,
 * after the whole module has run. The body stops growing at 1000 and is then centred.
 */
const styles = StyleSheet.create({
  page: { backgroundColor: 'white' },
  body: { width: '100%', maxWidth: 1000, alignSelf: 'center', padding: 16 },
  heading: { fontSize: 17, fontWeight: 'bold', color: Ink.soft, marginTop: 4, marginBottom: 10 },
  visit: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 64,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  date: { fontSize: 15, color: Ink.faint },
});
