import { asList } from '../answers';
import type { Choice } from '../reference';
import { request } from '../request';
import { WorkshopConstants } from './constants';

export const { ITEM_PER_PAGE } = WorkshopConstants;

/** A page of a list. */
export interface Page<Row> {
  result: Row[];
}

/** A list whose rows may lack their names: they can be shown and opened all the same. */
export const namedList = <Row extends Pick<Choice, 'name'>>(answer: unknown): Row[] =>
  asList<Row>(answer).map((row) => ({ ...row, name: row.name ?? '' }));

/** A request to the workshops' own part of the back end. */
export const workshop = <Answer, Arguments extends unknown[] = []>(
  path: string,
  keys: readonly string[],
  fixed?: Record<string, unknown>,
) => request<Answer, Arguments>(path, keys, { base: 'api_ta', fixed });
