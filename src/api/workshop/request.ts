import { request } from '../request';
import { WorkshopConstants } from './constants';

export const { ITEM_PER_PAGE } = WorkshopConstants;

/** A page of a list. */
export interface Page<Row> {
  result: Row[];
}

/** A request to the workshops' own part of the back end. */
export const workshop = <Answer, Arguments extends unknown[] = []>(
  path: string,
  keys: readonly string[],
  fixed?: Record<string, unknown>,
) => request<Answer, Arguments>(path, keys, { base: 'api_ta', fixed });
