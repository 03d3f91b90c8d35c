import { expect } from 'vitest';
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { deleteCustomer } from '../api/customer';
import { getMedicalConsultation } from '../api/medical';
import { DoctorsFindings } from './consultation/DoctorsFindings';
import { DIAGNOSTICS } from './consultation/findings';
import { MedicalConsultation, type OpenConsultation } from './consultation/MedicalConsultation';
import { VitalSigns } from './consultation/VitalSigns';

const bench = testBackend(3);

const visit = () => bench.shop.appointments.find(({ company_id, is_started }) => company_id === 1 && is_started);
const recordOf = ({ consultation }: MedicalConsultation) => (consultation.value as OpenConsultation).record;

function diagnose(screen: MedicalConsultation, name: string): void {
  const findings = new DoctorsFindings(recordOf(screen).diagnosis);
  findings.edit(DIAGNOSTICS);
  findings.editing?.form.set('name', name);
  findings.store();
}

twoPeople(bench, {
  consultation: form({
    async open() {
      const screen = new MedicalConsultation(visit()?.id ?? 0);
      await screen.consultation.start();
      return screen;
    },
    save: (screen) => screen.endConsult(),
    mine(screen) {
      new VitalSigns(recordOf(screen).consultation).set('weight', '70');
      diagnose(screen, 'Asma');
    },
    theirs(screen) {
      const signs = new VitalSigns(recordOf(screen).consultation);
      for (const [sign, value] of [
        ['systolic', '185'],
        ['diastolic', '110'],
        ['height', '170'],
      ] as const) {
        signs.set(sign, value);
      }
      diagnose(screen, 'Gripe');
      const allergies = screen.consultation.value?.written[1];
      allergies?.type('Látex');
      allergies?.add();
    },
    async stored() {
      const { consultation } = await getMedicalConsultation(visit()?.id ?? 0);
      if (!consultation) return consultation;
      const { medical_history, diagnosis } = consultation;
      const titles = diagnosis.diagnostics.map(({ title }) => title);
      return { ...consultation.consultation, allergies: medical_history[1].content, titles };
    },
    both: {
      systolic: '185',
      diastolic: '110',
      height: '170',
      weight: '70',
      body_mass: '24.22',
      allergies: expect.arrayContaining(['Látex']),
      titles: expect.arrayContaining(['Gripe', 'Asma']),
    },
    remove: () => deleteCustomer(visit()?.client_id ?? 0, null, '', 1, 0),
  }),
});
