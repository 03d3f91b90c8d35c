import { isIOS } from '../platform/device';
import type { PickedFile } from '../platform/pickFile';
import type { Flag, Value } from './pos';
import { form, inOrder, keysOf, request, send } from './request';

/** A supplier's electronic document, as the company that received it knows it. */
export interface ReceivedDocument {
  id: number;
  /** 1 invoice, 2 debit note, 3 credit note, 4 ticket. */
  document_type: Value;
  emision_date: string;
  document_key: string;
  xml_content: string | null;
  emisor_name: string | null;
  emisor_email: string | null;
  activity_code_name: string | null;
  currency_code: string | null;
  currency_exchange: Value | null;
  total_tax: Value;
  total_invoice: Value;
  /** What the tax authority says of the supplier's document; "aceptado" is the word that counts. */
  document_state: string | null;
  /** The company has not confirmed it yet. */
  document_aceptation_pending: Flag | null;
  document_aceptation_state: Flag | null;
  /** 5 accepted, 6 accepted in part, 7 rejected. */
  callback_confirmation_type: Value | null;
  /** 0: the tax authority refused the company's confirmation. */
  callback_confirmation_state: Value | null;
}

/** Every row brings its whole XML: a page is waited for as long as more of it arrives. */
export const getDocuments = form<
  {
    search: string;
    company_id: number;
    start_date: string;
    end_date: string;
    state: number;
    document_type: number;
    page: number;
  },
  ReceivedDocument[]
>('document/getDocumentsReception', { arriving: () => undefined })([
  'search',
  'company_id',
  'start_date',
  'end_date',
  'state',
  'document_type',
  'page',
]);

/** 1 only uploads; 2 accepts and 3 rejects the document too, under an economic activity. */
export type UploadOption = 1 | 2 | 3;

/**
 * Uploads a received XML document. The answer is a code: 1 uploaded, 2 no expense, 3 content missing, 4 wrong format,
 * 0 error, -1 meant for another receiver, -2 already there.
 */
export function uploadDocument(
  file: PickedFile,
  company_id: number,
  option: UploadOption,
  activity_code: string | null,
): Promise<unknown> {
  const body = new FormData();
  body.append('file', file as File);
  body.append('file_type', isIOS ? 'text/xml' : file.type);
  body.append('company_id', String(company_id));
  body.append('option', String(option));
  // A form knows no null: the back end reads the word.
  body.append('activity_code', String(activity_code));
  return send('document/validateXmlReceptor', body, { slow: true, size: file.size });
}

/** `status` 5 accepts and 7 rejects. The answer 1 means that the confirmation was sent. */
export const electronicBillingAceptation = form<{
  company_id: number;
  status: 5 | 7;
  activity_code: string;
  xml_content: string | null;
}>('document/ElectronicBillingReceptorAceptation', { slow: true })([
  'company_id',
  'status',
  'activity_code',
  'xml_content',
]);
export const senEmail = request<unknown, [key_number: string, email: string]>('document/sendReceptorCallbackMail', [
  'key_number',
  'email',
]);

/** One of the company's own documents that can be sent to the tax authority again. All of it travels back. */
export interface ResendDocument {
  id: number;
  employee_id: Value;
  client_id: Value | null;
  date: string;
  total: Value;
  subtotal: Value;
  discount: Value;
  total_tax: Value;
  credit_card: Value | null;
  is_paid: Flag;
  current_credit_balance: Value | null;
  end_date_payment_credit: string | null;
  check_number: string | null;
  payment: Value;
  payment_type_id: Value;
  observation: string | null;
  third_client_name: string | null;
  client_name: string | null;
  client_address: string | null;
  cashier_name: string;
  company_name: string;
  company_id: Value;
  is_active: Flag;
  /** The text before its amounts. */
  currency: string;
  list_order: Value | null;
  cash_number: Value | null;
  invoice_number: Value;
  invoice_number_hacienda: string | null;
  key_number_hacienda: string | null;
  /** 1 invoice, 4 ticket. */
  electronic_billing_document_type: Value;
  iva: Value;
  electronic_billing_pending_sended_date: string | null;
  /** Hours since it was last sent. */
  time_last_sended: Value | null;
  tax_total: Value;
  exc_total: Value;
  total_product: Value;
  total_service: Value;
}

const RESENT = keysOf<ResendDocument & { apply_resend: 1 }>()([
  'id',
  'employee_id',
  'client_id',
  'date',
  'total',
  'subtotal',
  'discount',
  'total_tax',
  'credit_card',
  'is_paid',
  'current_credit_balance',
  'end_date_payment_credit',
  'check_number',
  'payment',
  'payment_type_id',
  'observation',
  'third_client_name',
  'client_name',
  'client_address',
  'cashier_name',
  'company_name',
  'company_id',
  'is_active',
  'currency',
  'list_order',
  'cash_number',
  'invoice_number',
  'invoice_number_hacienda',
  'key_number_hacienda',
  'electronic_billing_document_type',
  'iva',
  'electronic_billing_pending_sended_date',
  'time_last_sended',
  'tax_total',
  'exc_total',
  'total_product',
  'total_service',
  'apply_resend',
]);

export const getResendDocuments = form<
  { company_id: number; search: string; start_date: string; end_date: string; document_type: number; page: number },
  ResendDocument[]
>('document/getResendDocuments')(['company_id', 'search', 'start_date', 'end_date', 'document_type', 'page']);

interface Resend {
  /** 1: the person asked for all of them. */
  send_all: 0 | 1;
  company_id: number;
  start_date: string;
  end_date: string;
}

/** `result` 1 means sent; `documents` is the list to show next. */
export const resendDocuments = (
  { send_all, company_id, start_date, end_date }: Resend,
  documents: readonly ResendDocument[],
) =>
  send<{ result: Value; documents: ResendDocument[] }>(
    'document/resendDocuments',
    {
      send_all,
      company_id,
      start_date,
      end_date,
      // A value that is missing travels as null, so that every row has all its keys.
      documents: JSON.stringify(
        documents.map((document) => inOrder({ ...document, apply_resend: 1 }, RESENT)),
        (_key, value: unknown) => value ?? null,
      ),
    },
    { slow: 'minutes' },
  );
