import { LateAnswer } from '../api/request';

/**
 * Sends what one tap changes. Its answer may be all that was lost: `isStored` looks whether that is so. Nobody waits twice
 * for a line that says nothing.
 */
export async function orStored<Answer>(
  send: () => Promise<Answer>,
  isStored: () => Promise<boolean>,
): Promise<Answer | true> {
  try {
    return await send();
  } catch (error) {
    if (!(error instanceof LateAnswer) && (await isStored().catch(() => false))) return true;
    throw error;
  }
}
