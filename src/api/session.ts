import { request, send } from './request';
import { RouteNames } from './routes';

export interface SignedInUser {
  id: number;
  /** Local date of the sign-in or of the last renewal of the token, YYYY-MM-DD. */
  date: string;
  name: string;
  email: string;
  identification?: string;
  phone?: string;
  photo_url?: string | null;
  /** "vendedor" marks a seller. */
  type_id?: string;
  address?: string;
  gender?: string;
  commission?: number | string;
  medical_speciality_id?: number | null;
  token: string;
}

export interface Company {
  id: number;
  name: string;
  short_name?: string;
  ced_juridical: string;
  company_type_id?: number;
  country_id: number;
  /** Symbol shown before amounts. */
  currency: string;
  photo_url?: string | null;
  main_phone?: string;
  second_phone?: string;
  cell_phone?: string;
  email?: string;
  address?: string;
  website?: string;
  social_reazon?: string;
  trade_number?: string;
  invoice_prefix?: string;
  invoice?: string;
  invoice_legend?: string;
}

export interface Permission {
  slug: string;
}

export interface SignInAnswer {
  user?: (Omit<SignedInUser, 'date'> & Record<string, unknown>) | null;
  companies?: Company[];
  permission?: Permission[];
}

const open = { token: false };

export const login = request<SignInAnswer, [email: string, password: string]>(
  'authenticate',
  ['email', 'password'],
  open,
);
export const pinAuthenticate = request<SignInAnswer, [pin: string]>('pin_authenticate', ['pin'], open);
/** 1 when the mail was sent; anything else means that no account has that e-mail. */
export const recoveryPassword = request<unknown, [email: string]>('reset_password', ['email'], open);
/** The new token, or 0. */
export const refreshToken = request<unknown>(RouteNames.REFRESH_TOKEN);

/** The app-version service, outside the company's back end. */
export const setUpdate = (address: string, version_name: string, slug: string, operative_system_id: 1 | 2) =>
  send<{ is_active?: unknown }>(
    'Nubrilo_app/public/api/v2/version/get_version',
    { version_name, slug, operative_system_id },
    { address },
  );
