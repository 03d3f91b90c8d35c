/*
 * Works out which menu entries the current user gets, from permissions, the edition, the company's
 * settings and the state of the sale. menuActions returns rows that name an action for the caller
 * to carry out; menuSections returns grouped rows that name a scene and its inputs. Both write an
 * entry as a condition followed by the row, so a refused one is false and is dropped by allowed,
 * and the order in the source is the order of the result. Permissions are asked again on each
 * call.
 */
import { isSet } from '../api/answers';
import type { CompanySetting } from '../api/pos';
import { AppConfig, Edition } from '../core/config';
import type { Way } from '../core/scenes';
import { getPermission } from '../core/session';
import { sold } from '../sale/sold';
import type { IconName } from '../ui/Icon';
import { TABLES } from './tabs';

/**
 * Two rows share 'table', so the caller can't tell from the action alone whether a table is open.
 */
export type MenuAction = 'customer' | 'quickItem' | 'takeAway' | 'proforma' | 'table' | 'split' | 'order' | 'register';

interface Row {
  title: string;
  note: string;
  icon: IconName;
}

interface ActionRow extends Row {
  action: MenuAction;
}

type SceneRow = Row & Way;

export interface MenuSection {
  title: string;
  icon: IconName;
  rows: SceneRow[];
}

interface Situation {
  setting: CompanySetting;
  /**
   * Only compared with TABLES, to leave out "Asignar mesa" on that tab.
   */
  tab: number;
  /** Name of the open table, if one is open. */
  table?: string;
  /**
   * Changes the wording from create to update; the action stays 'proforma' in both cases.
   */
  proforma: boolean;
}

/** What can be done with the cart, besides what stands on the screen itself. */
export function menuActions({ setting, tab, table, proforma }: Situation): ActionRow[] {
  const edition = AppConfig.COMPANY_TYPE_ID;
  const restaurant = edition === Edition.RESTAURANT;
  // Outside the restaurant edition this is false whatever the permission says, which removes both
  // table rows.
  const waiter = restaurant && getPermission('addrestorder');
  // The two table rows exclude each other: one needs table to be undefined, the other a name. On
  // the TABLES tab with no table open neither appears. Conditions must yield a real boolean,
  // because allowed removes nothing but false.
  const rows: (ActionRow | false)[] = [
    getPermission('seecustomer') && {
      action: 'customer',
      title: 'Seleccionar cliente',
      note: 'Agrega un cliente a la factura',
      icon: 'account-plus-outline',
    },
    isSet(setting.allow_quick_product_pos) && {
      action: 'quickItem',
      title: 'Agregar ítem',
      note: 'Agrega un ítem a la factura que no pertenezca al inventario',
      icon: restaurant
        ? 'silverware-fork-knife'
        : edition === Edition.ONLINE_INVOICING
          ? 'briefcase-outline'
          : 'package-variant-plus',
    },
    restaurant && {
      action: 'takeAway',
      title: 'Orden para llevar',
      note: 'Crea una orden para llevar',
      icon: 'food-takeout-box-outline',
    },
    getPermission('addproform') && {
      action: 'proforma',
      title: proforma ? 'Actualizar proforma' : 'Crear proforma',
      note: `${proforma ? 'Actualiza la' : 'Crea una'} proforma con los ${sold()}s agregados a la factura`,
      icon: 'file-document-edit-outline',
    },
    waiter &&
      tab !== TABLES &&
      table === undefined && {
        action: 'table',
        title: 'Asignar mesa',
        note: 'Asignar los productos seleccionados a una mesa',
        icon: 'table-furniture',
      },
    waiter &&
      table !== undefined && {
        action: 'table',
        title: `Asignar Productos a ${table}`,
        note: `Asignar los productos seleccionados a ${table}`,
        icon: 'table-furniture',
      },
    restaurant &&
      getPermission('possalepayment') && {
        action: 'split',
        title: 'Dividir cuenta por producto',
        note: 'Divide la cuenta por los productos consumidos por cliente',
        icon: 'call-split',
      },
    ![Edition.DOCTOR, Edition.RESTAURANT, Edition.ONLINE_INVOICING].includes(edition) &&
      getPermission('possendsale') && {
        action: 'order',
        title: 'Enviar a caja',
        note: 'Envia los productos agregados a facturar a caja',
        icon: 'share',
      },
    getPermission('seecash') && {
      action: 'register',
      title: 'Abrir/Cerrar caja',
      note: 'Abrir o cerrar caja',
      icon: 'cash-register',
    },
  ];
  return allowed(rows);
}

/** "Opciones avanzadas": the forms behind what is sold. A section can be shown without a single row. */
export function menuSections(company_index: number): MenuSection[] {
  const edition = AppConfig.COMPANY_TYPE_ID;
  // One of the slugs is enough. some also hands getPermission an index and the array, so that
  // function must go on ignoring further arguments.
  const holds = (...slugs: string[]) => slugs.some(getPermission);
  // A section's condition is wider than those of its rows. With 'configmodifier' alone,
  // "Productos" is returned with empty rows, since none of them asks for that permission.
  const sections: (MenuSection | false)[] = [
    holds('seeproduct', 'seecategory', 'viewproductpricelist', 'configmodifier') && {
      title: 'Productos',
      icon: 'package-variant-closed',
      rows: allowed([
        getPermission('seecategory') && {
          title: 'Agregar Categorías',
          note: 'Agregar categorías para la facturación',
          icon: 'shape-outline',
          scene: 'category',
          // A function, so the inputs are made when the scene is opened and each call gives a new
          // object.
          inputs: () => ({ from: 1, company_index }),
        },
        getPermission('seeproduct') && {
          title: 'Agregar Producto',
          note: 'Agregar producto al inventario para ser facturado',
          icon:
            edition === Edition.DOCTOR
              ? 'pill'
              : edition === Edition.RESTAURANT
                ? 'silverware-fork-knife'
                : 'package-variant-closed',
          scene: 'addProduct',
          inputs: () => ({ company_index, product: null, service: 0 }),
        },
        getPermission('seeproduct') && {
          title: 'Agregar Servicio',
          note: 'Agregar Servicios al inventario para ser facturado',
          icon: edition === Edition.DOCTOR ? 'account-heart-outline' : 'briefcase-outline',
          scene: 'addProduct',
          // Same scene and permission as the product row above; service: 1 instead of 0 is what
          // tells the two apart.
          inputs: () => ({ company_index, product: null, service: 1 }),
        },
      ]),
    },
    holds('seecontrolpanel', 'seecash', 'configprinter') && {
      title: 'Configuración',
      icon: 'cog-outline',
      rows: allowed([
        getPermission('seecontrolpanel') && {
          title: 'Panel de control',
          note: 'Configuraciones para la facturación',
          icon: 'tune',
          scene: 'setting',
          inputs: () => ({ from: 1, company_index }),
        },
        getPermission('seecash') &&
          edition !== Edition.ONLINE_INVOICING && {
            title: 'Cajas',
            note: 'Configuración de las cajas',
            icon: 'cash-register',
            scene: 'cash',
            inputs: () => ({ company_index }),
          },
        getPermission('configprinter') && {
          title: 'Configurar impresoras',
          note: 'Configuración de impresoras de bluetooth o ethernet',
          icon: 'printer-outline',
          scene: 'printer',
          inputs: () => ({ from: 1, company_index }),
        },
      ]),
    },
  ];
  // Tests the sections themselves, not their rows, so a section with an empty list stays.
  return allowed(sections);
}

/**
 * Compares with false instead of testing for truthiness, which lets the type guard narrow the
 * result to Entry. Being a const, it exists only once the module has loaded, so neither menu
 * function may be called during loading.
 */
const allowed = <Entry extends object>(entries: (Entry | false)[]): Entry[] =>
  entries.filter((entry): entry is Entry => entry !== false);
