/*
 * Works out from the edition and the rights which tabs the point of sale shows and what the large
 * button of the cart does. Both functions read edition and rights anew at each call and keep no
 * state, so a change shows at the next call. They meet in the tab ids: `payButton` compares the
 * tab it is given with `TABLES`, the id that `posTabs` hands out for the tables.
 */
import { CONSULTATIONS, PRODUCTS, REPAIRS, TABLES, TAKE_AWAY } from '../api/codes';
import type { Badges, DocumentLists } from '../api/pos';
import { AppConfig, Edition } from '../core/config';
import { getPermission } from '../core/session';
import type { IconName } from '../ui/Icon';

export { CONSULTATIONS, PRODUCTS, REPAIRS, TABLES, TAKE_AWAY };

/**
 * `badge` and `list` name keys in what the server data is typed as; the products tab has neither.
 */
export interface PosTab {
  id: number;
  title: string;
  icon: IconName;
  badge?: keyof Badges;
  /** The list that the refresh brings for this tab. */
  list?: keyof DocumentLists;
}

/** The tabs that edition and rights allow, in the order of the bar. */
export function posTabs(): PosTab[] {
  const edition = AppConfig.COMPANY_TYPE_ID;
  const restaurant = edition === Edition.RESTAURANT;
  // A condition that fails leaves false in its place, so the entries keep their order whatever
  // drops out. Products and proformas depend on a right alone, repairs and workshop orders on the
  // edition alone, the rest on both.
  const tabs: (PosTab | false)[] = [
    getPermission('seepossale') && {
      id: PRODUCTS,
      title: restaurant ? 'Productos' : 'Productos y Servicios',
      icon: restaurant ? 'silverware-fork-knife' : 'shopping-outline',
    },
    [Edition.SHOP, Edition.HARDWARE_STORE].includes(edition) &&
      getPermission('possalepayment') && {
        id: 2,
        title: 'Ordenes',
        icon: 'clipboard-text-outline',
        badge: 'orders_badge',
        list: 'orders',
      },
    edition === Edition.REPAIR_SHOP && {
      id: REPAIRS,
      title: 'Reparaciones',
      icon: 'tools',
      badge: 'device_repair_badge',
      list: 'device_repair_orders',
    },
    restaurant &&
      getPermission('addrestorder') && {
        id: TABLES,
        title: 'Mesas',
        icon: 'table-furniture',
        badge: 'tables_badge',
        list: 'tables',
      },
    restaurant &&
      getPermission('addrestorder') && {
        id: TAKE_AWAY,
        title: 'Llevar',
        icon: 'food-takeout-box-outline',
        badge: 'take_away_badge',
        list: 'take_away',
      },
    edition === Edition.DOCTOR &&
      getPermission('seereservation') && {
        id: CONSULTATIONS,
        title: 'Consultas',
        icon: 'folder-account-outline',
        badge: 'consultation_badge',
        list: 'consultations',
      },
    [Edition.WORKSHOP, Edition.CAR_WASH].includes(edition) && {
      id: 8,
      title: 'Ordenes de taller',
      icon: 'car-wrench',
      badge: 'repair_order_badge',
      list: 'repair_orders',
    },
    getPermission('addproform') && {
      id: 6,
      title: 'Proformas',
      icon: 'file-document-edit-outline',
      badge: 'proforms_badge',
      list: 'proforms',
    },
  ];
  // The strict comparison also narrows the type, which lets the result pass as `PosTab[]` without
  // a cast.
  return tabs.filter((tab) => tab !== false);
}

/** What the large button of the cart does. */
export type PayMode = 'pay' | 'table' | 'order';

interface PayButton {
  /**
   * Both table titles carry 'table', so the mode alone does not tell whether a table is already
   * chosen.
   */
  mode: PayMode;
  title: string;
  icon: IconName;
}

/** Who may charge charges; who may not hands the cart on, or has no button at all. */
export function payButton(tab: number, tableName: string | undefined): PayButton | null {
  const edition = AppConfig.COMPANY_TYPE_ID;
  // Asked before anything else, so the right to charge wins in a restaurant too, even with a table
  // chosen.
  if (getPermission('possalepayment')) return { mode: 'pay', title: 'Facturar', icon: 'receipt-text-outline' };
  if ([Edition.SHOP, Edition.HARDWARE_STORE].includes(edition) && getPermission('possendsale')) {
    return { mode: 'order', title: 'Enviar a caja', icon: 'share' };
  }
  // From here on only a restaurant is left; with 'possendsale' alone it gets no button.
  if (edition !== Edition.RESTAURANT || !getPermission('addrestorder')) return null;
  if (tableName === undefined) return { mode: 'table', title: 'Asignar Mesa', icon: 'room-service-outline' };
  // With 'Mesa 4' chosen, the tables tab offers to assign the products to it, and the products tab
  // has no button.
  if (tab !== TABLES) return null;
  return { mode: 'table', title: `Asignar Productos a (${tableName})`, icon: 'room-service-outline' };
}
