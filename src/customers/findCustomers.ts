import { asList } from '../api/answers';
import { type Client, getCustomers } from '../api/customer';
import { isSameText } from '../core/text';

/** Looks in a company for all of that name with that identification. */
export const findCustomers =
  ({ name, identification }: Pick<Client, 'name' | 'identification'>, company_id = 0) =>
  async (): Promise<number[]> => {
    const number = (identification ?? '').trim();
    const found = asList<Client>(await getCustomers(number, company_id, 0));
    return found
      .filter((client) => isSameText(client.identification, number) && isSameText(client.name, name))
      .map(({ id }) => id);
  };
