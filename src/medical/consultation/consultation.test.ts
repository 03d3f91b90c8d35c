/*
 * Drives the consultation's model from opening a record to saving it or leaving, against a
 * simulated back end. `open` loads an appointment, a test changes the record directly or through
 * the classes that edit its parts, and `answer` presses the buttons of the questions that follow.
 * Failures are queued in `bench.trouble` by path, while `bench.requests` and `bench.moves` show
 * what was sent and where the screen went. To prove that something was stored, a test opens the
 * same appointment again and reads it from there.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import {
  type ConsultationRecord,
  getMedicalConsultation,
  getMedicalConsultationPos,
  type MedicalFile,
} from '../../api/medical';
import type { Product } from '../../api/pos';
import { getReservation } from '../../api/reservation';
import { keptDrafts } from '../../core/formDrafts';
import { dialogs } from '../../platform/dialogs';
import { medicalFiles } from '../files/MedicalFiles';
import { Question, WORDS, WrittenList } from './ClinicalHistory';
import { DoctorsFindings } from './DoctorsFindings';
import { DIAGNOSTICS, PRESCRIPTIONS, STUDIES } from './findings';
import { MedicalConsultation } from './MedicalConsultation';
import { VitalSigns } from './VitalSigns';

/** The camera never comes back: the system has ended the app behind it. */
vi.mock('../../platform/photos', () => ({
  // `takePatient` stays suspended here, so its draft isn't cleared and its `taking` flag stays up.
  // A later test that needs the camera would get undefined at once, which is why the one that
  // opens it comes last.
  pickPhoto: () => new Promise(() => undefined),
  // What `leftBehindCamera` hands over along with the draft.
  pendingPhoto: async () => ({ uri: 'file:pendiente', base64: 'iVBORpendiente' }),
}));
const bench = testBackend(3);

beforeEach(() => bench.signIn());

/**
 * The cast holds only after a load that worked. After a failed one there would be nothing to
 * spread, so the test of a failed load builds its screen by itself.
 */
async function open(id: number) {
  const screen = new MedicalConsultation(id);
  await screen.consultation.start();
  const value = screen.consultation.value as NonNullable<typeof screen.consultation.value>;
  return { screen, ...value };
}

/**
 * The action is already running when it is passed in. It can't end before its questions are
 * answered, so it is awaited last; the labels must stand in the order in which the questions come
 * up.
 */
async function answer(action: Promise<void>, ...labels: string[]): Promise<void> {
  for (const label of labels) {
    // Gives the action time to put up its next question; a press before that would find no button.
    await idle();
    press(label);
  }
  await action;
}

/**
 * Looked up again at each call, so a test sees the appointments as they are at that moment.
 */
const started = () => bench.shop.appointments.filter(({ company_id, is_started }) => company_id === 1 && is_started);
/** The patient who sits there now. */
const today = () => started().find(({ is_done }) => !is_done) ?? started()[0];
const posted = () => bench.requests.filter(({ path }) => path.endsWith('saveMedicalConsultation'));

// Opening a record, turning its tabs and saving must not tidy anything. The comparison is between
// JSON texts, so a changed type, a dropped null or another order of keys fails too.
it('sends a record back to the last letter when nobody changed it', async () => {
  const odd = today();
  // Called for its effect on the back end: the record is then taken from the appointment itself,
  // so the oddities below are put in on the stored side.
  await getMedicalConsultation(odd.id);
  const record = odd.consultation as ConsultationRecord;
  Object.assign(record, { insurance: { policy: null, 7: ['x'] } });
  // A number, a text, a null and a range in words. On the screen '37.1' reads 37.10 and null reads
  // as nothing, but neither form may find its way into what is saved.
  Object.assign(record.consultation, {
    weight: 70.5,
    temperature: '37.1',
    heart_rate: '80 a 90',
    glucose: null,
    spo2: 97,
  });
  Object.assign(record.customer, { blood_type: 'O+', birth_year: 1890 });
  for (const { id } of started()) {
    // Taken before the screen opens, as the save is what might change it.
    const before = JSON.stringify(await getMedicalConsultation(id));
    const { screen } = await open(id);
    for (const tab of [0, 1, 2, 3]) screen.selectTab(tab);
    await answer(screen.back(), 'Guardar y regresar');
    expect(JSON.stringify(await getMedicalConsultation(id))).toBe(before);
  }
  // One move for each consultation: every save succeeded and closed its screen once.
  expect(bench.moves.length).toBe(started().length);
});

// Each failure must leave the screen open with its changes still unsaved, so that the fifth try
// can send them. An entry in the list keeps its trailing space, while the comma in '38,2' is
// stored as a point.
it('keeps what was written through every failure, and then saves all of it', async () => {
  const { screen, record } = await open(today().id);
  const history = new WrittenList(record.medical_history[1], WORDS[1]);
  history.type('Penicilina ');
  history.add();
  new VitalSigns(record.consultation).set('temperature', '38,2');
  // After 'lost' the change is stored although no answer came, so the tries after it meet a back
  // end that already has it.
  for (const trouble of ['drop', 'lost', 'error', 'empty'] as const) {
    bench.trouble.push({ path: 'medical/saveMedicalConsultation', answer: trouble, times: 1 });
    await answer(screen.back(), 'Guardar y regresar');
    // A message was shown, and the screen went nowhere.
    expect([lastToast() !== '', bench.moves]).toEqual([true, []]);
  }
  await answer(screen.back(), 'Guardar y regresar');
  expect(bench.moves).toEqual([['back']]);
  const { consultation, medical_history } = (await open(today().id)).record;
  expect([consultation.temperature, medical_history[1].content?.at(-1)]).toEqual(['38.2', 'Penicilina ']);
});

// Without a loaded record there is nothing to lay changes over, and a save could only overwrite
// the stored one with less. The question therefore offers no way to save.
it('never sends what it has not got', async () => {
  bench.trouble.push({ path: 'medical/getMedicalConsultation', answer: 'drop', times: 1 });
  const screen = new MedicalConsultation(today().id);
  await screen.consultation.start();
  // Held without awaiting, because the choices have to be read while the question is still open.
  const leaving = screen.back();
  expect(dialogs.question?.choices.map(({ label }) => label)).toEqual(['Cancelar', 'Regresar sin guardar']);
  await answer(leaving, 'Regresar sin guardar');
  expect([posted(), bench.moves]).toEqual([[], [['back']]]);
});

it('bills a finished consultation at once, and files it', async () => {
  const { id, client_id, title } = today();
  const { screen, record } = await open(id);
  const findings = new DoctorsFindings(record.diagnosis);
  // Two different services of the company that is signed in: the first is picked twice and has to
  // become one line with quantity 2.
  const [service, other] = bench.shop.products.filter(({ company_id, is_service }) => company_id === 1 && is_service);
  for (const done of [service, service, other]) findings.selectProcedure(done as Product);
  // The record may bring procedures of its own, and the two new lines stand after them. With three
  // earlier ones the length is 5, and 3 have to go.
  const rest = findings.diagnosis.procedures.length - 2;
  // The list closes up after each removal, so the next one to go is again at position 0.
  for (let position = 0; position < rest; position++) await answer(findings.removeProcedure(0), 'Borrar');
  await answer(screen.endConsult(), 'Finalizar', 'Aceptar');
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
  // A second tap on the button finds it done.
  await screen.endConsult();
  // The second call neither asked nor sent anything.
  expect(posted()).toHaveLength(1);

  const bill = await getReservation(id);
  expect(bill.services.map((line) => [line.id, line.quantity])).toEqual([
    [service.id, 2],
    [other.id, 1],
  ]);
  expect((await getMedicalConsultationPos(1, '')).map((row) => row.id)).toContain(id);
  const files = medicalFiles();
  // The files are searched by the patient's name, so that the first row is the file to look into.
  files.search = bench.shop.customers.find((client) => client.id === client_id)?.name ?? '';
  await files.start();
  const [file] = files.rows as MedicalFile[];
  expect(file.consultations).toContainEqual(expect.objectContaining({ id, title }));
});

// After the second pick `old_photo` must still name the picture that the back end has. Were it
// taken from the current `photo_url`, it would hold 'AAAA', which was never stored.
it('names the stored picture, however often another one is picked', async () => {
  const { record, details } = await open(today().id);
  const stored = record.customer.photo_url;
  for (const base64 of ['AAAA', 'BBBB']) {
    details.takePhoto({ uri: 'blob:1', base64 });
    expect(record.customer).toMatchObject({ old_photo: stored ?? '', photo_url: `"${base64}"`, new_photo: 1 });
  }
});

it('adds, corrects and removes what the doctor found', async () => {
  const { record } = await open(today().id);
  const { diagnosis } = record;
  // Emptied first, so that the positions used below are known.
  Object.assign(diagnosis, { diagnostics: [], studies: [], prescriptions: [] });
  const findings = new DoctorsFindings(diagnosis);
  findings.edit(DIAGNOSTICS);
  findings.editing?.form.set('name', '  ');
  findings.store();
  expect(findings.editing?.form.marks.name).toBe('¡Debe de escribir el título del diagnóstico!');
  // Each name is stored twice in a row. The first call closes the form, and the second must not
  // add the finding again; ' Gripe ' also loses its spaces.
  for (const name of [' Gripe ', 'Asma', 'Anemia']) {
    findings.edit(DIAGNOSTICS);
    findings.editing?.form.set('name', name);
    findings.store();
    findings.store();
  }
  findings.edit(DIAGNOSTICS, 1);
  findings.editing?.form.set('observation', 'Leve ');
  findings.store();
  // A cancelled form leaves the list as it was: the first title stays 'Gripe'.
  findings.edit(DIAGNOSTICS, 0);
  findings.editing?.form.set('name', 'Otra cosa');
  findings.cancel();
  await answer(findings.remove(DIAGNOSTICS, diagnosis.diagnostics[2]), 'Borrar');
  expect(diagnosis.diagnostics).toEqual([
    { title: 'Gripe', observation: '' },
    { title: 'Asma', observation: 'Leve' },
  ]);

  // One that was stored without its title can still be completed.
  diagnosis.studies = [{ title: null as unknown as string, observation: 'En ayunas' }];
  findings.edit(STUDIES, 0);
  findings.store();
  expect(findings.editing?.form.marks.name).toBe('¡Debe de escribir el título del studio!');
  await answer(findings.remove(STUDIES, diagnosis.studies[0]), 'Borrar');

  findings.edit(PRESCRIPTIONS);
  findings.editing?.form.set('name', 'Ibuprofeno');
  // Nothing, zero, a number with a letter behind it and a negative one are all refused, and the
  // form stays open for the next try.
  for (const quantity of ['', '0', '2a', '-1']) {
    findings.editing?.form.set('quantity', quantity);
    findings.store();
    expect(findings.editing?.form.marks.quantity).toBe('¡Debe de escribir una cantidad correcta!');
  }
  // A number is accepted as well as a text, and is stored as the text '1.5'.
  findings.editing?.form.set('quantity', 1.5);
  findings.store();
  expect([diagnosis.prescriptions, diagnosis.studies]).toEqual([
    [{ name: 'Ibuprofeno', quantity: '1.5', observation: '' }],
    [],
  ]);
  expect(findings.listOf(STUDIES)).toEqual([]);
});

// A blank entry is refused with an error, and a good one clears both the error and the field.
it('asks before an allergy goes, and a "no" takes its observation along', async () => {
  const { record } = await open(today().id);
  const [section, allergies] = record.medical_history;
  allergies.content = [];
  const list = new WrittenList(allergies, WORDS[1]);
  list.type('  ');
  list.add();
  expect([list.error, list.texts]).toEqual([true, []]);
  list.type('Mariscos');
  list.add();
  expect([list.error, list.typed, [...list.texts]]).toEqual([false, '', ['Mariscos']]);
  const removal = list.remove(0);
  expect(dialogs.question?.title).toBe('¿Desea eliminar Mariscos de las alegias?');
  await answer(removal, 'Eliminar');
  expect(list.texts).toHaveLength(0);

  const [item] = section.content as { name: string; is_selected: number | null; observation: string }[];
  const question = new Question(item);
  question.yes();
  question.write('Madre');
  // A second "yes" changes nothing: the observation written after the first has to stay.
  question.yes();
  expect(item).toMatchObject({ is_selected: 1, observation: 'Madre' });
  question.no();
  expect(item).toMatchObject({ is_selected: 0, observation: '' });
});

it('asks about an allergy that was typed and not added, before its tab or the consultation closes', async () => {
  const { screen, written } = await open(today().id);
  written[1].type('Látex ');
  // Not awaited yet: while the question is open, the tab must still be the old one.
  const turning = screen.selectTab(2);
  expect([dialogs.question?.title, screen.tab]).toEqual(['¿Desea agregar Látex a las alergias?', 0]);
  await answer(turning, 'No agregar');
  expect([screen.tab, written[1].typed, written[1].texts.includes('Látex ')]).toEqual([2, '', false]);
  written[1].type('Látex');
  written[5].type('Losartán');
  // Two lists hold a typed text, so after the choice to save there is one question for each of
  // them.
  await answer(screen.back(), 'Guardar y regresar', 'Agregar', 'Agregar');
  const { medical_history } = (await open(today().id)).record;
  expect([1, 5].map((place) => medical_history[place].content?.at(-1))).toEqual(['Látex', 'Losartán']);
});

// The record as it was opened has no 'Polen', and after the removal neither has the one here.
// Compared with the opened record alone, nothing would seem changed and the stored 'Polen' would
// stay, so what was last sent has to count too.
it('takes back what a save without an answer has stored', async () => {
  const { screen, written } = await open(today().id);
  written[1].type('Polen');
  written[1].add();
  bench.trouble.push({ path: 'medical/saveMedicalConsultation', answer: 'lost', times: 1 });
  await answer(screen.back(), 'Guardar y regresar');
  await answer(written[1].remove(written[1].texts.length - 1), 'Eliminar');
  await answer(screen.back(), 'Guardar y regresar');
  expect((await open(today().id)).written[1].texts).not.toContain('Polen');
});

// Both open the same record before either saves. The pressure and 'Látex' then differ from what
// the first screen holds, but were not changed there; even after a failed try, only the glucose
// may be laid over them.
it('does not undo at the second try what a colleague had saved before the first', async () => {
  const [mine, theirs] = [await open(today().id), await open(today().id)];
  new VitalSigns(theirs.record.consultation).set('systolic', '185');
  theirs.written[1].type('Látex');
  theirs.written[1].add();
  await answer(theirs.screen.back(), 'Guardar y regresar');
  new VitalSigns(mine.record.consultation).set('glucose', '99');
  bench.trouble.push({ path: 'medical/saveMedicalConsultation', answer: 'drop', times: 1 });
  await answer(mine.screen.back(), 'Guardar y regresar');
  await answer(mine.screen.back(), 'Guardar y regresar');
  const { record, written } = await open(today().id);
  expect([record.consultation, written[1].texts]).toMatchObject([
    { systolic: '185', glucose: '99' },
    expect.arrayContaining(['Látex']),
  ]);
});

it('brings back what was written when the app ended behind the camera, over what others have written since', async () => {
  const { id } = today();
  const first = await open(id);
  // Kept before it is overwritten, to be typed back later.
  const { glucose } = first.record.consultation;
  first.record.consultation.glucose = '101';
  bench.trouble.push({ path: 'medical/saveMedicalConsultation', answer: 'lost', times: 1 });
  await answer(first.screen.back(), 'Guardar y regresar');
  // Typed back: the answer was lost, and 101 is stored.
  first.record.consultation.glucose = glucose;
  first.record.consultation.weight = '81';
  first.details.takePhoto({ uri: 'blob:1', base64: 'AAAA' });
  // Not awaited, as the camera doesn't come back.
  void first.details.pickPhoto();
  // The draft is written asynchronously before the camera opens, so the test waits until it is
  // there.
  await vi.waitFor(async () => expect(await keptDrafts('consultation')).toHaveLength(1));
  const patient = bench.shop.customers.find((client) => client.id === today().client_id);
  Object.assign(patient ?? {}, { phone: '8888-1234' });
  // Opening the consultation once more stands for the next start of the app: it finds the draft,
  // joins it with the record as stored by now, and takes the pending photo in place of 'AAAA'.
  const { record, photo } = await open(id);
  expect(lastToast()).toBe('Se recuperó lo que no se había guardado');
  expect(record.consultation).toMatchObject({ weight: '81', glucose });
  expect(record.customer.phone).toBe('8888-1234');
  expect([record.customer.photo_url, photo.picked?.uri]).toEqual(['"iVBORpendiente"', 'file:pendiente']);
  // A draft is used up by reading it; otherwise it would be laid over the record again at the next
  // opening.
  expect(await keptDrafts('consultation')).toEqual([]);
});
