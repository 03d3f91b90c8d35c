/*
 * Passes the form on untouched; the browser encodes it itself.
 */
import type { FormBody } from './formBody';

export const formBody = async (form: FormData): Promise<FormBody> => ({ body: form });
