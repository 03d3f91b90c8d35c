/*
 * Signs people in by e-mail and password or by pin, and finds the person behind a request's token.
 * Signing in and refreshing both hand out a token numbered from one counter. A refreshed token
 * goes into the set of ended ones, which the lookup consults before it compares.
 */
import type { Shop, User } from './records';
import type { Routes } from './route';

/** Those that were renewed since. */
const ended = new Set<string>();
let sessions = 0;

/** Each device has a session of its own: renewing one ends no other of the same person. */
function newToken({ edition }: Shop, user: User): string {
  sessions += 1;
  // The third token, handed out in edition 7, ends in ".7.3"; the rising count keeps it from
  // equalling an ended one.
  return `${user.token}.${edition}.${sessions}`;
}

/** A browser keeps its session when another edition is started. */
export const personOf = ({ edition, users }: Shop, token: string): User | undefined =>
  ended.has(token)
    ? undefined
    : users.find((user) => token === user.token || token.startsWith(`${user.token}.${edition}.`));

const signIn = (shop: Shop, user: User | undefined) => {
  if (!user) return { user: null };
  // Password and pin stay out of the answer; companies and permission travel beside the user, not
  // inside.
  const { password: _password, pin: _pin, companies, permission, ...known } = user;
  return {
    user: { ...known, token: newToken(shop, user) },
    companies: shop.companies.filter(({ id }) => companies.includes(id)),
    permission,
  };
};

export const session: Routes = {
  open: {
    authenticate: ({ email, password }, shop) =>
      signIn(
        shop,
        shop.users.find((user) => user.email === String(email).trim().toLowerCase() && user.password === password),
      ),
    // Someone without a pin can't be reached by sending an empty one.
    pin_authenticate: ({ pin }, shop) =>
      signIn(
        shop,
        shop.users.find((user) => user.pin !== '' && user.pin === pin),
      ),
    reset_password: ({ email }, shop) => (shop.users.some((user) => user.email === email) ? 1 : 0),
    'company/getCompany': (_body, shop) => ({ name: shop.companies[0].name, photo_url: shop.companies[0].photo_url }),
    'Nubrilo_app/public/api/v2/version/get_version': () => ({ is_active: 1 }),
  },
  signedIn: {
    refreshToken(_body, shop, user, token) {
      ended.add(token ?? '');
      return newToken(shop, user);
    },
  },
};
