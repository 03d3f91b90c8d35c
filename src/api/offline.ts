import { asList, isNone } from './answers';
import type { Value } from './pos';
import { request, send } from './request';

/** What a download asks for: the rows of these companies, of this user, or all that there are. */
export type Scope = { companies: number[] } | { user_id: number } | undefined;

/**
 * All rows of a table at once, which takes a slow line minutes. A wrong answer is a failure: taken for an empty list,
 * it would empty the table.
 */
export async function getOfflineRows(
  path: string,
  scope: Scope,
  arriving: (bytes: number) => void,
): Promise<Record<string, unknown>[]> {
  const body = scope && 'companies' in scope ? { companies: JSON.stringify(scope.companies) } : scope;
  const answer = await send<unknown>(`offline/${path}`, body, { slow: true, arriving });
  return answer === null || answer === 0 || answer === '0' || isNone(answer) ? [] : asList(answer);
}

/** A product of which name, stock or price was changed on the device; the back end takes all of them as they are here. */
export interface ProductUpload {
  id: number;
  company_id: number;
  name: string;
  quantity: Value;
  price: Value;
}

/** A client made on the device, under the device's id. */
export interface ClientUpload {
  id: number;
  name: string;
  identification_type: number | null;
  identification: string | null;
  email: string | null;
  created_by: number | null;
  created_at: string | null;
  whatsapp_number: string | null;
  agent_id: number | null;
  type_id: number | null;
  company_id: number;
}

/** Both answer 1 when the whole list was taken. */
export const updateOfflineProducts = request<unknown, [products: readonly ProductUpload[]]>(
  'offline/updateOfflineProducts',
  ['products'],
);
export const addOfflineClients = request<unknown, [clients: ClientUpload[]]>('offline/addOfflineClients', ['clients']);

/** A sale as the device stored it. A tax belongs to the line whose id it names. */
export interface OfflineSyncPayload {
  sale: object;
  sales_item: object[];
  sales_item_tax_detail: object[];
}

/** The sale's id at the back end; anything not above 0 means that it was not registered. */
export const addOfflineSale = (data: OfflineSyncPayload) =>
  send<unknown>('offline/addOfflineSale', { data }, { slow: true });
