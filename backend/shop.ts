import type { Company, Permission } from '../src/api/session';
import { companiesOf, usersOf } from './people';

export interface User {
  id: number;
  name: string;
  email: string;
  password: string;
  pin: string;
  identification: string;
  phone: string;
  photo_url: string | null;
  type_id: string;
  token: string;
  companies: number[];
  permission: Permission[];
}

/** Everything the back end knows, made anew at each start. */
export interface Shop {
  edition: number;
  companies: Company[];
  users: User[];
}

export function createShop(edition: number): Shop {
  return { edition, companies: companiesOf(edition), users: usersOf(edition) };
}
