/*
 * Loads one consultation, holds it as an observable record that the tabs write into, and sends it
 * back. Loading also brings in what was left behind when the camera was opened, if there is such a
 * rest. Saving settles half-typed list entries, reads the stored record anew, joins the user's
 * changes into it and sends the result. Both endConsult() and back() go through that path and
 * leave the screen only after it succeeds, unless the user chooses to leave without saving.
 */
import { makeAutoObservable, observable, toJS } from 'mobx';
import { asRecord, isMissing, isSet, whole } from '../../api/answers';
import { type ConsultationRecord, getMedicalConsultation, saveMedicalConsultation } from '../../api/medical';
import type { Value } from '../../api/pos';
import type { Choice } from '../../api/reference';
import type { Company } from '../../api/session';
import { companyDate } from '../../core/calendar';
import { Form } from '../../core/Form';
import { RecordGone } from '../../core/failure';
import { Load } from '../../core/Load';
import { OwnChanges } from '../../core/OwnChanges';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';
import { isIOS } from '../../platform/device';
import { choose, tell, toast } from '../../platform/dialogs';
import { leftBehindCamera, takePatient } from './behindCamera';
import { WORDS, WrittenList } from './ClinicalHistory';
import { JOINING, joined } from './joined';
import { PatientDetails } from './PatientDetails';

export interface OpenConsultation {
  /** Goes back whole: what nobody touches stays as it came. */
  record: ConsultationRecord;
  /**
   * Knows the record as it was loaded, so that send() can tell what was changed here from what
   * changed in the store meanwhile.
   */
  changes: OwnChanges<ConsultationRecord>;
  /** The sections of the history that are lists of texts, by their place in it. */
  written: Record<number, WrittenList>;
  identification_type: Choice[];
  civil_status: Choice[];
  photo: Photo;
  details: PatientDetails;
}

type Answer = Awaited<ReturnType<typeof getMedicalConsultation>>;

const recordIn = ({ consultation }: Answer) =>
  asRecord<ConsultationRecord>(consultation, 'customer', 'consultation', 'diagnosis');

/**
 * A section whose place has no entry in WORDS gets no key at all, so looking it up gives
 * undefined. A missing history gives an empty object.
 */
const writtenIn = ({ medical_history }: ConsultationRecord): OpenConsultation['written'] =>
  Object.fromEntries(
    (medical_history ?? []).flatMap((section, place) =>
      WORDS[place] ? [[place, new WrittenList(section, WORDS[place])]] : [],
    ),
  );

/**
 * Both labels also identify the answer in back(), so they must differ from each other.
 */
const SAVE = 'Guardar y regresar';
const LEAVE = 'Regresar sin guardar';

/** What happens in a consultation: one record, written in four tabs and sent back whole. */
export class MedicalConsultation {
  readonly consultation: Load<OpenConsultation>;
  /** Sends the record once at a time; after a failure all that was written is still there. */
  readonly form = new Form({});
  tab = 0;

  constructor(private readonly consult_id: Value) {
    // Only hands over how to read; the screen begins the loading with start().
    this.consultation = new Load(() => this.read());
    makeAutoObservable<this, 'consult_id'>(
      this,
      { consult_id: false, consultation: false, form: false },
      { autoBind: true },
    );
  }

  private async read(): Promise<OpenConsultation> {
    const answer = asRecord<Answer>(await getMedicalConsultation(this.consult_id));
    const stored = recordIn(answer);
    const left = await leftBehindCamera(String(this.consult_id));
    const record = observable(
      left ? joined(new OwnChanges(left.before, JOINING, left.sent), left.mine, stored) : stored,
    );
    // Built from the stored answer and not from the joined record; otherwise recovered changes
    // would look as if they had come from the store.
    const changes = new OwnChanges(stored, JOINING);
    const photo = new Photo(stored.customer.photo_url);
    // Shares the customer object with the record, so edits to the patient are sent with it. The
    // last callback takes its plain copy when it is called, not now.
    const details = new PatientDetails(record.customer, photo, () =>
      takePatient(String(this.consult_id), () => ({ ...changes.sides, mine: toJS(record) })),
    );
    // The photo already in the record is shown first, so that one just brought back by the camera
    // replaces it.
    if (left) {
      details.showTaken();
      if (left.photo) details.takePhoto(left.photo);
      toast.note('Se recuperó lo que no se había guardado');
    }
    return {
      record,
      changes,
      written: writtenIn(record),
      identification_type: answer.identification_type ?? [],
      civil_status: answer.civil_status ?? [],
      photo,
      details,
    };
  }

  async selectTab(tab: number): Promise<void> {
    await this.settleTyped();
    this.showTab(tab);
  }

  /**
   * Separate from selectTab() because the assignment comes after an await and needs an action of
   * its own.
   */
  private showTab(tab: number): void {
    this.tab = tab;
  }

  /** An allergy that was typed but not added must not be forgotten unnoticed. */
  private async settleTyped(): Promise<void> {
    for (const list of Object.values(this.consultation.value?.written ?? {})) await list.settle();
  }

  /** Where the consultation takes place. */
  get company(): Company {
    // Falls back to the first stored company when the record names none that is known.
    const companies = storedCompanies();
    const id = whole(this.consultation.value?.record.information?.company_id);
    return companies.find((company) => whole(company.id) === id) ?? companies[0];
  }

  /** True when it was saved. Nothing is sent before there is a record: it would blank the stored one. */
  private async saveMedicalConsultation(end_consult: 0 | 1): Promise<boolean> {
    const open = this.consultation.value;
    if (!open) return false;
    await this.settleTyped();
    const answer = await this.form.save({
      title: 'Guardando consulta',
      send: () => this.send(open, end_consult),
      saved: isSet,
      refused: () => toast.danger('¡Error al guardar la consulta!', 'Intente nuevamente'),
    });
    return answer !== undefined;
  }

  /**
   * Reads again right before writing, so the join starts from the present state of the store. A
   * record that is gone ends in an error before anything is written.
   */
  private async send(open: OpenConsultation, end_consult: 0 | 1): Promise<unknown> {
    const answer = await getMedicalConsultation(this.consult_id);
    if (isMissing(answer)) throw new RecordGone();
    const now = recordIn(asRecord<Answer>(answer));
    const record = joined(open.changes, toJS(open.record), now);
    return saveMedicalConsultation(record, companyDate(this.company), end_consult);
  }

  async endConsult(): Promise<void> {
    if (!(await this.form.sure('¿Esta seguro de finalizar la consulta?', '', 'Finalizar'))) return;
    if (!(await this.saveMedicalConsultation(1))) return;
    await tell('Consulta guardada con éxito');
    router.back({ refresh: 1 });
  }

  async back(): Promise<void> {
    if (this.form.locked) return;
    const ways = [...(this.consultation.value ? [{ label: SAVE }] : []), { label: LEAVE, kind: 'danger' as const }];
    const cancel = { label: 'Cancelar', kind: 'cancel' } as const;
    // The answer is an index into this same array. With a record loaded, 1 means LEAVE on iOS but
    // SAVE elsewhere, which is why the label is compared and not the number.
    const choices = isIOS ? [...ways, cancel] : [cancel, ...ways];
    const chosen = await choose('¿Esta seguro regresar?', 'Si regresa perderá los cambios efectuados', choices);
    const { label } = choices[chosen];
    if (label === LEAVE || (label === SAVE && (await this.saveMedicalConsultation(0)))) router.back();
  }
}
