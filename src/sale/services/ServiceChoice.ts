import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, whole } from '../../api/answers';
import type { CabysItem, Product } from '../../api/pos';
import { getServicePos } from '../../api/product';
import type { Company } from '../../api/session';
import { COSTA_RICA } from '../../core/config';
import { keepCabys } from '../../core/keepCabys';
import { PagedList } from '../../core/PagedList';
import { ask, toast } from '../../platform/dialogs';

/** Chooses one of a company's services. In Costa Rica only one with a CABYS code, which can be given to it here. */
export class ServiceChoice {
  readonly services: PagedList<Product>;
  /** Waits for the code that is being looked for. */
  item: Product | null = null;
  /** Services whose new code the back end has not confirmed yet. */
  private readonly keeping = new Map<number, Promise<void>>();
  private picked = false;

  constructor(
    private readonly company: Pick<Company, 'id' | 'country_id'>,
    private readonly selectService: (service: Product) => void,
  ) {
    this.services = new PagedList<Product>({
      items: 50,
      load: async (search, page) => asList<Product>(await getServicePos(search, company.id, page)),
      onLastPage: () => toast.note('¡No hay mas services que mostrar!'),
    });
    makeAutoObservable<this, 'company' | 'selectService' | 'keeping' | 'picked'>(
      this,
      { services: false, item: observableRef, company: false, selectService: false, keeping: false, picked: false },
      { autoBind: true },
    );
  }

  /** The caller closes the list then: a second tap meanwhile chooses nothing more. */
  async pick({ id }: Product): Promise<void> {
    if (this.picked || this.item) return;
    // A code that could not be kept is off the service again, and must not be booked with it.
    await this.keeping.get(id);
    const service = this.services.rows?.find((row) => row.id === id);
    if (!service || this.picked) return;
    if (whole(this.company.country_id) !== COSTA_RICA || service.cabys) {
      this.picked = true;
      this.selectService(service);
      return;
    }
    if (await ask('¡Este servicio no posee código cabys!', '¿Desea agregar el código?', 'Agregar'))
      runInAction(() => (this.item = service));
  }

  /** The service is tapped again afterwards: now it can be chosen. */
  giveCode(cabys: CabysItem | null): void {
    const { item } = this;
    this.item = null;
    if (!item || !cabys) return;
    this.setCabys(item.id, cabys);
    const kept = keepCabys(item.id, cabys, () => this.setCabys(item.id, null)).finally(() =>
      this.keeping.delete(item.id),
    );
    this.keeping.set(item.id, kept);
  }

  private setCabys(id: number, cabys: CabysItem | null): void {
    const { services } = this;
    services.rows = services.rows?.map((row) => (row.id === id ? { ...row, cabys } : row)) ?? null;
  }
}
