/*
 * Drives BillingSetup without a screen, against a test backend that stores what is saved and
 * records each request. A test opens a set-up, changes it and saves it, then looks at the requests
 * sent, the last toast, the open dialogue, or a second set-up opened afresh to see what was
 * stored. Failures are queued in bench.trouble for a path before the call they should hit. Where a
 * call waits for a question, its promise is kept, the button pressed, and only then is the promise
 * awaited; awaiting it first would hang the test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { routes } from '../../backend/routes';
import { answer, lastToast, press, testBackend } from '../../backend/testing';
import { electronicBilling } from '../api/electronicBilling';
import { dialogs } from '../platform/dialogs';
import { pickFile } from '../platform/pickFile';
import { BillingSetup, type SetupValues } from './BillingSetup';

// Vitest lifts this above the imports, so BillingSetup gets the stub too. Without a prepared
// answer the stub gives undefined, which pickKey takes as no file chosen.
vi.mock('../platform/pickFile', () => ({ pickFile: vi.fn() }));

const bench = testBackend();
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

const SAVED = '¡Información guardada con éxito!';
/**
 * In the order they were sent, and including requests that were answered with trouble, so the
 * counts below are of attempts and not of successes.
 */
const bodies = (path: string) =>
  bench.requests.filter((request) => request.path === path).map(({ body }) => body as Record<string, unknown>);
const saved = () => bodies('setting/saveElectronicBilling');

/**
 * Stands for somebody opening the screen anew: nothing typed earlier is carried over, only what
 * the backend stored. start() already loads the company at index 0, so only another index needs
 * selectCompany. Index 0 is company 1 in the requests, index 1 is company 2.
 */
async function open(company_index = 0): Promise<BillingSetup> {
  const setup = new BillingSetup();
  await setup.start();
  if (company_index) await setup.selectCompany(company_index);
  return setup;
}

it('a set-up that did not come can not be saved over the stored one', async () => {
  // Two failures cover the load in open() and the first start() below; the third load gets
  // through. In between, save() returns at once because nothing was loaded, so no request with
  // empty fields goes out.
  bench.trouble.push({ path: 'setting/electronicBillingSetting', answer: 'drop', times: 2 });
  const setup = await open();
  await setup.save();
  expect([setup.ready, setup.records.failed, saved()]).toEqual([false, true, []]);
  await setup.start();
  expect(setup.ready).toBe(false);
  await setup.start();
  expect([setup.ready, setup.form.values.name]).toEqual([true, 'Comercial La Sabana S.A.']);
});

it('after a company change that failed the form belongs to the company shown', async () => {
  const setup = await open();
  // Queued after open(), so it hits the load for the other company. The filter then stays at 0 and
  // the form keeps its record, which is why the save still goes to company 1.
  bench.trouble.push({ path: 'setting/electronicBillingSetting', answer: 'html', times: 1 });
  await setup.selectCompany(1);
  await setup.save();
  expect([setup.records.filter.company_index, saved()[0].company_id, saved()[0].is_active]).toEqual([0, 1, 1]);
});

describe('what is missing', () => {
  // Each entry spoils one field of a set-up that is otherwise complete. The e-mail and the PIN are
  // judged more strictly because set() marks them as typed: '123' has 3 characters where a new PIN
  // needs 4.
  const change: Record<string, Partial<SetupValues>> = {
    name: { name: '' },
    rfc_index: { rfc_index: null },
    email: { email: 'facturas@' },
    phone: { phone: '2290' },
    district: { district: null },
    certified_password: { certified_password: '123' },
    key: { key: null },
    activities: { activities: [] },
  };
  it.each(Object.keys(change))('%s: it is said, and saved only switched off', async (name) => {
    const setup = await open();
    // Through set(), an empty list of activities also clears main_activity. If it did not, the
    // `activities` getter would put the main one back and nothing would be missing.
    for (const [key, value] of Object.entries(change[name])) setup.set(key as keyof SetupValues, value as never);
    const done = setup.save();
    await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Informacion incompleta!'));
    expect(Object.keys(setup.form.marks)).toEqual([name]);
    press('Cancelar');
    await done;
    expect(saved()).toEqual([]);
  });

  it('an empty set-up names every field, and goes out with zeros', async () => {
    const setup = await open(1);
    setup.set('is_active', true);
    const done = setup.save();
    // press() is inside waitFor so that it is tried again if the question is not open yet.
    await vi.waitFor(() => press('Solo guardar'));
    await done;
    // One mark for each entry that missing() checks. The switch was turned on above, yet is_active
    // goes out as 0 because the set-up is incomplete.
    expect(Object.keys(setup.form.marks).length).toBe(14);
    expect(saved()[0]).toMatchObject({
      company_id: 2,
      is_active: 0,
      rfc_id: 0,
      province_id: 0,
      canton_id: 0,
      district_id: 0,
      economic_activities_selected: [],
    });
  });

  it('a stored e-mail or PIN holds as it is; a phone always needs its digits', async () => {
    const before = await open(1);
    before.set('email', 'antiguo');
    before.set('certified_password', '1');
    before.set('phone', '2290');
    const done = before.save();
    await vi.waitFor(() => press('Solo guardar'));
    await done;
    // The new set-up has nothing typed, so the e-mail and the one-digit PIN only have to be
    // non-empty. The phone is measured in any case: '2290' has 4 characters and 8 are needed.
    const { missing } = await open(1);
    expect([missing.email, missing.certified_password, !!missing.phone]).toEqual([false, false, true]);
  });
});

describe('the key file', () => {
  const withKey = async (name = 'nueva.p12') => {
    const setup = await open();
    // Good for one pick only; a second pickKey() in the same test would get no file.
    vi.mocked(pickFile).mockResolvedValueOnce(new File(['llave'], name));
    await setup.pickKey();
    return setup;
  };

  it('follows the saved set-up, and a stored one is never sent', async () => {
    const setup = await withKey();
    // Both calls start before either has an answer, and still one set-up and one key go out.
    await Promise.all([setup.save(), setup.save()]);
    expect([lastToast(), saved().length, bodies('setting/addCryptedKey')]).toMatchObject([
      SAVED,
      1,
      [{ company_id: '1', cripted_key: { name: 'nueva.p12' } }],
    ]);
    // A key read from the backend has a name but no file, so send() ends before the key request
    // and the count stays at 1.
    await (await open()).save();
    expect(bodies('setting/addCryptedKey').length).toBe(1);
  });

  it.each([
    ['refused', undefined],
    ['not answered', 'drop'],
    ['answered with an error', 'error'],
  ] as const)('%s: that is told, and the next save sends it again', async (_case, answer) => {
    // The refusal needs no queued trouble: the backend turns down 'foto.png' itself. The other two
    // cases send a good name and have the answer spoiled.
    const setup = await withKey(answer ? 'nueva.p12' : 'foto.png');
    if (answer) bench.trouble.push({ path: 'setting/addCryptedKey', answer, times: 1 });
    await setup.save();
    // save() does not wait for this message to be closed, so it can be awaited first and the
    // button pressed afterwards. The picked file stays in the form, which is why the second save
    // sends it again.
    expect(dialogs.question?.title).toBe('¡Error al guardar la llave criptográfica!');
    press('Aceptar');
    await setup.save();
    expect(bodies('setting/addCryptedKey').length).toBe(2);
  });

  it.each([
    ['the set-up', 'setting/saveElectronicBilling', 0],
    ['a wrong file', 'setting/addCryptedKey', 2],
  ] as const)('is in no doubt after a plain no to %s', async (_case, path, no) => {
    // Replaces the backend's answer once. Both 0 and 2 are answers that can be read, so answerTo()
    // puts inDoubt back to what it was. The new key and the new PIN are both still in the form, so
    // the missing warning depends on inDoubt alone.
    vi.spyOn(routes.signedIn, path).mockReturnValueOnce(no);
    const setup = await withKey();
    setup.setSecret('certified_password', '1928');
    await setup.save();
    answer();
    const leaving = setup.back();
    press('Salir');
    await leaving;
    expect(lastToast()).not.toContain('se perdió');
  });

  it('stays here when the set-up was refused', async () => {
    const setup = await withKey();
    bench.trouble.push({ path: 'setting/saveElectronicBilling', answer: 'error', times: 1 });
    await setup.save();
    // The text is the one for a refusal, not for an unexpected error or a lost connection. The key
    // waits for a set-up that was saved, hence no key request.
    expect([lastToast(), bodies('setting/addCryptedKey')]).toEqual([
      '¡Error al guardar la información! / Intente nuevamente',
      [],
    ]);
  });
});

it('keeps nothing of it on the device, and no secret comes in clear', async () => {
  const setup = await open();
  setup.set('password', 'Muy-Secreta-1');
  setup.set('certified_password', '7391');
  await setup.test();
  await setup.save();
  expect(lastToast()).toBe(SAVED);
  const kept = Array.from({ length: localStorage.length }, (_, at) => localStorage.getItem(localStorage.key(at) ?? ''));
  // Shows that the storage really was read; without it the next check would also pass on an empty
  // one.
  expect(kept.join()).toContain('gerencia@tarvelo.cr');
  expect(kept.join()).not.toMatch(/Muy-Secreta|7391/);
  // setSecret can be taken off its object because the class binds its methods.
  const { setSecret, form } = await open();
  const { password, certified_password } = form.values;
  expect([password, certified_password]).toEqual(['*'.repeat(13), '****']);
  // Whoever writes after the stars, or takes one away, begins a new secret.
  for (const text of [`${password}O`, 'Ot']) setSecret('password', text);
  // '***' is the beginning of the four stored stars, so one was deleted and the whole PIN is
  // emptied. In the loop above, 13 stars and 'O' leave 'O'; that now counts as typed, so 'Ot' is
  // taken whole.
  setSecret('certified_password', '***');
  expect(form.values).toMatchObject({ password: 'Ot', certified_password: '' });
});

it('what was saved incomplete is enabled with the save that completes it', async () => {
  const setup = await open();
  const { address } = setup.form.values;
  setup.set('address', '');
  // Only the first of the two incomplete saves loses its answer. After both, the backend holds the
  // set-up switched off, but held_off keeps that from overwriting the switch in the form, so the
  // completed save sends 1.
  bench.trouble.push({ path: 'setting/saveElectronicBilling', answer: 'lost', times: 1 });
  for (let time = 0; time < 2; time++) {
    const saving = setup.save();
    await vi.waitFor(() => press('Solo guardar'));
    await saving;
  }
  setup.set('address', address);
  await setup.save();
  expect(saved().map(({ is_active }) => is_active)).toEqual([0, 0, 1]);
});

it('a PIN that is too short never enables it, however often it is saved', async () => {
  const setup = await open();
  // '12' stays recorded as typed after a save. Were it forgotten, the PIN would count as a stored
  // one on the next round, for which any length will do, and the set-up would be enabled.
  setup.setSecret('certified_password', '12');
  for (let time = 0; time < 3; time++) {
    const saving = setup.save();
    await vi.waitFor(() => press('Solo guardar'));
    await saving;
  }
  expect(saved().map(({ is_active }) => is_active)).toEqual([0, 0, 0]);
});

it('a secret that was stored is begun anew, also where the form stayed open', async () => {
  const setup = await open();
  setup.setSecret('password', 'clave-uno');
  await setup.save();
  await setup.save();
  // The result 'd' shows that the form now holds stars in place of 'clave-uno'. With the typed
  // text still there, setSecret would have kept it and given 'clave-unod'.
  setup.setSecret('password', `${setup.form.values.password}d`);
  expect(setup.form.values.password).toBe('d');
});

it.each(['drop', 'lost', 'garbled'] as const)(
  'whoever gives up a new secret after a "%s" answer hears that it may hold',
  async (answer) => {
    const setup = await open();
    setup.setSecret('certified_password', '1928');
    // A request that fails leaves answerTo() before inDoubt is reset, and an answer that can't be
    // read keeps it set. The PIN in the form still equals the typed one, so leaving brings the
    // warning.
    bench.trouble.push({ path: 'setting/saveElectronicBilling', answer, times: 1 });
    await setup.save();
    const leaving = setup.back();
    press('Salir');
    await leaving;
    expect(lastToast()).toMatch(/^¡Advertencia! .* pueden estar guardadas$/);
  },
);

it('the main activity stays the one that was chosen here, beside what a colleague adds', async () => {
  // Both are opened before either saves, so the second save meets a list that has changed since it
  // was loaded.
  const [setup, other] = [await open(), await open()];
  const [one, two] = [901, 902].map((id) => ({ id, code: `${id}`, name: `Actividad ${id}` }));
  other.chooseActivity('secondary');
  other.selectActivity(two);
  await other.save();
  setup.chooseActivity('main');
  setup.selectActivity(one);
  await setup.save();
  const { activities } = (await open()).form.values;
  expect([activities[0].id, activities.some(({ id }) => id === 902)]).toEqual([901, true]);
});

describe('of two people who change the activities', () => {
  const [one, two, three] = [901, 902, 903].map((id) => ({ id, code: `${id}`, name: `Actividad ${id}` }));
  const choose = (setup: BillingSetup, which: 'main' | 'secondary', activity: typeof one) => {
    setup.chooseActivity(which);
    setup.selectActivity(activity);
  };
  // Read through the getter, which puts the main activity first even where the merged list has
  // lost it or holds it further back.
  const ids = (setup: BillingSetup) => setup.activities.map(({ id }) => id);
  type Change = (setup: BillingSetup) => void;
  const makeTwoMain: Change = (setup) => choose(setup, 'main', two);
  // Position 1 is 902, as both people start from [901, 902].
  const dropTwo: Change = (setup) => setup.removeActivity(1);

  // Each row gives the change saved first, the change saved after it, and the ids expected. In the
  // second row the later person drops 902 from the list, but it was made the main one meanwhile,
  // so it comes back through main_activity and the result is [902].
  it.each<[string, Change, Change, number[]]>([
    ['one adds another', makeTwoMain, (setup) => choose(setup, 'secondary', three), [902, 903]],
    ['one removes what the other has made the main one', makeTwoMain, dropTwo, [902]],
    ['one makes the main one what the other has removed', dropTwo, makeTwoMain, [902]],
    [
      'one changes something else, whose earlier main one is a secondary one now',
      (setup) => {
        // Taking 902 as main replaces 901 and removes 902 from the secondary ones, leaving [902];
        // adding 901 then gives [902, 901].
        makeTwoMain(setup);
        choose(setup, 'secondary', one);
      },
      (setup) => setup.set('phone', '22220003'),
      [902, 901],
    ],
  ])('the main one is the one that was chosen last: %s', async (_, theirs, mine, wanted) => {
    const first = await open();
    first.set('activities', [one, two]);
    await first.save();
    // Opened after the common starting list was stored, while `first` stays open with what it
    // knew. `mine` is applied only once `theirs` has been saved.
    const other = await open();
    theirs(other);
    await other.save();
    mine(first);
    await first.save();
    expect([lastToast(), ids(first), ids(await open())]).toEqual([SAVED, wanted, wanted]);
  });
});

it('the main activity that a save without an answer has stored can be taken back', async () => {
  const setup = await open();
  const [before] = setup.activities;
  const choose = (activity: typeof before) => {
    setup.chooseActivity('main');
    setup.selectActivity(activity);
  };
  choose({ id: 904, code: '904', name: 'Actividad 904' });
  bench.trouble.push({ path: 'setting/saveElectronicBilling', answer: 'lost', times: 1 });
  await setup.save();
  // This is the activity the form was first filled with, but the backend holds 904 by now. It must
  // therefore still count as a change and be sent.
  choose(before);
  await setup.save();
  expect((await open()).activities[0].id).toBe(before.id);
});

it('a stored secret that is no row of stars is corrected like any other text, also when it is a number', async () => {
  // A genuine answer with only the two secrets replaced, so the rest of the form fills as usual.
  const answer = await electronicBilling(1);
  Object.assign(answer.data, { password: 'Clave-1', p12_password: 4821 });
  vi.spyOn(routes.signedIn, 'setting/electronicBillingSetting').mockReturnValueOnce(answer);
  const { setSecret, form } = await open();
  setSecret('password', 'Clave-12');
  // Shorter than the stored 4821 and yet kept as '482': only a row of stars is emptied when
  // something is taken from its end.
  setSecret('certified_password', '482');
  expect(form.values).toMatchObject({ password: 'Clave-12', certified_password: '482' });
});

it('activities: a main one first, none twice', async () => {
  const setup = await open(1);
  const [one, two] = [1, 2].map((id) => ({ id, code: `${id}`, name: `Actividad ${id}` }));
  // The warnings are given within selectActivity(), so the last toast can be read straight away.
  const choose = (which: 'main' | 'secondary', activity: typeof one) => {
    setup.chooseActivity(which);
    setup.selectActivity(activity);
    return lastToast();
  };
  expect(choose('secondary', one)).toBe('¡Debe de seleccionar primero la actividad principal!');
  choose('main', one);
  expect(choose('secondary', one)).toBe('¡Esta actividad ya ha sido seleccionada!');
  choose('secondary', two);
  choose('main', two);
  // 2 was secondary in [1, 2]. Chosen as main it takes the place of 1 and is filtered from the
  // rest, so one entry remains.
  expect(setup.form.values.activities).toEqual([two]);
});
