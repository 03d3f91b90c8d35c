import { when } from 'mobx';
import { router } from '../core/router';
import { ask, dialogs, toast, waiting } from '../platform/dialogs';
import { within } from '../platform/patience';
import type { Restaurant } from '../restaurant/Restaurant';
import { mayLoseLines } from '../sale/documentLines';
import type { Sale } from '../sale/Sale';
import type { Documents } from './Documents';
import { toCatalogue } from './documents/toCatalogue';
import type { ItemEntry } from './ItemEntry';
import { PRODUCTS, TABLES } from './tabs';

/** Milliseconds that a cashier waits for a document with the next customer before him. */
const PATIENCE = 5000;

interface Surroundings {
  sale: Sale;
  restaurant: Restaurant;
  documents: Documents;
  entry: ItemEntry;
  /** Empties the cart and the search box at once. */
  clear: () => void;
  selectTab: (tab: number) => void;
  /** What lies beside the cart: a phone shows one of the two. */
  showPage: (page: 'catalogue' | 'cart') => void;
}

/** The ways away from a cart: home, another tab, or an empty cart. What would be lost is asked about first. */
export class Leaving {
  constructor(private readonly around: Surroundings) {}

  /** "Atras" and the device's back button. */
  readonly home = async (): Promise<void> => {
    if (!(await ask('¿Está seguro de salir de facturación?', '', 'Salir'))) return;
    await this.around.restaurant.beforeEnding('cerrar la mesa', 'Cerrar Mesa');
    router.back({ refresh_home: 1 });
    this.around.sale.cart.tellDoubts();
  };

  /** A tap on a tab. */
  async turnTo(tab: number): Promise<void> {
    const { sale, restaurant, documents, entry, selectTab } = this.around;
    const { cart } = sale;
    // The second tap of a double tap asks nothing again.
    if (dialogs.question) return;
    if (tab === documents.tab && documents.kind) {
      documents.reload();
      return;
    }
    const ends = tab !== PRODUCTS && tab !== TABLES;
    if (ends) {
      if (entry.lookingUp && !(await entry.scansEnd())) return;
      if (cart.isUnsaved && !(await mayLoseLines('cambiar de lista'))) return;
      await restaurant.beforeEnding('cerrar la mesa', 'Cerrar Mesa');
    } else if (cart.loading && documents.kind && !(await this.arrives())) return;
    const leaves = tab === PRODUCTS && documents.kind && cart.origin;
    if (!leaves || (await toCatalogue(sale))) selectTab(tab);
  }

  /** Whoever taps a document, and then goes on to the products, adds them to it. Nobody is held up by a dead line. */
  private async arrives(): Promise<boolean> {
    const { sale, showPage } = this.around;
    await waiting('Obteniendo documento', () =>
      within(
        PATIENCE,
        when(() => !sale.cart.loading),
      ),
    );
    const arrived = !sale.cart.loading;
    showPage(arrived ? 'catalogue' : 'cart');
    if (!arrived)
      toast.warning('¡El documento aún no llega!', 'Espérelo, o toque "Borrar Factura" para vender otra cosa', 6000);
    return arrived;
  }

  /** "Borrar". Only what the kitchen lacks of an open table is asked about. */
  async erase(): Promise<void> {
    const { restaurant, clear } = this.around;
    await restaurant.beforeEnding('limpiar la orden', 'Limpiar Orden');
    clear();
  }
}
