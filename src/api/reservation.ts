import type { DocumentClient } from './order';
import type { Flag, Product, Value } from './pos';
import { form, request } from './request';
import type { DocumentLine } from './table';

/** A booked service: the catalogue's own, and how many of it. */
export type ServiceLine = Product & { cabys_code?: string | null };

export interface Reservation {
  id: Value;
  title: string | null;
  company_id: Value;
  company_name: string | null;
  company_photo_url: string | null;
  company_currency: string | null;
  responsable_id: Value | null;
  responsable_name: string | null;
  responsable_photo_url: string | null;
  customer_id: Value | null;
  customer_name: string | null;
  customer_identification: string | null;
  customer_phone: string | null;
  customer_email: string | null;
  customer_photo_url: string | null;
  /** To be shown as they come. */
  start_date: string | null;
  end_date: string | null;
  /** YYYY-MM-DD HH:MM:SS, or empty. */
  _start_date: string | null;
  _end_date: string | null;
  creation_date: string | null;
  observation: string | null;
  services: ServiceLine[] | null;
  is_active: Flag;
  is_confirm: Flag;
  is_started: Flag;
  is_done: Flag;
}

/** Appointments by day, YYYY-MM-DD. */
export type ReservationDays = Record<string, Reservation[]>;

interface Changed<Items> {
  state: unknown;
  items: Items;
}

export const getReservations = request<ReservationDays, [date: string, company_id: number]>(
  'reservation/getReservations',
  ['date', 'company_id'],
);
/** The appointment's id. */
export const addReservation = form<{
  /** 0 for a new one. */
  id: number;
  company_id: number;
  responsable_id: number;
  client_id: number;
  title: string;
  start_date: string;
  end_date: string;
  observation: string;
  services: ServiceLine[];
}>('reservation/addReservation')([
  'id',
  'company_id',
  'responsable_id',
  'client_id',
  'title',
  'start_date',
  'end_date',
  'observation',
  'services',
]);
/** As the sale screen bills it. */
export const getReservation = request<DocumentClient & { services: DocumentLine[] }, [id: number]>(
  'reservation/getReservation',
  ['id'],
);
/** Answers the list that belongs to `from`: 0 the agenda's days, 1 the consultations of the sale screen. */
export const deleteReservation = request<Changed<unknown>, [id: number, from: 0 | 1, date: string, company_id: number]>(
  'reservation/deleteReservation',
  ['id', 'from', 'date', 'company_id'],
);
export const confirmReservation = request<Changed<ReservationDays>, [id: number, date: string, company_id: number]>(
  'reservation/confirmReservation',
  ['id', 'date', 'company_id'],
);
export const sendReservationEmail = request<unknown, [reservation_id: number]>('reservation/apiSendReservationEmail', [
  'reservation_id',
]);
export const startReservation = request<unknown, [id: number]>('reservation/startReservation', ['id']);
