import { UnexpectedAnswer } from '../api/answers';
import { refusesToken, replacingToken, TokenRefused } from '../api/refusedToken';
import { ConnectionError } from '../api/request';
import { type Company, type Permission, refreshToken, type SignedInUser, type SignInAnswer } from '../api/session';
import { preferences } from '../platform/preferences';
import { AppConfig, COSTA_RICA, Edition } from './config';
import { getDate, worksIn } from './dates';
import { positionOf } from './positions';

export const currentUser = (): SignedInUser | undefined => preferences.get<SignedInUser>('user');
export const storedCompanies = (): Company[] => preferences.get<Company[]>('companies') ?? [];

worksIn(() => storedCompanies()[0]?.country_id ?? COSTA_RICA);

export const getPermission = (slug: string): boolean =>
  (preferences.get<Permission[]>('permission') ?? []).some((permission) => permission.slug === slug);

/** Position of a company in the stored list, 0 when it is not there. */
export const companyIndex = (company: Pick<Company, 'id'>): number =>
  Math.max(
    0,
    storedCompanies().findLastIndex(({ id }) => Number(id) === Number(company.id)),
  );

/** Where a record's company stands among the person's; without a record the only one, if there is only one. */
export function companyPosition(company_id?: unknown): number | null {
  const companies = storedCompanies();
  if (company_id === undefined) return companies.length === 1 ? 0 : null;
  return positionOf(companies, company_id);
}

/** Keeps what a sign-in answered, in one write. False when the credentials were refused. */
export function storeSignIn({ user, companies, permission }: SignInAnswer, remember: boolean): boolean {
  if (!user) return false;
  const { id, name, email, identification, phone, photo_url, type_id, address, gender } = user;
  const { commission, medical_speciality_id, token } = user;
  preferences.set({
    user: {
      id,
      date: getDate(),
      name,
      email,
      identification,
      phone,
      photo_url,
      type_id,
      address,
      gender,
      commission,
      medical_speciality_id,
      token,
    },
    companies: companies ?? [],
    permission: permission ?? [],
    is_login: remember,
  });
  return true;
}

/** Late answers still read `user`, which the next start removes; its token ends here. */
export const storeSignOut = (): void =>
  preferences.set({ is_login: false, user: { ...currentUser(), token: undefined } });

let sendRest = async (): Promise<void> => undefined;

/** `send` is waited for when somebody signs out: what is on its way in his name needs his token. */
export const beforeSigningOut = (send: typeof sendRest): void => {
  sendRest = send;
};

export async function signOut(): Promise<void> {
  await sendRest();
  storeSignOut();
}

/** Asks for a new token, whatever the date. */
export const renewToken = (): Promise<void> => replacingToken(replaceToken());

async function replaceToken(): Promise<void> {
  const { id } = currentUser() ?? {};
  const token = await refreshToken();
  if (refusesToken(token)) throw new TokenRefused();
  // The person is told of the connection: trying again is what helps.
  if (token === 0 || token === '0') throw new ConnectionError('token refused');
  if (typeof token !== 'string' || !token.trim()) throw new UnexpectedAnswer('token expected');
  // Read again: the profile may have been saved meanwhile, or its owner have signed out.
  const now = currentUser();
  if (now?.token && now.id === id) preferences.set({ user: { ...now, date: getDate(), token } });
}

let renewing: Promise<void> | undefined;

/** Brings a new token once a day. A day to come was written by a clock that ran ahead. */
export async function renewDaily(): Promise<void> {
  const { date = '', token } = currentUser() ?? {};
  if (!token || !Date.parse(date) || date === getDate()) return;
  renewing ??= renewToken().finally(() => {
    renewing = undefined;
  });
  await renewing;
}

/** The scene that a start of the app opens. A workshop is welcomed until somebody has signed in on the device. */
export function firstScene(): 'home' | 'authtype' | 'splash' {
  if (preferences.get('is_login') === true && currentUser()?.token) return 'home';
  preferences.remove('user');
  const isNew = preferences.get('companies') === undefined;
  return isNew && AppConfig.COMPANY_TYPE_ID === Edition.WORKSHOP ? 'splash' : 'authtype';
}
