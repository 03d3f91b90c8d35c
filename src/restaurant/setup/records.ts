import { whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import { isAlike } from '../../core/merged';
import { storedCompanies } from '../../core/session';

interface Row {
  id: number;
  name: string;
}

/** The ids of all records that are what was sent. */
export const alike = (rows: readonly { id: number }[], sent: object): number[] =>
  rows.filter((row) => isAlike(sent, row)).map(({ id }) => id);

/** A record as it is now. Somebody may have moved it to another company meanwhile. */
export async function findStored<Found extends Row & { company_id?: Value }>(
  { id, company_id }: Found,
  list: (company_id: number) => Promise<Found[]>,
): Promise<Found | undefined> {
  const own = whole(company_id ?? 0);
  const others = storedCompanies().map((company) => company.id);
  for (const company of [own, ...others.filter((other) => other !== own)]) {
    const found = (await list(company)).find((row) => whole(row.id) === whole(id));
    if (found) return found;
  }
}
