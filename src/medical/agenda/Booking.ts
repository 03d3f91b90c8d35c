import { makeAutoObservable, reaction } from 'mobx';
import { asRecord, isSet, whole } from '../../api/answers';
import type { Customer, Product } from '../../api/pos';
import {
  addReservation,
  getReservations,
  type Reservation,
  type ReservationDays,
  type ServiceLine,
  sendReservationEmail,
} from '../../api/reservation';
import type { Company } from '../../api/session';
import { Attempt } from '../../core/Attempt';
import { addDays, companyDate } from '../../core/calendar';
import { dateFormat, timeFormat } from '../../core/dates';
import { Form, type Source } from '../../core/Form';
import { RecordUnfound } from '../../core/failure';
import { listed } from '../../core/listed';
import { isAlike } from '../../core/merged';
import { PhoneNotice } from '../../core/PhoneNotice';
import { router } from '../../core/router';
import type { SceneInputs } from '../../core/scenes';
import { companyPosition, currentUser, storedCompanies } from '../../core/session';
import { textOf } from '../../core/shown';
import { person } from '../../customers/person';
import { toast } from '../../platform/dialogs';
import { withRecord } from '../../sale/customerRecord';
import { minutesOf, withService } from '../../sale/services/booked';
import { atTime, dayOf, isMoment, later, minutesBetween, onDay, timeOf } from './moment';

interface Person {
  id: number;
  name: string;
}

interface Values {
  title: string;
  company_index: number;
  user: Person;
  customer: Customer | null;
  services: ServiceLine[];
  start: string;
  end: string;
  observation: string;
}

type Body = Parameters<typeof addReservation>[0];

const signedIn = (): Person => ({ id: whole(currentUser()?.id), name: currentUser()?.name ?? '' });

const around = async (day: string, company_id: number): Promise<ReservationDays> =>
  asRecord<ReservationDays>(await getReservations(day, company_id));

const amounts = (services: readonly ServiceLine[] | null) =>
  (services ?? []).map(({ id, quantity }) => ({ id, quantity }));

/** A lost answer may have been a yes: then there is an appointment that says the same, and not just one of that client. */
async function findReservations({ services, ...body }: Body): Promise<unknown[]> {
  const day = dayOf(body.start_date);
  const known = (await around(day, body.company_id))[day] ?? [];
  return known
    .filter(({ is_active }) => isSet(is_active))
    .filter((row) =>
      isAlike(
        { ...body, services: amounts(services) },
        {
          ...row,
          client_id: row.customer_id,
          start_date: row._start_date,
          end_date: row._end_date,
          services: amounts(row.services),
        },
      ),
    )
    .map(({ id }) => id);
}

/** Days of which one answer tells, and how far ahead an appointment may have been moved. */
const WINDOW = 14;
const YEAR = 366;

/**
 * The appointment as it stands now. Only agendas tell of it, each of some days: it was moved, if it isn't where it was,
 * nor where a save without an answer has `sent` it.
 */
async function findAgain(
  { id, company_id, _start_date }: Reservation,
  { start, company_index = 0 }: Partial<Values>,
): Promise<Reservation> {
  const today = companyDate(storedCompanies()[companyPosition(company_id) ?? 0]);
  const own = isMoment(_start_date) ? dayOf(_start_date) : today;
  const agenda = (day: string, company: unknown) => async () =>
    Object.values(await around(day, whole(company))).flatMap((items) => items ?? []);
  const others = storedCompanies().filter((company) => whole(company.id) !== whole(company_id));
  const found = await listed(id, [
    ...(start ? [agenda(dayOf(start), storedCompanies()[company_index].id)] : []),
    agenda(own, company_id),
    ...others.map((company) => agenda(own, company.id)),
    ...Array.from({ length: YEAR / WINDOW }, (_, turn) => agenda(addDays(today, turn * WINDOW), company_id)),
  ]);
  // One that was cancelled stands there too.
  if (!found) throw new RecordUnfound();
  return found;
}

/** Nobody and nothing of one company can be booked at another. */
const OF_COMPANY = ['company_index', 'user', 'customer', 'services'];

/** Makes an appointment, or corrects one. */
export class Booking {
  readonly form: Form<Values>;
  readonly notice = new PhoneNotice();
  private readonly id: number;
  private readonly record = new Attempt();
  /** The end is when the services are done: nobody has chosen another since. */
  private endsWithServices = false;
  /** Its day was chosen before that of the start, which is still to come. */
  private endsFirst = false;
  /** Until somebody chooses an hour, a new appointment is at midnight. */
  private hasHour = false;
  /** Counts the looks at the stored appointment: an older answer may come later. */
  private looks = 0;
  private readonly source: Source<Values> = { read: (sent) => this.read(sent) };

  constructor(private readonly inputs: SceneInputs['addReservation']) {
    const { company_index, date, reservation } = inputs;
    this.id = whole(reservation?.id ?? 0);
    this.form = new Form(
      reservation ? valuesOf(reservation) : emptyOn(company_index, date),
      ({ customer }) => ({ customer: !customer }),
      this.source,
    );
    // The agenda knows no phone for the notice: it is asked for again, also when somebody else has chosen the customer.
    reaction(
      () => whole(this.form.values.customer?.id),
      () => this.notice.setCustomer(this.form.values.customer),
      { fireImmediately: true },
    );
    makeAutoObservable<this, 'id' | 'record' | 'endsWithServices' | 'hasHour' | 'looks' | 'source' | 'inputs'>(
      this,
      {
        form: false,
        notice: false,
        // A form may stay open over midnight.
        today: false,
        id: false,
        record: false,
        endsWithServices: false,
        hasHour: false,
        looks: false,
        source: false,
        inputs: false,
      },
      { autoBind: true },
    );
  }

  /** One that was cancelled meanwhile is gone: it can't be booked again by a correction. */
  private async read(sent: Partial<Values>): Promise<Partial<Values> | undefined> {
    const { reservation } = this.inputs;
    if (!reservation) return {};
    this.looks += 1;
    const own = this.looks;
    const found = await findAgain(reservation, sent);
    if (!isSet(found.is_active)) return undefined;
    const stored = valuesOf(found);
    const { form } = this;
    const { company_index, start } = form.values;
    // An end that was chosen here goes along, once, with an appointment that somebody else has moved.
    if (own === this.looks && stored.start !== start && !form.changeOf('start')) {
      const end = form.changeOf('end') ? later(stored.start, minutesBetween(start, form.values.end)) : stored.end;
      form.load({ start: stored.start, end: stored.end });
      form.set('end', end);
    }
    const { end } = form.values;
    this.source.together = [
      ...(this.endsWithServices ? [] : [['start', 'end']]),
      ...(stored.company_index === company_index ? [] : [OF_COMPANY]),
    ];
    // Where it follows from the services, a save works it out from all of them.
    return this.endsWithServices ? { ...stored, end } : stored;
  }

  get isNew(): boolean {
    return this.id === 0;
  }

  get company(): Company {
    return storedCompanies()[this.form.values.company_index];
  }

  get today(): string {
    return companyDate(this.company);
  }

  selectCompany(index: number): void {
    const { form } = this;
    if (index === form.values.company_index) return;
    form.set('company_index', index);
    form.set('user', signedIn());
    this.selectCustomer(null);
    this.setServices([]);
  }

  selectUser({ id, name }: Person): void {
    this.form.set('user', { id, name });
  }

  selectCustomer(customer: Customer | null): void {
    this.form.set('customer', customer);
    this.notice.setCustomer(customer);
  }

  selectService(service: Product): void {
    const line = { ...service, cabys_code: service.cabys ? String(service.cabys.code) : '' };
    this.setServices(withService(this.form.values.services, line));
  }

  removeService(service: ServiceLine): void {
    this.setServices(this.form.values.services.filter((line) => line !== service));
  }

  private setServices(services: ServiceLine[]): void {
    this.form.set('services', services);
    this.setEndOfServices();
  }

  private setEndOfServices(): void {
    this.form.set('end', this.endOfServices);
    this.endsWithServices = true;
  }

  /** The start, and what the services take one after the other. */
  private get endOfServices(): string {
    const { start, services } = this.form.values;
    return later(
      start,
      services.reduce((total, line) => total + minutesOf(line), 0),
    );
  }

  /** An appointment that moves to an earlier day lasts as long as before, unless its end was moved there first. */
  setStartDay(day: string): void {
    const { form } = this;
    const { start, end, services } = form.values;
    const moved = onDay(start, day);
    this.endsWithServices = false;
    form.set('start', moved);
    if (services.length) this.setEndOfServices();
    else if (moved < start && !(this.endsFirst && end < start))
      form.set('end', later(moved, minutesBetween(start, end)));
    else if (day > dayOf(end)) form.set('end', onDay(end, day));
  }

  setStartTime(time: string): void {
    const { form } = this;
    this.endsWithServices = false;
    this.hasHour = true;
    form.set('start', atTime(form.values.start, time));
    if (form.values.services.length) this.setEndOfServices();
  }

  setEndDay(day: string): void {
    const { form } = this;
    this.endsWithServices = false;
    form.set('end', onDay(form.values.end, day));
    this.endsFirst = form.values.end < form.values.start;
    if (day < dayOf(form.values.start))
      toast.warning('¡Advertencia!', 'No puede seleccionar una fecha menor a la fecha de inicio');
  }

  setEndTime(time: string): void {
    this.endsWithServices = false;
    this.form.set('end', atTime(this.form.values.end, time));
  }

  async save(): Promise<void> {
    const { form } = this;
    if (form.locked) return;
    if (!form.passes()) {
      toast.warning('¡Advertencia!', `Debe de seleccionar un ${person()}`);
      return;
    }
    if (!this.notice.passes()) return;
    if (!(await this.mayLast())) return;
    const saved = await form.save({
      title: 'Guardando cita',
      send: this.send,
      saved: (answer) => whole(answer) > 0,
      refused: () => toast.danger('¡Error al guardar la cita!', 'Intente nuevamente'),
    });
    if (saved === undefined) return;
    // The client's copy: whether it arrives changes nothing here.
    sendReservationEmail(whole(saved)).catch(() => undefined);
    await this.notice.finish('Cita guardada correctamente', this.message);
    router.back({ refresh: 1 });
  }

  private send(): Promise<unknown> {
    if (this.endsWithServices) this.setEndOfServices();
    const { body } = this;
    return this.record.save(
      this.id,
      () => findReservations(body),
      (id) => addReservation({ ...body, id }),
    );
  }

  /** An end that is not after the start is mostly a forgotten one, and so is an hour that nobody has chosen. */
  private async mayLast(): Promise<boolean> {
    const { start, end } = this.form.values;
    const lasts = end > start;
    const lacksHour = this.isNew && !this.hasHour;
    if (lasts && !lacksHour) return true;
    const title = lasts ? '¡No se ha seleccionado la hora de la cita!' : '¡No se ha cambiado la duración de la cita!';
    const hour = lacksHour ? `Quedará a las ${timeFormat(timeOf(start))}. ` : '';
    return this.form.sure(title, `${hour}¿Desea guardarlo de todos modos?`, 'Guardar');
  }

  private get body(): Body {
    const { title, user, customer, start, end, observation, services } = this.form.values;
    return {
      id: this.id,
      company_id: whole(this.company.id),
      responsable_id: whole(user.id),
      client_id: whole(customer?.id),
      title: title.trim(),
      start_date: start,
      end_date: end,
      observation: observation.trim(),
      services,
    };
  }

  private get message(): string {
    const { customer, start } = this.form.values;
    const day = dateFormat(dayOf(start));
    const time = timeFormat(timeOf(start));
    return `*Estimado/a ${textOf(customer?.name).trim()}, ${textOf(this.company.name).trim()}* le saluda 👋 y a la vez te notifica que se le agendó la cita para el *${day}* 🗓, a las *${time}* ⏰, Será un placer atenderle 😃`;
  }
}

function emptyOn(company_index: number, date: string | null): Values {
  const moment = `${date ?? companyDate(storedCompanies()[company_index])} 00:00:00`;
  const nothing = { title: '', observation: '', customer: null, services: [] };
  return { ...nothing, company_index, user: signedIn(), start: moment, end: moment };
}

function valuesOf(reservation: Reservation): Values {
  const { responsable_id, responsable_name, customer_id, customer_name } = reservation;
  const company_index = companyPosition(reservation.company_id) ?? 0;
  const today = `${companyDate(storedCompanies()[company_index])} 00:00:00`;
  return {
    company_index,
    title: reservation.title ?? '',
    observation: reservation.observation ?? '',
    services: reservation.services ?? [],
    user: whole(responsable_id) > 0 ? { id: whole(responsable_id), name: responsable_name ?? '' } : signedIn(),
    customer: whole(customer_id) > 0 ? withRecord({ id: whole(customer_id), name: customer_name ?? '' }) : null,
    start: isMoment(reservation._start_date) ? reservation._start_date : today,
    end: isMoment(reservation._end_date) ? reservation._end_date : today,
  };
}
