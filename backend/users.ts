/*
 * Answers the app's requests about the people of a shop, straight from its records in memory.
 * Lists are filtered, cut into pages and turned into rows by `rowOf`, while a person's own profile
 * goes out through `profileOf`. The app knows a role only by its number; saving a person looks
 * that number up in `rolesOf` and copies the role's type and permissions into the record. Refusals
 * are ordinary answers, 0 or a state of 0, and come before anything is written.
 */
import { isSet, whole } from '../src/api/answers';
import { keepPicture } from './pictures';
import type { Shop, User } from './records';
import type { Body, Routes } from './route';
import { contains, page } from './search';

interface Role {
  id: number;
  name: string;
  type_id: string;
  permission: User['permission'];
}

/**
 * Kept per shop: a renewed shop is another key and gets roles of its own, and the old list can go
 * when its shop does.
 */
const roles = new WeakMap<Shop, Role[]>();

/** The kinds of people that the business began with, each with what such a person may do. */
function rolesOf(shop: Shop): Role[] {
  const known = roles.get(shop);
  if (known) return known;
  // Worked out once, at the first call, because the ids are positions: types admin, cook, admin
  // give 1 for admin and 2 for cook. Working them out again after a person was deleted or changed
  // could shift the numbers that the app already holds.
  const kinds = [...new Set(shop.users.map(({ type_id }) => type_id ?? ''))];
  const made = kinds.map((type_id, position) => ({
    id: position + 1,
    name: type_id.slice(0, 1).toUpperCase() + type_id.slice(1),
    type_id,
    permission: shop.users.find((user) => user.type_id === type_id)?.permission ?? [],
  }));
  roles.set(shop, made);
  return made;
}

const text = (value: unknown): string => String(value ?? '').trim();

/** The companies that a person works for. */
export const named = ({ companies }: Shop, user: User) =>
  companies.filter(({ id }) => user.companies.includes(id)).map(({ id, name }) => ({ id, name }));

export function rowOf(shop: Shop, user: User) {
  // A person whose type is in no role gets an empty role name and the id 0.
  const role = rolesOf(shop).find(({ type_id }) => type_id === user.type_id);
  return {
    id: user.id,
    name: user.name,
    photo_url: user.photo_url ?? null,
    role_name: role?.name ?? '',
    identification: user.identification,
    phone: user.phone,
    email: user.email,
    gender: user.gender === 'M' ? 1 : 2,
    role_id: role?.id ?? 0,
    address: user.address,
    companies: user.companies.map((id) => ({ id })),
  };
}

/**
 * Filters first and cuts afterwards, so a page holds up to 50 matches.
 */
const usersOf = (shop: Shop, { search, company_id, page: number }: Body) =>
  page(
    shop.users.filter(({ companies, name, email }) => {
      return companies.includes(whole(company_id)) && contains(search, name, email);
    }),
    number,
    50,
  ).map((user) => rowOf(shop, user));

const byId = (shop: Shop, wanted: unknown) => shop.users.find(({ id }) => id === whole(wanted));
/**
 * `own` is the id that may keep the email, so a person can be saved unchanged. Only the asked
 * email is put in lower case here; that works because both routes that save one store it so.
 */
const emailTaken = (shop: Shop, email: unknown, own: unknown) =>
  shop.users.some((user) => user.email === text(email).toLowerCase() && user.id !== whole(own));

/**
 * Takes out the fields named here and lets the rest through, the PIN included. A field added to
 * User will therefore go out too unless it is listed.
 */
const profileOf = ({
  password: _password,
  permission: _permission,
  companies: _companies,
  token: _token,
  ...own
}: User) => own;

export const users: Routes = {
  signedIn: {
    'user/index': (_body, shop, user) => ({
      companies: named(shop, user),
      users: usersOf(shop, { company_id: user.companies[0] }),
    }),
    'user/getUsers': (body, shop) => usersOf(shop, body),
    'user/delete_user'({ id }, shop) {
      const position = shop.users.findIndex((user) => user.id === whole(id));
      // The check matters: for an unknown id the position is -1, and `splice` would remove the
      // last person.
      if (position >= 0) shop.users.splice(position, 1);
      return position >= 0 ? 1 : 0;
    },
    'user/update_user_password'({ user_id, password }, shop) {
      const user = byId(shop, user_id);
      if (!user || !text(password)) return 0;
      user.password = String(password);
      return 1;
    },
    'user/addUserIndex': (_body, shop, user) => ({
      companies: named(shop, user),
      roles: rolesOf(shop).map(({ id, name }) => ({ id, name })),
    }),
    'user/add_user'(body, shop) {
      const role = rolesOf(shop).find(({ id }) => id === whole(body.role_id));
      const known = byId(shop, body.user_id);
      const companies = (JSON.parse(String(body.companies)) as { id: number; selected: unknown }[])
        .filter(({ selected }) => isSet(selected))
        .map(({ id }) => whole(id));
      const email = text(body.email).toLowerCase();
      if (!role || !companies.length || emailTaken(shop, email, body.user_id)) return 0;
      // An id that is no longer known is refused, so saving a deleted person doesn't make a new
      // one. Only the id 0 may create, and then a password is required.
      if (!known && (whole(body.user_id) !== 0 || !text(body.password))) return 0;
      const fields = {
        name: text(body.name),
        identification: text(body.identification),
        phone: text(body.phone),
        email,
        gender: whole(body.gender) === 1 ? 'M' : 'F',
        address: text(body.address),
        type_id: role.type_id,
        permission: role.permission,
        photo_url: keepPicture(shop, 'usuario', body.photo_url, body.old_photo),
        companies,
      };
      // The password, PIN and token are not among the fields, so an edit leaves them as they are.
      if (known) return Object.assign(known, fields).id;
      const id = shop.nextId();
      shop.users.push({
        ...fields,
        id,
        password: String(body.password),
        pin: '',
        token: `person-${id}`,
      });
      return id;
    },
    'user/get_user_by_id': (_body, _shop, user) => profileOf(user),
    'user/add_user_pin'({ apply_pin }, shop, user) {
      user.pin = '';
      // The PIN was just emptied, so the loop draws at least once if one is wanted, from 1000 to
      // 9999, and again while another person has the same. If none is wanted, it stays empty.
      while (isSet(apply_pin) && (!user.pin || shop.users.some((other) => other !== user && other.pin === user.pin))) {
        user.pin = String(1000 + Math.floor(Math.random() * 9000));
      }
      return profileOf(user);
    },
    'user/validate_update_user': ({ email }, shop, user) => (emailTaken(shop, email, user.id) ? 1 : 0),
    'user/updateProfile'(body, shop, user) {
      const { name, identification, email, phone } = body;
      if (!text(name) || emailTaken(shop, email, user.id)) return { state: 0 };
      Object.assign(user, { name, identification, email: text(email).toLowerCase(), phone });
      user.photo_url = keepPicture(shop, 'usuario', body.photo_url, body.old_photo);
      if (isSet(body.change_password)) user.password = String(body.password);
      return { state: 1, user: profileOf(user) };
    },
  },
};
