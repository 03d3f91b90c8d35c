import { compareStructural, makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, isDone, isSet, whole } from '../../api/answers';
import {
  confirmReservation,
  deleteReservation,
  getReservations,
  type Reservation,
  type ReservationDays,
  startReservation,
} from '../../api/reservation';
import type { Company } from '../../api/session';
import { addMonths, companyDate, type DayRow, dayRows } from '../../core/calendar';
import { change } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { poll } from '../../core/poll';
import { router } from '../../core/router';
import type { SceneReturns } from '../../core/scenes';
import { companyPosition, storedCompanies } from '../../core/session';
import { ask, toast } from '../../platform/dialogs';
import { type State, stateOf } from './state';

const EVERY = 5000;

export type Row = DayRow<Reservation>;

const isSameRow = (one: Row, other: Row | undefined): boolean =>
  one.day === other?.day && whole(one.item?.id ?? 0) === whole(other.item?.id ?? 0);

/** A day without a list has no appointments. */
const daysIn = (answer: unknown): ReservationDays =>
  Object.fromEntries(Object.entries(asRecord(answer)).map(([day, items]) => [day, asList<Reservation>(items ?? [])]));

/** Those that came with the answer to a change, if any did. */
function daysOf(answer: unknown): ReservationDays | undefined {
  try {
    return daysIn(answer);
  } catch {
    return undefined;
  }
}

/** What a change makes of an appointment, and what is told of it. */
interface Wanted {
  state: State;
  done: string;
  refused: string;
}

/** A company's appointments around the chosen day, kept current. */
export class Agenda {
  company_index: number;
  /** Where the company is. An agenda stays open over midnight. */
  today: string;
  /** The chosen day. */
  date: string;
  /** As the back end knows them; null until they are there. */
  items: ReservationDays | null = null;
  /** What the list shows: null until the chosen day is there. */
  rows: Row[] | null = null;
  /** Appointments came or went among the rows in sight, which stay where they are until somebody asks. */
  news = false;
  failed = false;
  /** The last row that is mostly in sight. */
  private inSight?: Row = undefined;
  /** Counts choices and changes: an answer from before the latest is out of date. */
  private version = 0;
  /** A line that is down is told of once. */
  private told = false;
  private stop?: () => void = undefined;

  constructor(company_id?: unknown) {
    this.company_index = companyPosition(company_id ?? 0) ?? 0;
    this.today = companyDate(this.company);
    this.date = this.today;
    makeAutoObservable<this, 'inSight' | 'version' | 'told' | 'stop'>(
      this,
      {
        items: observableRef,
        rows: observableRef,
        inSight: false,
        version: false,
        told: false,
        stop: false,
      },
      { autoBind: true },
    );
  }

  get company(): Company {
    return storedCompanies()[this.company_index];
  }

  get lastDay(): string {
    return addMonths(this.today, 12);
  }

  /** How many come on a day; null where that is not known, which doesn't mean that the day is free. */
  countOn(day: string): number | null {
    return this.items?.[day]?.filter(({ is_active }) => isSet(is_active)).length ?? null;
  }

  /** Position of the row that the list begins at. The days before the chosen one stand above it. */
  get top(): number {
    return this.rows?.findIndex(({ day }) => day === this.date) ?? 0;
  }

  open(): void {
    void this.reload();
    this.stop = poll(EVERY, this.refresh);
  }

  close(): void {
    this.stop?.();
  }

  selectDay(date: string): void {
    this.turnDay();
    this.date = date;
    this.begin(null);
    void this.reload();
  }

  selectCompany(index: number): void {
    this.company_index = index;
    this.restart();
  }

  /** The list was pulled down, or shows something else now. */
  restart(): void {
    this.items = null;
    this.begin(null);
    void this.reload();
  }

  private begin(rows: Row[] | null): void {
    this.rows = rows;
    this.news = false;
  }

  returned({ refresh }: SceneReturns['reservation']): void {
    if (isSet(refresh)) void this.reload();
  }

  /** Asked for by somebody, who sees the list anew. */
  async reload(): Promise<void> {
    this.turnDay();
    this.version += 1;
    this.failed = false;
    this.told = false;
    await this.load(this.version, true);
  }

  /** Unasked, every few seconds. */
  refresh(): Promise<void> {
    return this.turnDay() ? this.reload() : this.load(this.version);
  }

  /** At midnight today's list goes on with the calendar; a day that somebody has chosen stays. True when it did. */
  private turnDay(): boolean {
    const showsToday = this.date === this.today;
    this.today = companyDate(this.company);
    if (!showsToday || this.date === this.today) return false;
    this.date = this.today;
    this.begin(null);
    return true;
  }

  /** An answer for a day or a company that is no longer chosen, or from before a change, is dropped. */
  private async load(version: number, anew = false): Promise<void> {
    try {
      const items = daysIn(await getReservations(this.date, this.company.id));
      if (version !== this.version) return;
      this.told = false;
      this.take(items, anew);
    } catch (error) {
      if (version !== this.version) return;
      runInAction(() => {
        // What was known of the day before is better than nothing.
        if (!this.rows && this.items) this.begin(this.rowsOf(this.items));
        this.failed = this.rows === null;
      });
      // Who is writing a consultation would take it for a failure of that.
      if (this.told || !router.shows('reservation')) return;
      reportFailure(error);
      this.told = true;
    }
  }

  /** Without being asked, nothing in sight moves: what is known changes in its place, the rest waits. */
  private take(items: ReservationDays, anew = false): void {
    const { rows } = this;
    const next = this.rowsOf(items);
    if (!anew && (!next || (rows && compareStructural(items, this.items)))) return;
    this.items = items;
    const inSight = rows?.findIndex((row) => isSameRow(row, this.inSight)) ?? 0;
    this.news = !anew && !!rows && rows.slice(0, inSight + 2).some((row, index) => !isSameRow(row, next?.[index]));
    if (!this.news || !rows) {
      this.rows = next;
      return;
    }
    const known = new Map(next?.map(({ item }) => [whole(item?.id), item]));
    this.rows = rows.map((row) => ({ ...row, item: known.get(whole(row.item?.id)) ?? row.item }));
  }

  private rowsOf(items: ReservationDays): Row[] | null {
    return items[this.date] ? dayRows(Object.keys(items).sort(), (day) => items[day]) : null;
  }

  showNews(): void {
    if (!this.items) return;
    this.news = false;
    this.rows = this.rowsOf(this.items);
  }

  /** The list tells what of it can be seen. */
  see(last: Row): void {
    this.inSight = last;
  }

  /** On a day of the list, or on the chosen one. A past day is only looked at: nobody can come then any more. */
  add(day?: string): void {
    const [, later] = [this.today, this.date].sort();
    router.open('addReservation', { company_index: this.company_index, date: day ?? later, reservation: null });
  }

  edit(reservation: Reservation): void {
    router.open('addReservation', { company_index: this.company_index, date: null, reservation });
  }

  detail(reservation: Reservation): void {
    router.open('reservationDetail', { reservation, company: this.company });
  }

  openConsultation({ id }: Reservation): void {
    router.open('medicalConsultation', { consult_id: id });
  }

  async cancel(reservation: Reservation): Promise<void> {
    if (!(await ask('Esta seguro de cancelar esta cita', '', 'Si', 'No'))) return;
    const answer = await change({
      wait: 'Eliminado cita',
      send: () => deleteReservation(whole(reservation.id), 0, this.date, this.company.id),
    });
    this.changed(answer, reservation, {
      state: 'cancelled',
      done: '¡Cita cancelada correctamente!',
      refused: '¡Error al cancelar la cita!',
    });
  }

  async confirm(reservation: Reservation): Promise<void> {
    const answer = await change({
      wait: 'Confirmando cita',
      send: () => confirmReservation(whole(reservation.id), this.date, this.company.id),
    });
    this.changed(answer, reservation, {
      state: 'confirmed',
      done: '¡Cita confirmada correctamente!',
      refused: '¡Error al confirmar la cita!',
    });
  }

  private changed(answer: { state: unknown; items: unknown } | undefined, { id }: Reservation, wanted: Wanted): void {
    // Nothing was sent, or its failure has been told.
    if (answer === undefined) return;
    const items = daysOf(answer?.items);
    const now = Object.values(items ?? {}).flatMap((rows) => rows.filter((row) => whole(row.id) === whole(id)));
    // An earlier try, whose answer was lost, or somebody else may have done it.
    if (!isDone(answer?.state) && !now.some((row) => stateOf(row) === wanted.state)) {
      toast.danger(wanted.refused, 'Intente nuevamente');
      return;
    }
    toast.success(wanted.done);
    // Answers to what was asked before this was done don't know of it.
    this.version += 1;
    if (items) this.take(items);
    else void this.reload();
  }

  async start(reservation: Reservation): Promise<void> {
    const answer = await change({ wait: 'Iniciando cita', send: () => startReservation(whole(reservation.id)) });
    if (answer === undefined) return;
    if (isDone(answer)) this.openConsultation(reservation);
    else toast.danger('¡Error al iniciar la cita!', 'Intente nuevamente');
  }
}
