/*
 * Shows a consultation as four tabs under a header, around a single MedicalConsultation that lives
 * as long as the screen. Mounting starts the loading; the tabs appear once there is a record, and
 * the selected index decides which one is drawn. The header arrow and the system's back button
 * both end in the same back(), which asks before leaving.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import type { Value } from '../../api/pos';
import { useBackButton } from '../../platform/backButton';
import { guardWork } from '../../platform/unsavedWork';
import { FormBody } from '../../ui/FormScreen';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { Loaded } from '../../ui/Loaded';
import { CommonStyles } from '../../ui/styles';
import { BottomTabStrip, type Tab } from '../../ui/TabStrip';
import { ClinicalHistoryTab } from './ClinicalHistoryTab';
import { DiagnosisTab } from './DiagnosisTab';
import { MedicalConsultation, type OpenConsultation } from './MedicalConsultation';
import { PatientTab } from './PatientTab';
import { VitalSignsTab } from './VitalSignsTab';

/**
 * The order is the meaning: the index of an entry is the tab number that Body switches on.
 */
const TABS: Tab[] = [
  { title: 'Paciente', icon: 'account' },
  { title: 'Ant Clínicos', icon: 'folder-account' },
  { title: 'Consulta', icon: 'clipboard-pulse' },
  { title: 'Diagnóstico', icon: 'notebook-heart-outline' },
];

export default observer(function MedicalConsultationScreen({ consult_id }: { consult_id: Value }) {
  // The initializer runs once per mount, so a later change of consult_id on the same mount would
  // not load another record.
  const [screen] = useState(() => new MedicalConsultation(consult_id));
  const { consultation, form, tab } = screen;
  useEffect(() => void consultation.start(), [consultation]);
  // Work counts as unsaved from the moment a record is there until the form is saved, whether or
  // not something was typed.
  useEffect(() => guardWork(() => consultation.value !== null && !form.saved), [consultation, form]);
  // Returning true claims the press, so the screen stays while back() is still asking.
  useBackButton(() => {
    void screen.back();
    return true;
  });
  return (
    <View style={[CommonStyles.screen, { backgroundColor: 'white' }]}>
      <Header screen={screen} />
      <Loaded of={consultation}>
        {(open) => (
          <>
            {/* Each tab begins at its top. */}
            <FormBody key={tab} form={form}>
              <Body screen={screen} open={open} />
            </FormBody>
            <BottomTabStrip index={tab} data={TABS} onSelect={(next) => void screen.selectTab(next)} />
          </>
        )}
      </Loaded>
    </View>
  );
});

/** Apart from the rest, which a name being typed must not draw anew. */
const Header = observer(function Header({ screen }: { screen: MedicalConsultation }) {
  const { consultation, form } = screen;
  // Undefined until the record is loaded; the title then falls back to the general one, as it does
  // for a blank name.
  const patient = consultation.value?.record.customer;
  return (
    <HeaderBar title={patient?.name?.trim() || 'Consulta médica'} onBack={() => void screen.back()}>
      {consultation.value && (
        <HeaderButton label="Finalizar" icon="check" onPress={() => void screen.endConsult()} disabled={form.locked} />
      )}
    </HeaderBar>
  );
});

/**
 * Observes on its own, so a change read here redraws the tab without the screen around it. Tab 3
 * is the default case.
 */
const Body = observer(function Body({ screen, open }: { screen: MedicalConsultation; open: OpenConsultation }) {
  const { record } = open;
  switch (screen.tab) {
    case 0:
      return <PatientTab open={open} />;
    case 1:
      return <ClinicalHistoryTab sections={record.medical_history ?? []} written={open.written} />;
    case 2:
      return <VitalSignsTab signs={record.consultation} gender={record.customer.gender} />;
    default:
      return <DiagnosisTab diagnosis={record.diagnosis} company={screen.company} />;
  }
});
