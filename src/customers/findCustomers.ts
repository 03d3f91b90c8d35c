import { asList, whole } from '../api/answers';
import { type Client, getCustomers } from '../api/customer';
import { searched } from '../core/listed';
import { storedCompanies } from '../core/session';
import { isSameText } from '../core/text';

type Known = Pick<Client, 'id' | 'name' | 'identification'>;

const search = async (word: string, company_id: number, page = 0): Promise<Client[]> =>
  asList<Client>(await getCustomers(word, company_id, page));

/** Looks in a company for all of that name with that identification. */
export const findCustomers =
  ({ name, identification }: Omit<Known, 'id'>, company_id = 0) =>
  async (): Promise<number[]> => {
    const number = (identification ?? '').trim();
    const found = await search(number, company_id);
    return found
      .filter((client) => isSameText(client.identification, number) && isSameText(client.name, name))
      .map(({ id }) => id);
  };

/** Somebody's record as it is now, in a company that has it; nothing when it was deleted. */
export function currentCustomer(
  { id, name, identification, company_list }: Known & Pick<Client, 'company_list'>,
  company_id?: number,
): Promise<Client | undefined> {
  const own = company_list?.map(whole) ?? [];
  const companies = company_id ? [company_id] : storedCompanies().map((company) => whole(company.id));
  const having = companies.filter((company) => own.includes(company));
  const lists = (having.length ? having : companies).map(
    (company) => (word: string, page: number) => search(word, company, page),
  );
  return searched(id, [identification || name, name], lists);
}
