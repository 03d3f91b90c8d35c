import { asList, asRecord, isMissing, whole } from '../api/answers';
import { getClientCredits } from '../api/creditAccount';
import { type Client, getCustomers } from '../api/customer';
import { ConnectionError } from '../api/request';
import { RecordUnfound } from '../core/failure';
import { searched } from '../core/listed';
import { storedCompanies } from '../core/session';
import { recordOf } from '../sale/customerRecord';

type Words = Partial<Pick<Client, 'name' | 'identification'>>;
type Known = Words & Pick<Client, 'id' | 'company_list'>;

const search = async (word: string, company_id: number, page = 0): Promise<Client[]> =>
  asList<Client>(await getCustomers(word, company_id, page));

/** Looks in a company for everybody who has that identification and is what was sent. */
export const findCustomers =
  (identification: string, company_id: number, isSent: (client: Client) => boolean) => async (): Promise<number[]> =>
    (await search(identification.trim(), company_id)).filter(isSent).map(({ id }) => id);

/** Without a word a search would bring everybody, page after page. */
const lookFor = (id: unknown, companies: readonly number[], ...words: unknown[]): Promise<Client | undefined> =>
  searched(
    id,
    words.filter((word) => String(word ?? '').trim()),
    companies.map((company) => (word: string, page: number) => search(word, company, page)),
  );

/** What somebody is called by now: his account is the one thing that is asked for by his id. Nothing when he is gone. */
async function wordsNow(id: number, companies: readonly number[]): Promise<Words | undefined> {
  for (const company of companies) {
    const account = await getClientCredits(id, company);
    if (!isMissing(account)) return asRecord<Words>(account, 'name');
  }
  return undefined;
}

/**
 * Somebody's record as it is now, in a company that has it; nothing when it was deleted. A list finds him by his words:
 * by those that he had, by those that a save without an answer has `sent`, and where others have changed both his name
 * and his number by those that his account tells.
 */
export async function currentCustomer(
  customer: Known,
  company_id?: number,
  sent: Words = {},
): Promise<Client | undefined> {
  const { id, company_list } = customer;
  const { name, identification } = recordOf(customer);
  const own = company_id ? [company_id] : (company_list?.map(whole) ?? []);
  const companies = storedCompanies().map((company) => whole(company.id));
  const having = companies.filter((company) => own.includes(company));
  const all = [...having, ...companies.filter((company) => !own.includes(company))];
  const known = await lookFor(
    id,
    having.length ? having : all,
    identification || name,
    name,
    sent.identification,
    sent.name,
  );
  if (known) return known;
  const now = await wordsNow(id, all).catch((error) => {
    throw error instanceof ConnectionError ? error : new RecordUnfound();
  });
  const found = now && (await lookFor(id, all, now.identification, now.name));
  if (now && !found) throw new RecordUnfound();
  return found;
}
