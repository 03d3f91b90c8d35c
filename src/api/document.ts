import type { Value } from './pos';
import { form, request, send } from './request';
import type { FilePart } from './setting';

/** A supplier's electronic document, or one of the company's own. */
export type ElectronicDocument = Record<string, unknown> & { id: number };

export const getDocuments = form<
  {
    search: string;
    company_id: number;
    start_date: string;
    end_date: string;
    state: Value;
    document_type: Value;
    page: number;
  },
  ElectronicDocument[]
>('document/getDocumentsReception')([
  'search',
  'company_id',
  'start_date',
  'end_date',
  'state',
  'document_type',
  'page',
]);

/**
 * Uploads a received XML document. Option 1 only uploads, 2 accepts and 3 rejects it too, with an activity.
 * The answer is a code: 1 uploaded, 2 no expense, 3 content missing, 4 wrong format, 0 error,
 * -1 meant for another receiver, -2 already there.
 */
export function uploadDocument(
  file: FilePart,
  file_type: string,
  company_id: number,
  option: 1 | 2 | 3,
  activity_code: string | null,
): Promise<unknown> {
  const form = new FormData();
  form.append('file', file as Blob);
  form.append('file_type', file_type);
  form.append('company_id', String(company_id));
  form.append('option', String(option));
  form.append('activity_code', activity_code ?? '');
  return send('document/validateXmlReceptor', form, { slow: true });
}

/** Takes the ready-made text of the acceptance; 1 means sent. */
export const electronicBillingAceptation = (acceptance: string) =>
  send<unknown>('document/ElectronicBillingReceptorAceptation', acceptance);
export const senEmail = request<unknown, [key_number: string, email: string]>('document/sendReceptorCallbackMail', [
  'key_number',
  'email',
]);
export const getResendDocuments = form<
  { company_id: number; search: string; start_date: string; end_date: string; document_type: Value; page: number },
  ElectronicDocument[]
>('document/getResendDocuments')(['company_id', 'search', 'start_date', 'end_date', 'document_type', 'page']);
