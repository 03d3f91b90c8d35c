import { preferences } from '../platform/preferences';
import { UnexpectedAnswer, whole } from './answers';
import type { Flag, Value } from './pos';
import type { Choice } from './reference';
import { form, request, send } from './request';
import { RouteNames } from './routes';
import type { SignedInUser } from './session';

export interface UserRecord extends Omit<SignedInUser, 'date' | 'token'> {
  pin?: string | null;
}

/** Somebody who works for the business, as its administrator sees them. */
export interface StaffUser {
  id: number;
  name: string;
  photo_url: string | null;
  role_name: string;
  identification: string | null;
  phone: string | null;
  email: string | null;
  /** 1 male, 2 female. */
  gender: Value;
  role_id: Value;
  address: string | null;
  companies: { id: number }[];
}

const ownId = () => preferences.get<SignedInUser>('user')?.id;

/** The first page of users, of the first company, with the companies to choose from. */
export const userIndex = request<{ companies: Choice[]; users: StaffUser[] }>(RouteNames.USER_INDEX);
export const getUsers = request<StaffUser[], [search: string, company_id: number, page: number]>(RouteNames.GET_USERS, [
  'search',
  'company_id',
  'page',
]);
/** 1 means done, here and in the next one. */
export const deleteUser = request<unknown, [id: number, photo_url: string | null]>(RouteNames.DELETE_USER, [
  'id',
  'photo_url',
]);
export const updateUserPassword = request<unknown, [user_id: number, password: string]>(
  RouteNames.UPDATE_USER_PASSWORD,
  ['user_id', 'password'],
);
export const addUserIndex = request<{ companies: Choice[]; roles: Choice[] }>(RouteNames.ADD_USER_INDEX);
/** A number above 0 means saved. */
export const addUser = form<{
  old_photo: string;
  /** Left out without a new picture. */
  photo_url: string | undefined;
  user_id: number;
  name: string;
  identification: string;
  phone: string;
  email: string;
  password: string;
  gender: Value;
  role_id: number;
  address: string;
  /** JSON text of all companies, each with `selected`. */
  companies: string;
}>(RouteNames.ADD_USER)([
  'old_photo',
  'photo_url',
  'user_id',
  'name',
  'identification',
  'phone',
  'email',
  'password',
  'gender',
  'role_id',
  'address',
  'companies',
]);

export const getUser = () => send<UserRecord>(RouteNames.GET_USER_BY_ID, { user_id: ownId() });
/** Gives the signed-in user a PIN, or takes it away. */
export const getPin = (apply: unknown) =>
  send<UserRecord>(RouteNames.ADD_USER_PIN, { user_id: ownId(), apply_pin: apply ? 1 : 0 });
/** True when another account has the e-mail already. */
export async function validateUser(email: string): Promise<boolean> {
  const answer = whole(await send(RouteNames.VALIDATE_UPDATE_USER, { user_id: ownId(), email }));
  if (Number.isNaN(answer)) throw new UnexpectedAnswer('number expected');
  return answer === 1;
}
/** Takes the ready-made text of the profile form. */
export const updateProfile = (profile: string) =>
  send<{ state: Flag; user: UserRecord }>(RouteNames.UPDATE_USER_PROFILE, profile);
