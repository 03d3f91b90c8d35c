import { compareStructural, makeAutoObservable, observableShallow, reaction, runInAction } from 'mobx';
import { whole } from '../../api/answers';
import { steadyTime } from '../../core/clock';
import { sleep } from '../../core/dates';
import { beforeSigningOut } from '../../core/session';
import { endsSilently } from '../../platform/device';
import { toast, waiting } from '../../platform/dialogs';
import { PATIENCE, within } from '../../platform/patience';
import { preferences } from '../../platform/preferences';
import { tableName } from '../../sale/tableName';
import type { OpenTable } from './newOrder';
import { type Change, OrderLink, type Outcome } from './OrderLink';
import type { OrderPlace } from './readOrder';

/** A way to an order on which something waits. */
interface Waiting {
  place: OrderPlace;
  name: string;
  changes: Change[];
}

/** Where the changes are kept that have not arrived, in case the app ends before. */
const KEPT_CHANGES = 'unsent_changes';
/** Milliseconds until a device writes them down: most arrive sooner, and no tap waits for a file. */
const PAUSE = 1000;

/** Ways that are still busy after their sale screen was closed. */
let left: OrderLink[] = [];

/** Tables that lack them would be billed without them. What takes longer goes out with whoever sells here next. */
async function sendLeft(): Promise<void> {
  const late = () => left.filter(({ changes }) => changes.length > 0);
  if (late().length === 0) return;
  const end = steadyTime() + PATIENCE;
  const arrive = async (link: OrderLink) => {
    while (!(await link.flush()) && steadyTime() < end) await sleep(500);
  };
  const sent = Promise.all(late().map(arrive));
  await waiting('Enviando los cambios de las mesas', () => within(PATIENCE, sent));
  const unsent = late();
  if (unsent.length === 0) return;
  // That counts as failed: it is kept, in a browser too, and nobody hears of it again at the next failure.
  runInAction(() => {
    for (const link of unsent) link.broken = true;
  });
  const title = `¡Hay cambios sin enviar a ${unsent.map(({ name }) => name).join(', ')}!`;
  toast.warning(title, 'Se envían cuando alguien abra "Facturar" en este dispositivo', 8000);
}

/** Only the latest sale screen of a company keeps what waits there: these end that. */
const keeping = new Map<number, () => void>();

/**
 * The register of what is on its way to the orders that were changed here. It outlives the cart, the sale screen and
 * the app itself.
 */
export class UnsentChanges {
  private readonly links = new Map<number, OrderLink>();

  constructor(
    private readonly company_id: number,
    private readonly outcome: (link: OrderLink, ...told: Parameters<Outcome>) => void,
  ) {
    makeAutoObservable<this, 'company_id' | 'outcome' | 'links'>(
      this,
      { links: observableShallow, company_id: false, outcome: false },
      { autoBind: true },
    );
  }

  /** The way to an order, if anything was done here with it. */
  linkOf(order: number): OrderLink | undefined {
    return this.links.get(order);
  }

  linkTo(table: OpenTable): OrderLink {
    const order_id = whole(table.order_id);
    const place = { order_id, table_id: whole(table.id), company_id: this.company_id };
    return this.adopt(this.links.get(order_id) ?? new OrderLink(place, () => undefined), tableName(table));
  }

  private adopt(link: OrderLink, name = link.name): OrderLink {
    const { order_id } = link.place;
    link.name = name;
    link.outcome = (...told) => this.outcome(link, ...told);
    if (!this.links.has(order_id)) this.links.set(order_id, link);
    return link;
  }

  /** The ways to the other orders that something was done with. */
  others(order: number): OrderLink[] {
    return [...this.links.values()].filter(({ place }) => place.order_id !== order);
  }

  /** The sale screen opens: what was on its way when it closed, or when the app ended, goes on. */
  start(): void {
    const company = this.company_id;
    for (const link of left) if (link.place.company_id === company) this.adopt(link);
    left = left.filter(({ place }) => place.company_id !== company);
    for (const { place, name, changes } of preferences.get<Waiting[]>(KEPT_CHANGES) ?? []) {
      if (place.company_id !== company || this.links.has(place.order_id)) continue;
      this.adopt(new OrderLink(place, () => undefined), name).resume(changes);
    }
    keeping.get(company)?.();
    const stop = reaction(
      () => this.waiting,
      (waiting) => {
        const others = (preferences.get<Waiting[]>(KEPT_CHANGES) ?? []).filter(
          ({ place }) => place.company_id !== company,
        );
        preferences.set({ [KEPT_CHANGES]: [...others, ...waiting] });
      },
      { equals: compareStructural, delay: endsSilently ? PAUSE : 0 },
    );
    keeping.set(company, stop);
  }

  /** The sale screen closes. */
  leave(): void {
    left.push(...[...this.links.values()].filter(({ changes }) => changes.length > 0));
    beforeSigningOut(sendLeft);
  }

  /** In a browser only what failed: another window would send the rest a second time. */
  private get waiting(): Waiting[] {
    return [...this.links.values()]
      .filter(({ broken, changes }) => broken || (endsSilently && changes.length > 0))
      .map(({ place, name, changes }) => ({ place, name, changes: [...changes] }));
  }

  /** What could not be sent yet, by the name of its table. It is tried again and again by itself. */
  get unsent(): { name: string; changes: number }[] {
    return [...this.links.values()]
      .filter(({ broken }) => broken)
      .map(({ name, changes }) => ({ name, changes: changes.length }));
  }

  /** Something is on its way to an order, of this cart or of an earlier one. */
  get busy(): boolean {
    return [...this.links.values()].some(({ changes }) => changes.length > 0);
  }

  /** Before an order is billed or voided: whether it has got all that was changed here. What is missing is told. */
  async haveReached(order: number): Promise<boolean> {
    const arrived = await waiting('Revisando la mesa', async () => this.links.get(order)?.flush() ?? true);
    if (!arrived) toast.warning('¡Hay cambios sin enviar a la mesa!', 'Espere a que lleguen e intente nuevamente');
    return arrived;
  }

  /** The same before its order is read. The list in which the table was tapped may not know of its latest order yet. */
  async haveReachedTable({ id, order_id }: OpenTable): Promise<boolean> {
    const links = [...this.links.values()].filter(
      ({ place }) => place.order_id === whole(order_id) || (place.table_id > 0 && place.table_id === whole(id)),
    );
    return (await Promise.all(links.map((link) => link.flush()))).every(Boolean);
  }

  /** Resolves when every change so far has reached the back end, or failed to. */
  async settled(): Promise<void> {
    await Promise.all([...this.links.values()].map((link) => link.flush()));
  }

  /** The order is no more: what was meant for it has nowhere to go. */
  forget(order: number): void {
    this.links.get(order)?.forget();
    this.links.delete(order);
  }
}
