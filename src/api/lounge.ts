import type { Flag, Lounge, Value } from './pos';
import { request } from './request';
import { RouteNames } from './routes';
import type { TableRow } from './table';

export interface LoungeRow extends Lounge {
  tables: TableRow[];
}

/** A table as the lounge form offers it; `apply` is 1 when it belongs to the lounge. */
export type LoungeTable = TableRow & { apply: Flag };

/** A table made together with the lounge: its picture travels as bare base64 text. */
export interface NewLoungeTable extends LoungeTable {
  id: 0;
  date: string;
  created_by: number;
  /** Where the picture lies on this device. */
  image: string;
  ordain: 0;
  fields: Value;
}

export const getLounges = request<LoungeRow[], [company_id: number]>(RouteNames.GET_LOUNGES, ['company_id']);
export const deleteLounge = request<{ state: unknown; lounges: LoungeRow[] }, [id: number, company_id: number]>(
  RouteNames.DELETE_LOUNGE,
  ['id', 'company_id'],
);
/** Lounge 0 is one not yet saved. */
export const getTablesLounge = request<LoungeTable[], [company_id: number, lounge_id: number]>(
  RouteNames.GET_TABLES_LOUNGE,
  ['company_id', 'lounge_id'],
);
/** The lounge's id; above 0 means saved. */
export const addLounge = request<
  unknown,
  [id: number, name: string, company_id: number, tables: (LoungeTable | NewLoungeTable)[]]
>(RouteNames.ADD_LOUNGE, ['id', 'name', 'company_id', 'tables']);
