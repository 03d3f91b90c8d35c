/*
 * Passes on the drafts in the device's database, one kind per call.
 */
import { keptDrafts as kept } from './drafts';

export { draftPlace, dropDrafts } from './drafts';

export const keptDrafts = <Content>(kind: string) => kept<string, Content>(kind);
