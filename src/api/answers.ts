/** Numbers, flags and ids arrive as numbers or as texts; these are the two ways to read them. */

/** The longest number that the text begins with: "12.50" is 12.5, "12abc" is 12, "1,5" is 1. */
export const decimal = (value: unknown): number =>
  typeof value === 'number' ? value : Number.parseFloat(String(value ?? ''));

/** The whole part, cut towards zero; true is 1. NaN when there is nothing to read. */
export function whole(value: unknown): number {
  if (typeof value === 'number') return Math.trunc(value);
  return typeof value === 'boolean' ? Number(value) : Number.parseInt(String(value ?? ''), 10);
}

export const isSet = (flag: unknown): boolean => whole(flag) === 1;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What became of something that was sent: its id, or the plain 0 of a refusal. NaN when the answer says neither. */
export function verdict(answer: unknown): number {
  const isText = typeof answer === 'string' && answer.trim() !== '';
  return isText || typeof answer === 'number' ? Number(answer) : Number.NaN;
}

/** An empty record is the back end's word for "none". */
export const isNone = (answer: unknown): boolean => isRecord(answer) && Object.keys(answer).length === 0;

/** All that the back end's framework says of a failure, such as "Too Many Attempts." */
const REPORT = ['message', 'errors', 'exception', 'file', 'line', 'trace'];

const isReport = (answer: Record<string, unknown>): boolean =>
  'error' in answer || ('message' in answer && Object.keys(answer).every((key) => REPORT.includes(key)));

/** The one test for "done": true, a number above 0, or a record that says something and reports no error. */
export function isDone(answer: unknown): boolean {
  return isRecord(answer) ? !isNone(answer) && !isReport(answer) : whole(answer) > 0;
}

/** The back end's word for a record that is no longer there. */
export const isMissing = (answer: unknown): boolean => isRecord(answer) && answer.error === 'not_found';

export class UnexpectedAnswer extends Error {}

/** Where a list is expected, anything else is a failure like any other. */
export function asList<Item>(answer: unknown): Item[] {
  if (!Array.isArray(answer)) throw new UnexpectedAnswer('list expected');
  return answer as Item[];
}

/**
 * Where a record is expected: an error report, null or a number is a failure like any other, and so is a record
 * without the fields that a screen can't do without.
 */
export function asRecord<Fields extends object>(answer: unknown, ...needed: (keyof Fields & string)[]): Fields {
  if (!isRecord(answer) || isReport(answer)) throw new UnexpectedAnswer('record expected');
  if (needed.some((key) => answer[key] === undefined || answer[key] === null)) {
    throw new UnexpectedAnswer('incomplete record');
  }
  return answer as Fields;
}

/** Where the answer itself is of no use to anybody, it still fails when it reports an error. */
export function refuseReport(answer: unknown): true {
  if (answer !== null && typeof answer === 'object') asRecord(answer);
  return true;
}
