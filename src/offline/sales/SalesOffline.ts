/*
 * Keeps the list of one company's sales made on the device, and voids, prints and uploads them.
 * `start` opens the store before it loads the list, whose pages come from `load`. An upload goes
 * from `run` to `uploadSales`, which hands over one sale after another and gathers an outcome for
 * each id; refused sales with a customer may get a second pass once the customers are refreshed.
 * `tellLeft` then turns what was not registered into one message. Uploads and the customer refresh
 * share one `Transfer`.
 */
import { makeAutoObservable } from 'mobx';
import { isSet } from '../../api/answers';
import type { Flag } from '../../api/pos';
import { tokenRefused } from '../../api/refusedToken';
import { ConnectionError } from '../../api/request';
import type { Company } from '../../api/session';
import { askAndChange } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { ask, tell, toast } from '../../platform/dialogs';
import { voidSale } from '../store/documents';
import { waitingForClient } from '../store/newClients';
import { refreshGroup } from '../store/refresh';
import { openStore, store } from '../store/store';
import type { Row } from '../store/tables';
import { showDocument } from '../ticket/detail';
import { printDocument } from '../ticket/print';
import { Refused, reasonOf, Transfer } from '../transfer/Transfer';
import { latestSale, type Outcome, releaseTries, settleSale, uploadSale, warnOfUnfollowed } from './upload';

/** A stored sale; `is_sent` while nobody knows whether the back end has it. */
export type StoredSale = Row<'sales'> & { is_sent: number };

const NO_CONNECTION: [title: string, text: string] = [
  '¡Sin conexión a internet!',
  'Debes de tener una conexión a internet para realizar esta acción',
];

/**
 * The list and the SQL `LIMIT` have to agree on it, as the offset is `page * PAGE`: page 2 starts
 * after 100 rows.
 */
const PAGE = 50;

/** The first three can be narrowed down by what the two boxes leave out. */
export const OPTIONS = [
  { name: 'Todas las Facturas', condition: '' },
  { name: 'Facturas de Contado', condition: 'AND payment_type_id = 1' },
  { name: 'Facturas de Crédito', condition: 'AND payment_type_id = 2' },
  { name: 'Facturas Sincronizadas', condition: 'AND is_sync = 1', fixed: true },
  { name: 'Facturas Anuladas', condition: 'AND is_active = 0', fixed: true },
];

/**
 * `option` is a position in `OPTIONS`, so reordering that array changes what the list shows first.
 */
const INITIAL = { option: 0, show_sync: false, show_deleted: false };

export type Run = 'all' | 'cash' | 'credit';
/**
 * These pieces become part of the SQL text itself, so they have to stay constants; values from
 * outside go in through the `?` placeholders.
 */
const RUNS: Record<Run, string> = {
  all: '',
  cash: 'AND payment_type_id = 1',
  credit: 'AND payment_type_id = 2',
};

export interface Inputs {
  company: Company;
  currencies: { id: number; symbol: string | null }[];
  setting: { is_electronic_billing_enabled: Flag | null };
}

/** `waiting`: for its customer. */
type Result = Outcome | 'waiting';

/**
 * True for a sale that has a row in `sales_upload` without a `registered_id`. As a selected column
 * it gives 1 or 0.
 */
const SENT = 'id IN (SELECT sales_id FROM sales_upload WHERE registered_id IS NULL)';

/** The sales that the device made without a connection. */
export class SalesOffline {
  readonly transfer = new Transfer();
  readonly list: PagedList<StoredSale, typeof INITIAL>;

  constructor(readonly inputs: Inputs) {
    this.list = new PagedList({
      items: PAGE,
      filter: INITIAL,
      load: (_search, page, filter) => this.load(page, filter),
    });
    // `autoBind` lets the screen pass `sales.back` as a bare function without losing `this`.
    makeAutoObservable(this, { transfer: false, list: false, inputs: false }, { autoBind: true });
  }

  /**
   * With "Contado" and both boxes clear, the conditions are payment type 1, active and not
   * synchronised. A `fixed` option ignores the boxes: "Anuladas" asks for `is_active = 0` alone,
   * where the usual `is_active = 1` would leave nothing to show.
   */
  private load(page: number, { option, show_sync, show_deleted }: typeof INITIAL): Promise<StoredSale[]> {
    const { condition, fixed } = OPTIONS[option];
    return store.all(
      `SELECT *, ${SENT} AS is_sent FROM sales WHERE company_id = ? ${condition}
       ${fixed || show_deleted ? '' : 'AND is_active = 1'} ${fixed || show_sync ? '' : 'AND is_sync = 0'}
       ORDER BY id DESC LIMIT ? OFFSET ?`,
      [this.inputs.company.id, PAGE, page * PAGE],
    );
  }

  async start(): Promise<void> {
    // Whoever may not sell here comes without having opened it.
    await openStore().catch(reportFailure);
    // Reached even when opening the store failed, since that failure is reported and not thrown
    // on.
    void this.list.start();
    warnOfUnfollowed(this.inputs.company.id, this.electronic).catch(reportFailure);
  }

  private get electronic(): boolean {
    return isSet(this.inputs.setting?.is_electronic_billing_enabled);
  }

  symbolOf(sale: StoredSale): string {
    // A currency that is not in the inputs, or has no symbol, gives an empty string, and the
    // amount stands without one.
    return this.inputs.currencies.find(({ id }) => id === sale.currency_id)?.symbol ?? '';
  }

  /** The sale screen lists its products again: a void may have returned some. */
  back(): void {
    if (!this.transfer.running) router.back({ refresh: 1 });
  }

  view(sale: StoredSale): void {
    void showDocument('sale', sale.id);
  }

  print(sale: StoredSale): void {
    void printDocument('sale', sale.id);
  }

  async void(sale: StoredSale): Promise<void> {
    await askAndChange(
      {
        title: '¿Esta seguro de anular la factura?',
        message: 'Si la factura es eliminada no podrá ser sincronizada',
        action: 'Anular',
      },
      { wait: 'Anulando factura', send: () => this.voidNow(sale) },
    );
  }

  /**
   * When the first `voidSale` does not succeed, `settleSale` finds out how the sale stands. A
   * refused one is voided with a second call, an open one stays and is told as such, and a
   * registered one has to be voided from the sales history.
   */
  private async voidNow(sale: StoredSale): Promise<void> {
    await releaseTries(sale);
    if (!(await voidSale(sale.id))) {
      const outcome = await settleSale(sale, this.electronic);
      if (outcome === 'refused') await voidSale(sale.id);
      else if (outcome === 'open') this.tellLeft(['open']);
      else toast.warning('¡La factura ya está registrada!', 'Anúlela desde el histórico de ventas');
    }
    // Loaded again after each of these endings, since settling may have changed the sale as well.
    await this.list.start();
  }

  async upload(sale: StoredSale): Promise<void> {
    if (!(await ask('¿Esta seguro de sincronizar la factura?', 'Esto puede tardar varios minutos', 'Sincronizar')))
      return;
    const done = await this.run('AND id = ?', [sale.id], 'Sincronizando factura');
    if (done) toast.success('¡Factura sincronizada correctamente!');
  }

  async uploadAll(run: Run): Promise<void> {
    await this.run(RUNS[run], [], 'Sincronizando facturas', 'Sincronizando...');
  }

  /**
   * Checks the state anew in the store: a sale that was voided or synchronised after its row was
   * drawn is not selected. `run` relies on the order by id.
   */
  private waiting(condition: string, values: number[]): Promise<Row<'sales'>[]> {
    return store.all(
      `SELECT * FROM sales WHERE is_active = 1 AND is_sync = 0 AND company_id = ? ${condition} ORDER BY id`,
      [this.inputs.company.id, ...values],
    );
  }

  /** One after another, by number. True when all of them are registered. */
  private async run(condition: string, values: number[], title: string, note?: string): Promise<boolean> {
    // Stands before the `try`, so that a second call does not reach the `finally` and end the
    // transfer of the run under way.
    if (this.transfer.running) return false;
    toast.clear();
    try {
      const selected = await this.waiting(condition, values);
      if (selected.length === 0) {
        toast.warning('¡No hay facturas para sincronizar!');
        return false;
      }
      const outcomes = await this.uploadSales(selected, title, note);
      // A sale without a customer is left out, as refreshing the customers could not change its
      // refusal.
      const left = selected.filter(({ id, client_id }) => client_id && outcomes.get(id) === 'refused');
      // The office may have deleted the customer, whom the store still names.
      if (left.length > 0 && (await this.refreshClients())) {
        // Both arrays are ordered by id, so the same position means the same sale. If sale 7 was
        // refused with customer 12 and now names 30, it is sent again; sale 8, still with 15,
        // stays refused.
        const now = await this.reread(left);
        const changed = now.filter(({ client_id }, position) => client_id !== left[position].client_id);
        for (const [id, outcome] of await this.uploadSales(changed, title, note)) outcomes.set(id, outcome);
      }
      this.tellLeft([...outcomes.values()]);
      // When the person gave up, the map is empty: nothing is told, and this is false because no
      // id has an outcome.
      return selected.every(({ id }) => outcomes.get(id) === 'registered');
    } catch (error) {
      // Ended here already, because the `finally` runs only after the person has closed the
      // message. `end` is thus called twice on this path.
      this.transfer.end();
      // The panel over every scene tells that the session is over.
      if (!tokenRefused()) await tell(...(error instanceof ConnectionError ? NO_CONNECTION : reasonOf(error)));
      return false;
    } finally {
      this.transfer.end();
      await this.list.start();
    }
  }

  /** As they are now: customers may have other numbers. */
  private async reread(sales: readonly Row<'sales'>[]): Promise<Row<'sales'>[]> {
    // The ids travel as one JSON array, such as `[7,9]`, so a single placeholder serves however
    // many sales there are.
    return store.all('SELECT * FROM sales WHERE id IN (SELECT value FROM json_each(?)) ORDER BY id', [
      JSON.stringify(sales.map(({ id }) => id)),
    ]);
  }

  /** False when the person gave up. */
  private async refreshClients(): Promise<boolean> {
    // `refreshGroup` works with the same transfer, so the upload lets go of it first;
    // `uploadSales` begins it again afterwards.
    this.transfer.end();
    try {
      return await refreshGroup('clients', this.transfer);
    } catch (error) {
      // Whoever bought without one of them has nothing to do with it.
      if (error instanceof Refused) return true;
      throw error;
    }
  }

  private async uploadSales(sales: readonly Row<'sales'>[], title: string, note?: string) {
    const outcomes = new Map<number, Result>();
    if (sales.length === 0) return outcomes;
    // The back end knows a customer made on the device only after the customers were synchronised.
    const before = await waitingForClient();
    if (sales.some(({ id, client_id }) => client_id && before.has(id)) && !(await this.refreshClients())) {
      return outcomes;
    }
    this.transfer.begin(title, note);
    const latest = await latestSale(this.inputs.company.id);
    // Asked a second time, and the sales read again, because the refresh may have given customers
    // their numbers. Sales still in this set are marked `waiting` and not sent.
    const waiting = await waitingForClient();
    for (const sale of await this.reread(sales)) {
      outcomes.set(sale.id, waiting.has(sale.id) ? 'waiting' : await uploadSale(sale, latest, this.electronic));
      // Counts waiting sales too, so the share reaches 1: the second of eight gives 0.25.
      this.transfer.tell(outcomes.size / sales.length);
    }
    return outcomes;
  }

  /** All in one: a later message would hide the one before. */
  private tellLeft(results: readonly Result[]): void {
    const [refused, open, waiting] = (['refused', 'open', 'waiting'] as const).map(
      (kind) => results.filter((result) => result === kind).length,
    );
    const count = (sales: number, one: string, many: string) => (sales === 1 ? `¡Una ${one}!` : `¡${sales} ${many}!`);
    // The first entry that applies gives the title, the rest become lines of text. One refused and
    // two waiting sales show the error title, then "Intente nuevamente", "¡2 facturas esperan a su
    // cliente!" and the advice for it.
    const told = [
      refused > 0 && ['¡Error al sincronizar la factura!', 'Intente nuevamente'],
      waiting > 0 && [
        count(waiting, 'factura espera a su cliente', 'facturas esperan a su cliente'),
        'El sistema no tiene al cliente. Revise sus datos',
      ],
      open > 0 && [
        count(open, 'factura está por confirmar', 'facturas están por confirmar'),
        'Se perdió la conexión al registrar. Intente de nuevo en dos minutos',
      ],
    ].filter((part) => part !== false);
    if (told.length === 0) return;
    const [[title, text], ...others] = told;
    const show = refused > 0 ? toast.danger : toast.warning;
    show(title, [text, ...others.flat()].join('\n'), 6000);
  }
}
