import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { asList, asRecord, whole } from '../api/answers';
import type { Choice } from '../api/reference';
import { type ConnectionOrder, type FailureReport, getServices, getZones, type PendingServices } from '../api/water';
import { getDate, getTime } from '../core/dates';
import { reportFailure } from '../core/failure';
import { poll } from '../core/poll';
import { toast } from '../platform/dialogs';
import { network } from '../platform/network';
import { reports } from './visits/FieldJob';

const EVERY = 3000;
const LISTS = new Set(['failure', 'service_disconection', 'service_reconection']);
const ALL_ZONES: Choice = { id: 0, name: 'Todas las zonas' };

/** The work that waits in the field, as the office has it now: failures, and services to be cut off or connected. */
export class FieldWork {
  /** Empty until they are known; the first one stands for all. */
  zones: Choice[] = [];
  zone_index = 0;
  /** The first lists have come. */
  known = false;
  failure: FailureReport[] = [];
  service_disconection: ConnectionOrder[] = [];
  service_reconection: ConnectionOrder[] = [];
  company_id = 0;
  private asked = 0;
  private zonesAnswered = false;

  constructor() {
    makeAutoObservable<this, 'asked' | 'zonesAnswered'>(
      this,
      {
        zones: observableRef,
        failure: observableRef,
        service_disconection: observableRef,
        service_reconection: observableRef,
        asked: false,
        zonesAnswered: false,
      },
      { autoBind: true },
    );
  }

  get openFailures(): number {
    return this.failure.filter(({ state_failure }) => state_failure !== 'Finalizado').length;
  }

  get openConnections(): number {
    const orders = [...this.service_disconection, ...this.service_reconection];
    return orders.filter(({ responsable_id }) => !whole(responsable_id)).length;
  }

  /** Keeps everything up to date until the answered function is called. */
  start(): () => void {
    this.loadZones().catch(reportFailure);
    const stopFollowing = reaction(
      () => reports.sent,
      () => this.load().catch(() => undefined),
    );
    const stopAsking = poll(EVERY, async (wanted) => {
      if (!network.online) return;
      // The day may have begun where there is no signal.
      if (!this.zonesAnswered) await this.loadZones().catch(() => undefined);
      await this.load(wanted);
    });
    return () => {
      stopFollowing();
      stopAsking();
    };
  }

  selectZone(position: number): void {
    this.zone_index = position;
    this.load().catch(() => undefined);
  }

  setCompany(id: number): void {
    this.company_id = id;
    // An answer on its way is about the other one.
    this.asked += 1;
  }

  private async loadZones(): Promise<void> {
    const answer = await getZones();
    const zones = whole(answer) === 0 ? [] : asList<Choice>(answer);
    const first = !this.zonesAnswered;
    this.zonesAnswered = true;
    if (whole(answer) !== 0) runInAction(() => (this.zones = [ALL_ZONES, ...zones]));
    else if (first) toast.warning('¡No hay zonas que mostrar!');
  }

  /** An answer that a newer question has overtaken may be about another zone. */
  private async load(wanted = () => true): Promise<void> {
    this.asked += 1;
    const own = this.asked;
    const zone_id = this.zones[this.zone_index]?.id ?? 0;
    const answer = await getServices(`${getDate()} ${getTime()}`, this.company_id, zone_id);
    if (own !== this.asked || !wanted()) return;
    // A list that is missing, or none, leaves the former one.
    const lists = Object.entries(asRecord<PendingServices>(answer)).filter(
      ([name, list]) => LISTS.has(name) && Array.isArray(list),
    );
    runInAction(() => Object.assign(this, { known: true }, Object.fromEntries(lists)));
  }
}
