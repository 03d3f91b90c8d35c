import type { Shop, User } from './records';
import type { Routes } from './route';

const signIn = (shop: Shop, user: User | undefined) => {
  if (!user) return { user: null };
  const { password: _password, pin: _pin, companies, permission, ...known } = user;
  return { user: known, companies: shop.companies.filter(({ id }) => companies.includes(id)), permission };
};

export const session: Routes = {
  open: {
    authenticate: ({ email, password }, shop) =>
      signIn(
        shop,
        shop.users.find((user) => user.email === String(email).trim().toLowerCase() && user.password === password),
      ),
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
    refreshToken(_body, _shop, user) {
      user.token = `${user.token.split('.')[0]}.${Date.now()}`;
      return user.token;
    },
  },
};
