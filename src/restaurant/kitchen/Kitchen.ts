import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, decimal, isDone, isSet, whole } from '../../api/answers';
import {
  addKitchenSetting,
  changeStatusProduct,
  finishOrder,
  getOrders,
  type KitchenCategorySetting,
  type KitchenItem,
  type KitchenOrder,
  type KitchenOrders,
} from '../../api/kitchen';
import { change } from '../../core/change';
import { steadyTime } from '../../core/clock';
import { getDate, getTime } from '../../core/dates';
import { reportFailure } from '../../core/failure';
import { OwnChanges } from '../../core/OwnChanges';
import { poll } from '../../core/poll';
import { queueOf } from '../../core/Queue';
import { storedCompanies } from '../../core/session';
import { textOf } from '../../core/shown';
import { ask, toast, waiting } from '../../platform/dialogs';
import { PATIENCE, within } from '../../platform/patience';
import { sounds } from '../../platform/sounds';
import { type Block, blocksOf } from './columns';

const REFRESH = 5000;
/** A second touch of the same dish within this time is the same finger: it must not clear what it has just marked. */
const SAME_TOUCH = 800;

/** A tablet that is set to another zone has the orders' time all the same. */
const moment = (): string => `${getDate()} ${getTime()}`;

const PENDING = 1;

/** Every category, and whether the kitchen shows it. */
function selectionOf({ categories, setting }: KitchenOrders): KitchenCategorySetting[] {
  const stored = new Set(asList<KitchenOrders['setting'][number]>(setting).map((row) => whole(row.category_id)));
  return asList<KitchenOrders['categories'][number]>(categories).map(({ id, name }) => ({
    id,
    name,
    selected: stored.has(whole(id)) ? 1 : 0,
  }));
}

const isSelected = ({ selected }: KitchenCategorySetting): boolean => isSet(selected);

/**
 * What has become of a dish since it was drawn: another display has marked it, or guests want more of it. The back end
 * only hears "one step on" and "finished", and would take for made or cleared what nobody here has seen.
 */
function newsOf(shown: KitchenItem, stored: readonly KitchenItem[]): 'marked' | 'more' | undefined {
  const now = stored.find(({ id }) => whole(id) === whole(shown.id));
  if (!now) return undefined;
  const steps = whole(now.state_id) - whole(shown.state_id);
  if (steps > 0) return 'marked';
  const isAnew = steps < 0 && now.chronometer !== shown.chronometer;
  return isAnew || decimal(now.quantity) > decimal(shown.quantity) ? 'more' : undefined;
}

/** One step of a dish goes out after the other: the back end only hears "one step on". */
const stepsOf = ({ id }: KitchenItem) => queueOf(`dish ${whole(id)}`);

const tellMore = ({ name }: KitchenItem): void =>
  toast.warning(`¡Pidieron más ${textOf(name)}!`, 'Revise la cantidad antes de marcarlo');

/** The orders of one company, as far as they concern this kitchen. */
export class Kitchen {
  orders: KitchenOrder[] = [];
  setting: KitchenCategorySetting[] = [];
  company_index = 0;
  loading = true;
  /** The first orders were asked for in vain. */
  failed = false;
  setting_modal = false;
  /** The panel was to close without any category. */
  setting_error = false;
  now = moment();
  /** Counts the changes made here: an answer that was asked for before one of them is out of date. */
  private changes = 0;
  private saving = false;
  private shownRows = 0;
  private chosen = new OwnChanges<{ setting: KitchenCategorySetting[] }>({});
  private readonly touched = new Map<number, number>();
  /** States that are on their way to the back end: until they are there, its answers don't know of them. */
  private readonly sending = new Map<number, number>();
  private ends: (() => void)[] = [];

  constructor() {
    makeAutoObservable<this, 'changes' | 'saving' | 'shownRows' | 'chosen' | 'touched' | 'sending' | 'ends'>(
      this,
      {
        orders: observableRef,
        setting: observableRef,
        changes: false,
        saving: false,
        shownRows: false,
        chosen: false,
        touched: false,
        sending: false,
        ends: false,
      },
      { autoBind: true },
    );
  }

  start(): void {
    void this.refresh(true);
    const clock = setInterval(this.tick, 1000);
    this.ends = [poll(REFRESH, () => this.refresh()), () => clearInterval(clock)];
  }

  stop(): void {
    for (const end of this.ends) end();
    this.ends = [];
  }

  get company_id(): number {
    return storedCompanies()[this.company_index].id;
  }

  get blocks(): Block[] {
    const selected = new Set(this.setting.filter(isSelected).map(({ id }) => whole(id)));
    return blocksOf(this.orders, ({ category_id }) => selected.has(whole(category_id)));
  }

  private tick(): void {
    this.now = moment();
    if (!this.loading) this.ring();
  }

  /** The bell tells of more to do, never of less. */
  private ring(): void {
    const counts = { header: 2, item: 4, foot: 0 };
    const rows = this.blocks.reduce((sum, { kind }) => sum + counts[kind], 1);
    if (rows > this.shownRows) sounds.bell();
    this.shownRows = rows;
  }

  /** Asks for the orders. Without an answer the display keeps what it has, and the next turn tries again. */
  async refresh(first = false): Promise<boolean> {
    const { company_index, changes } = this;
    const overtaken = () => company_index !== this.company_index || changes !== this.changes;
    try {
      const answer = asRecord<KitchenOrders>(await getOrders(this.company_id));
      const orders = asList<KitchenOrder>(answer.orders);
      if (overtaken()) return false;
      runInAction(() => {
        if (first || (!this.setting_modal && !this.saving)) this.takeSetting(answer);
        this.orders = this.withSent(orders);
        this.loading = false;
        this.failed = false;
      });
      this.ring();
      return true;
    } catch (error) {
      // Once, so that a kitchen without a connection is not shouted at every five seconds.
      if (this.loading && !this.failed) reportFailure(error);
      runInAction(() => (this.failed = this.loading));
      return false;
    }
  }

  retry(): void {
    this.failed = false;
    void this.refresh(true);
  }

  private takeSetting(answer: KitchenOrders): void {
    this.setting = selectionOf(answer);
    this.chosen = new OwnChanges({ setting: this.setting });
    if (asList(answer.setting).length === 0 && this.setting.length > 0) this.setting_modal = true;
  }

  /** The displays of a company share one selection: what was changed here is laid over the one of now. */
  private async saveSetting(): Promise<unknown> {
    const { company_id, setting } = this;
    const now = selectionOf(asRecord<KitchenOrders>(await getOrders(company_id)));
    const joined = this.chosen.over({ setting: now }, { setting }).setting;
    const known = joined.filter(({ id }) => now.some((category) => whole(category.id) === whole(id)));
    return addKitchenSetting(company_id, known.some(isSelected) ? known : setting);
  }

  /** Done, then cleared. It shows at once, and what the back end stored holds in the end. */
  async advance(item: KitchenItem): Promise<void> {
    const now = steadyTime();
    if (now - (this.touched.get(item.id) ?? -SAME_TOUCH) < SAME_TOUCH) return;
    this.touched.set(item.id, now);
    const { company_id } = this;
    const state = Math.min(3, whole(item.state_id) + 1);
    this.changes += 1;
    this.sending.set(whole(item.id), state);
    this.orders = this.withSent(this.orders);
    this.ring();
    const arrived = () => {
      if (this.sending.get(whole(item.id)) === state) this.sending.delete(whole(item.id));
      this.changes += 1;
    };
    try {
      const [news, done] = await stepsOf(item).add(async () => {
        const before = newsOf(item, await this.storedItems(company_id));
        return [before, before ? 1 : await changeStatusProduct(item.id)];
      });
      arrived();
      await this.refresh();
      if (!isDone(done)) toast.danger('¡Error al guardar los cambios!', 'Intente nuevamente');
      else if (news === 'more') tellMore(item);
    } catch {
      // The next answer shows what is stored.
      arrived();
    }
  }

  /** The dishes as the back end has them now. When that can't be told, what is shown counts. */
  private async storedItems(company_id = this.company_id): Promise<KitchenItem[]> {
    try {
      return asList<KitchenOrder>((await getOrders(company_id)).orders).flatMap(({ item_list }) => item_list);
    } catch {
      return [];
    }
  }

  private withSent(orders: readonly KitchenOrder[]): KitchenOrder[] {
    return orders.map((order) => ({
      ...order,
      item_list: order.item_list.map((item) => ({
        ...item,
        state_id: this.sending.get(whole(item.id)) ?? item.state_id,
      })),
    }));
  }

  /** Finishes what stood there when it was touched: a dish that was ordered during the question still has to be made. */
  async finish({ item_list }: KitchenOrder): Promise<void> {
    const pending = item_list.some(({ state_id }) => whole(state_id) === PENDING);
    const title = 'Esta orden contiene productos sin marcar como finalizandos';
    if (pending && !(await ask(title, '¿Desea continuar?', 'Continuar'))) return;
    await change({
      wait: 'Finalizando orden',
      send: async () => {
        // A step that arrived after it would bring its dish back.
        const steps = Promise.all(item_list.map((item) => stepsOf(item).add(async () => undefined)));
        if (!(await within(PATIENCE, steps))) {
          toast.danger('¡Error al finalizar la orden!', 'Intente nuevamente');
          return;
        }
        const stored = await this.storedItems();
        const more = item_list.filter((item) => newsOf(item, stored) === 'more');
        const made = item_list.filter((item) => !more.includes(item));
        const finished = made.length === 0 || whole(await finishOrder(JSON.stringify(made))) === 1;
        this.changes += 1;
        if (!finished) {
          toast.danger('¡Error al finalizar la orden!', 'Intente nuevamente');
          return;
        }
        await this.refresh();
        if (more.length > 0) tellMore(more[0]);
        else toast.success('¡Orden finalizada correctamente!');
      },
    });
  }

  openSetting(): void {
    this.setting_modal = true;
  }

  selectCategory(position: number): void {
    this.setting_error = false;
    this.setting = this.setting.map((category, index) =>
      index === position ? { ...category, selected: isSet(category.selected) ? 0 : 1 } : category,
    );
    this.ring();
  }

  /** Every way out of the panel saves what is selected; a company without categories has nothing to save. */
  async closeSetting(): Promise<void> {
    if (!this.setting_modal) return;
    if (this.setting.length === 0) {
      this.setting_modal = false;
      return;
    }
    if (!this.setting.some(isSelected)) {
      this.setting_error = true;
      return;
    }
    this.setting_modal = false;
    this.saving = true;
    try {
      const saved = await waiting('Guardando configuración', this.saveSetting);
      if (isDone(saved)) toast.success('¡Configuración guardada con éxito!');
      else toast.danger('¡Error al guardar la configuración!', 'Intente nuevamente');
    } catch (error) {
      reportFailure(error);
    } finally {
      // Orders that were asked for before carry the old selection.
      this.changes += 1;
      this.saving = false;
    }
  }

  /** The display keeps the company that it shows until the other one's orders are there. */
  async selectCompany(position: number): Promise<void> {
    const before = this.company_index;
    this.company_index = position;
    this.changes += 1;
    // Twice, because a touch that was still on its way overtakes the first try.
    const load = async () => (await this.refresh(true)) || this.refresh(true);
    if (await waiting('Obteniendo ordenes', load)) return;
    if (this.company_index !== position) return;
    runInAction(() => (this.company_index = before));
    toast.danger('¡Error de conexión!', 'Revisa tu conexión a internet');
  }
}
