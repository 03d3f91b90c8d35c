import { asList, asRecord, whole } from '../../api/answers';
import { getCompanies } from '../../api/company';
import type { Company, SignedInUser } from '../../api/session';
import { getUser, type StaffUser, type UserRecord } from '../../api/user';
import { currentUser, storedCompanies } from '../../core/session';
import { preferences } from '../../platform/preferences';

export const isOneself = ({ id }: Pick<StaffUser, 'id'>): boolean => whole(id) === whole(currentUser()?.id);

/** The menu names and shows whoever is signed in. */
export function keepOwn(changes: Partial<SignedInUser>): void {
  const { name, email, identification, phone, photo_url } = { ...currentUser(), ...changes };
  preferences.set({ user: { ...currentUser(), name, email, identification, phone, photo_url } });
}

let renewals = 0;

/**
 * Fetches what a change of the own record does beyond its texts: another picture, and companies that are offered from
 * now on, or no longer. What does not come is there after the next sign-in.
 */
export async function renewOwn(companies: readonly number[]): Promise<void> {
  renewals += 1;
  const latest = renewals;
  const inList = (list: Company[]) => list.filter(({ id }) => companies.includes(whole(id)));
  const [user, listed] = await Promise.all([
    getUser().then((answer) => asRecord<UserRecord>(answer, 'id')),
    getCompanies('', 0).then(asList<Company>),
  ]);
  // An answer from before another change is old.
  if (latest !== renewals || !isOneself(user)) return;
  keepOwn(user);
  const stored = storedCompanies();
  const added = listed.filter((company) => !stored.some(({ id }) => whole(id) === whole(company.id)));
  const own = inList([...stored, ...added]);
  if (own.length) preferences.set({ companies: own });
}
