import { preferences } from '../platform/preferences';
import { whole } from './answers';
import { request, send } from './request';
import type { SignedInUser } from './session';

export interface UserRecord extends Omit<SignedInUser, 'date' | 'token'> {
  pin?: string | null;
}

const ownId = () => preferences.get<SignedInUser>('user')?.id;

export const getUsers = request<UserRecord[], [search: string, company_id: number, page: number]>('user/getUsers', [
  'search',
  'company_id',
  'page',
]);
export const getUser = () => send<UserRecord>('user/get_user_by_id', { user_id: ownId() });
/** Gives the signed-in user a PIN, or takes it away. */
export const getPin = (apply: unknown) =>
  send<UserRecord>('user/add_user_pin', { user_id: ownId(), apply_pin: apply ? 1 : 0 });
/** True when another account has the e-mail already. */
export const validateUser = async (email: string): Promise<boolean> =>
  whole(await send('user/validate_update_user', { user_id: ownId(), email })) === 1;
/** Takes the ready-made text of the profile form. */
export const updateProfile = (profile: string) =>
  send<{ state: unknown; user: UserRecord }>('user/updateProfile', profile);
