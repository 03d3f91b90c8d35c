import { asList, asRecord, whole } from '../../api/answers';
import { getCompanies } from '../../api/company';
import type { Company, SignedInUser } from '../../api/session';
import { getUser, type StaffUser, type UserRecord } from '../../api/user';
import { currentUser, storedCompanies } from '../../core/session';
import { preferences } from '../../platform/preferences';

export const isOneself = ({ id }: Pick<StaffUser, 'id'>): boolean => whole(id) === whole(currentUser()?.id);

export const readOwn = async (): Promise<UserRecord> => asRecord<UserRecord>(await getUser(), 'id');

/** The menu names and shows whoever is signed in. */
export function keepOwn(changes: Partial<SignedInUser>): void {
  const { name, email, identification, phone, photo_url } = { ...currentUser(), ...changes };
  preferences.set({ user: { ...currentUser(), name, email, identification, phone, photo_url } });
}

let renewals = 0;

/**
 * Fetches what a change of the own record does beyond its texts: another picture, and companies that are offered from
 * now on, or no longer; without `companies` all that are known. What does not come is there after the next sign-in.
 */
export async function renewOwn(companies?: readonly number[]): Promise<void> {
  renewals += 1;
  const latest = renewals;
  const inList = (list: Company[]) => list.filter(({ id }) => !companies || companies.includes(whole(id)));
  const [user, listed] = await Promise.all([readOwn(), getCompanies('', 0).then(asList<Company>)]);
  // An answer from before another change is old.
  if (latest !== renewals || !isOneself(user)) return;
  keepOwn(user);
  const isOne = (company: Company) => (other: Company) => whole(other.id) === whole(company.id);
  const stored = storedCompanies();
  const added = listed.filter((company) => !stored.some(isOne(company)));
  const own = inList([...stored.map((company) => listed.find(isOne(company)) ?? company), ...added]);
  if (own.length) preferences.set({ companies: own });
}
