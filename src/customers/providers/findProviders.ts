import { asList } from '../../api/answers';
import { getProviderPage, type Provider } from '../../api/provider';
import type { Company } from '../../api/session';
import { searched } from '../../core/listed';

export const findProviders = async (word: string, company_id: number, page = 0): Promise<Provider[]> =>
  asList<Provider>(await getProviderPage(word.trim(), company_id, page));

/** A provider as the lists of these companies have it now; nothing when it was deleted. */
export const currentProvider = (
  { id, company_name, ced_juridical }: Provider,
  companies: readonly Company[],
): Promise<Provider | undefined> =>
  searched(
    id,
    [ced_juridical || company_name, company_name, ''],
    companies.map((company) => (word: string, page: number) => findProviders(word, company.id, page)),
  );
