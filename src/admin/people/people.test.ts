/*
 * Runs the staff list, the user form and the profile against a simulated back end, without drawing
 * a screen. Each test signs in as the manager, drives the screen's object as taps would, and then
 * looks at toasts, requests sent and the records in `bench.shop`. Failures are queued in
 * `bench.trouble` for a path and a number of times: after "drop" the change was not made, after
 * "lost" it was made but the answer never came. An action that asks a question is started without
 * await, answered with `press`, and awaited only then.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { StaffUser } from '../../api/user';
import { currentUser, storedCompanies } from '../../core/session';
import { dialogs } from '../../platform/dialogs';
import { AddUser } from './AddUser';
import { Profile } from './Profile';
import { Users } from './Users';

const bench = testBackend();
/**
 * The bodies sent to one path, in the order of sending; an empty list proves that nothing went
 * out.
 */
const sent = (path: string) =>
  bench.requests.filter((request) => request.path === path).map(({ body }) => body as Record<string, unknown>);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

async function list() {
  const users = new Users();
  await users.list.start();
  return users;
}

/**
 * The cast hides that the result is undefined when no row matches; the deletion test relies on
 * that.
 */
const rowOf = ({ list }: Users, name: string) => list.rows?.find((row) => row.name.startsWith(name)) as StaffUser;

describe('the list', () => {
  it('loads again from the beginning when the first try failed, whatever was searched for', async () => {
    // The very first request fails, so the companies are still unknown at the second start.
    bench.trouble.push({ path: 'user/index', answer: 'drop', times: 1 });
    const users = await list();
    expect([users.list.rows, users.list.failed]).toEqual([null, true]);
    // The retry has to fetch the companies first and then search in a second request, since the
    // first answer brings everybody.
    users.list.search = 'karla';
    await users.list.start();
    expect(users.list.rows?.map(({ name }) => name)).toEqual(['Karla Rojas Chaves']);
  });

  it('never shows the password typed for one person to the next', async () => {
    const users = await list();
    const [ana, luis] = [rowOf(users, 'Ana'), rowOf(users, 'Luis')];
    users.openPassword(luis);
    // Five characters, one too few. The check fails before anything is sent, and the dialog stays
    // open.
    users.password.set('password', 'corta');
    users.password.set('confirm_password', 'corta');
    await users.resetPassword();
    expect(users.password.marks.confirm_password).toBe('¡La contraseña debe tener como mínimo 6 dígitos!');
    users.password.set('password', 'secreta');
    users.password.set('confirm_password', 'secreta');
    // Now the texts pass and the request itself fails, so they are still in the form when the next
    // person's dialog opens.
    bench.trouble.push({ path: 'user/update_user_password', answer: 'drop', times: 1 });
    await users.resetPassword();
    users.openPassword(ana);
    expect(users.password.values).toEqual({ password: '', confirm_password: '' });
    expect(bench.shop.users.map(({ password }) => password)).not.toContain('secreta');
  });

  it('loses a person whom somebody else has deleted, and says so to the end', async () => {
    const users = await list();
    const luis = rowOf(users, 'Luis');
    const before = bench.shop.users;
    // Taken out behind the list's back: the loaded rows still show this person, so the deletion is
    // sent for somebody who is gone.
    bench.shop.users = before.filter(({ id }) => id !== luis.id);
    const removal = users.remove(luis);
    // Awaiting the removal before this tap would hang, because it waits for the answer to its
    // question.
    press('Eliminar');
    await removal;
    await idle();
    // The row is gone because `remove` loads the list again before it reports.
    expect([rowOf(users, 'Luis'), lastToast()]).toEqual([undefined, '¡Usuario eliminado con exito!']);
    bench.shop.users = before;
  });

  it('warns people who delete themselves', async () => {
    const users = await list();
    const removal = users.remove(rowOf(users, 'Marcela'));
    expect(dialogs.question?.message).toBe('Es su propio usuario: no podrá volver a ingresar');
    press('Cancelar');
    await removal;
    // Cancelling ends the removal without any request.
    expect(sent('user/delete_user')).toEqual([]);
  });
});

describe('the form', () => {
  // Null opens an empty form for a new user. The roles are awaited because `role_index` is a
  // position among them.
  async function open(user: StaffUser | null) {
    const screen = new AddUser(user);
    await screen.roles.start();
    return screen;
  }

  it('makes one user who can sign in, with every company marked or not', async () => {
    const screen = await open(null);
    // An untouched form marks six fields; the three texts, the role, the company and the passwords
    // below clear them.
    await screen.addUser();
    expect(Object.keys(screen.form.marks)).toHaveLength(6);
    for (const [field, text] of Object.entries({ name: 'Rita', email: 'rita@tarvelo.cr', address: 'Cartago' })) {
      screen.form.set(field as 'name', text);
    }
    screen.form.set('role_index', 1);
    screen.setCompany(1);
    // The two passwords differ, so this attempt leaves one mark and is not sent.
    screen.setPassword('confirm_password', 'x1');
    screen.setPassword('password', 'x2');
    await screen.addUser();
    expect(Object.keys(screen.form.marks)).toEqual(['confirm_password']);
    screen.setPassword('password', 'x1');
    // The first save creates the user, but its answer is lost. To the form this looks like a
    // failure, so the person tries again, this time with "x3".
    bench.trouble.push({ path: 'user/add_user', answer: 'lost', times: 1 });
    for (const password of ['x1', 'x3']) {
      screen.setPassword('password', password);
      screen.setPassword('confirm_password', password);
      const saving = screen.addUser();
      press('Guardar');
      await saving;
    }
    const bodies = sent('user/add_user');
    // The companies travel as JSON text with every company in it: position 1 is the company with
    // id 2, so that one has `selected` 1 and all others 0.
    expect([bodies.length, JSON.parse(String(bodies[1].companies))]).toEqual([
      2,
      bench.shop.companies.map(({ id, name }) => ({ id, name, selected: id === 2 ? 1 : 0 })),
    ]);
    // Two requests, yet one user, and with the first password. The toast has to say so, or the
    // person would try to sign in with "x3".
    expect(bench.shop.users.filter(({ name }) => name === 'Rita')).toMatchObject([{ password: 'x1' }]);
    expect(lastToast()).toBe('¡Usuario guardado con éxito! / La contraseña es la que digitó primero');
    await bench.signIn('rita@tarvelo.cr');
    expect(currentUser()?.name).toBe('Rita');
    // Two saves but a single move, back to the list with the index of the marked company.
    expect(bench.moves).toEqual([['replace user', { company_index: 1 }]]);
    const users = new Users(1);
    await users.list.start();
    expect(rowOf(users, 'Rita')).toBeDefined();
  });

  it('asks for a company at the first tap when two people have each taken another one away', async () => {
    const luis = rowOf(await list(), 'Luis');
    const stored = bench.shop.users.find(({ id }) => id === luis.id) as { companies: number[] };
    const before = stored.companies;
    // Two companies are needed here, so that each of the two forms can take away a different one
    // and still have one left by its own view.
    stored.companies = [1, 2];
    // Read again after the change, so that both forms start from companies 1 and 2.
    const row = rowOf(await list(), 'Luis');
    const screens = [await open(row), await open(row)];
    for (const [position, screen] of screens.entries()) {
      // The first form takes away company 1 and leaves [2]. The second still shows both and takes
      // away company 2; put together, nobody would be left.
      screen.setCompany(position);
      const saving = screen.addUser();
      press('Guardar');
      await saving;
    }
    // The second save stores nothing: the record keeps [2], and the form asks for a company after
    // a single tap.
    expect([lastToast(), screens[1].form.marks, stored.companies]).toEqual([
      '¡Otra persona cambió este registro! / Seleccione al menos una compañía',
      { companies: 'Seleccione al menos una compañía' },
      [2],
    ]);
    stored.companies = before;
  });

  it('says why nobody else can have the same address', async () => {
    const screen = await open(null);
    // The leading blank and the capital letter must not make this pass for a new address.
    for (const [field, text] of Object.entries({ name: 'Otra Ana', email: ' Admin@tarvelo.cr', role_index: 1 })) {
      screen.form.set(field as 'name', text as string);
    }
    screen.selectAll();
    for (const field of ['password', 'confirm_password'] as const) screen.setPassword(field, 'secreta');
    const saving = screen.addUser();
    press('Guardar');
    await saving;
    // Until then the screen takes no tap: another address must not get the mark.
    expect(dialogs.wait).toBe('Guardando usuario');
    // The save has already returned, but the reason comes later, along with the mark on the field.
    await idle();
    expect([lastToast(), screen.form.marks]).toEqual([
      '¡Error al guardar el usuario! / El correo electrónico ya está en uso',
      { email: true },
    ]);
  });

  it('changes nothing of somebody who is saved untouched, and warns of losing access', async () => {
    const marcela = rowOf(await list(), 'Marcela');
    // A deep copy, since comparing the stored object with itself would hide a change made in
    // place.
    const before = structuredClone(bench.shop.users.find(({ id }) => id === marcela.id));
    const screen = await open(marcela);
    // What this save has the app read again comes after what the next one does.
    bench.trouble.push({ path: 'user/get_user_by_id', delay: 150, times: 1 });
    const saving = screen.addUser();
    // Nothing is being lost, so the question carries no warning.
    expect(dialogs.question?.message).toBe('');
    press('Guardar');
    await saving;
    expect(bench.shop.users.find(({ id }) => id === marcela.id)).toEqual(before);
    const other = await open(marcela);
    // Takes the first company away from the person who is signed in, which is what brings up the
    // warning below.
    other.setCompany(0);
    other.form.set('name', 'Marcela Q.');
    other.photo.take({ uri: 'x', base64: 'QUJD' } as never);
    const losing = other.addUser();
    expect(dialogs.question?.message).toMatch(/podría perder el acceso/);
    press('Guardar');
    await losing;
    await idle();
    // The late answer to the first save must not bring back the old name; renewOwn drops an answer
    // that a later call has overtaken.
    expect(currentUser()).toMatchObject({ id: marcela.id, name: 'Marcela Q.', photo_url: expect.any(String) });
    // The session keeps only the company with id 2. keepOwn copies named fields, so a PIN in the
    // fetched record does not get into the stored user.
    expect([storedCompanies().map(({ id }) => id), 'pin' in Object(currentUser())]).toEqual([[2], false]);
    // Writes the old values into the same stored object, so that this test's changes don't stay
    // behind.
    Object.assign(bench.shop.users.find(({ id }) => id === marcela.id) as object, before);
  });
});

describe('the profile', () => {
  async function open() {
    const profile = new Profile();
    await profile.user.start();
    return profile;
  }

  it('keeps what is being typed when a PIN comes, and the PIN when none does', async () => {
    const profile = await open();
    profile.form.set('phone', '7000-1111');
    // The phone number is typed but not saved; fetching a PIN must not load the form over it.
    await profile.getPIN(false);
    await profile.getPIN(true);
    const { pin } = profile;
    expect([pin, profile.form.values.phone]).toEqual([expect.stringMatching(/^\d{4}$/), '7000-1111']);
    // An error is a clear no, so the PIN shown before still holds and stays.
    bench.trouble.push({ path: 'user/add_user_pin', answer: 'error', times: 1 });
    await profile.getPIN(false);
    expect([profile.pin, profile.apply_pin, lastToast()]).toEqual([
      pin,
      true,
      '¡Error al generar el PIN! / Intente nuevamente',
    ]);
    // Emptied so that the last toast can't be the one from the error above.
    dialogs.toasts = [];
    // Here the PIN may have changed unseen, so the old one is no longer shown.
    bench.trouble.push({ path: 'user/add_user_pin', answer: 'lost', times: 1 });
    await profile.getPIN(false);
    expect([profile.pin, profile.apply_pin, lastToast()]).toEqual(['', false, '']);
  });

  it('saves the person and keeps the sign-in; no password stays behind', async () => {
    const profile = await open();
    const before = currentUser();
    profile.form.set('name', 'Marcela Q.');
    profile.photo.take({ uri: 'x', base64: 'QUJD' } as never);
    profile.changePassword(true);
    // Five characters are too few, and no request goes out; the six below pass.
    profile.setPassword('password', '12345');
    profile.setPassword('retry_password', '12345');
    await profile.addProfile();
    expect(sent('user/updateProfile')).toEqual([]);
    profile.setPassword('password', '123456');
    profile.setPassword('retry_password', '123456');
    // Two taps at once must send one request, which the count below confirms.
    await Promise.all([profile.addProfile(), profile.addProfile()]);
    const [body] = sent('user/updateProfile');
    // The order counts as well. `retry_password` is absent: it serves only the comparison in the
    // form.
    expect(Object.keys(body)).toEqual(
      'photo_url id name identification email phone change_password password old_photo'.split(' '),
    );
    expect([body.photo_url, body.change_password, sent('user/updateProfile').length]).toEqual(['"QUJD"', 1, 1]);
    // Only the name and the picture differ from before; after the save, `old_photo` holds the new
    // file's name.
    expect(currentUser()).toEqual({ ...before, name: 'Marcela Q.', photo_url: profile.photo.old_photo });
    expect([profile.form.values.password, profile.form.locked]).toEqual(['', false]);
    const { password } = bench.shop.users.find(({ id }) => id === before?.id) as { password: string };
    expect(password).toBe('123456');
  });

  it('says that a new password may hold which was given up after its answer got lost', async () => {
    const NEW = 'Una respuesta se perdió: su contraseña puede ser ya la nueva';
    const profile = await open();
    const type = (password: string) => {
      profile.changePassword(true);
      for (const field of ['password', 'retry_password'] as const) profile.setPassword(field, password);
    };
    type('primera');
    // The back end may have taken "primera", but the profile never hears of it.
    bench.trouble.push({ path: 'user/updateProfile', answer: 'lost', times: 1 });
    await profile.addProfile();
    // Giving the change up does not undo it, so the next successful save adds the note about the
    // password.
    profile.changePassword(false);
    await profile.addProfile();
    expect(lastToast()).toBe(`¡Perfil actualizado correctamente! / ${NEW}`);
    // The note comes once; a further save reports plain success.
    await profile.addProfile();
    expect(lastToast()).toBe('¡Perfil actualizado correctamente!');

    type('segunda');
    // This time the answer arrives unreadable and the person leaves instead of saving again, so
    // the warning has to come on the way out.
    bench.trouble.push({ path: 'user/updateProfile', answer: 'garbled', times: 1 });
    profile.form.set('name', 'Marcela R.');
    await profile.addProfile();
    const leaving = profile.back();
    press('Salir');
    await leaving;
    await idle();
    // The new name shows that the session was brought up to date although the save looked failed.
    expect([lastToast(), currentUser()?.name]).toEqual([`¡Advertencia! / ${NEW}`, 'Marcela R.']);
  });

  it('stores nothing when the address is somebody else’s', async () => {
    const profile = await open();
    profile.setEmail('admin@tarvelo.cr');
    await profile.addProfile();
    await idle();
    // The address is checked before the save: no update is sent, and the session keeps the old
    // one.
    expect([lastToast(), sent('user/updateProfile'), currentUser()?.email]).toEqual([
      '¡El correo electrónico ya está en uso!',
      [],
      'gerencia@tarvelo.cr',
    ]);
  });
});
