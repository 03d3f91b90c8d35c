import { whole } from '../api/answers';
import type { Company } from '../api/session';
import { choose, waiting } from '../platform/dialogs';
import { PATIENCE, within } from '../platform/patience';
import { preferences } from '../platform/preferences';
import { store } from './deviceStore';
import { router } from './router';
import { storedCompanies } from './session';

/** Whoever never sold without a connection doesn't wait for the device's store. */
const NOTE = 'unsent_sales';

/** With every sale that waits on this device. */
export const noteUnsentSale = (): void => {
  if (!preferences.get(NOTE)) preferences.set({ [NOTE]: true });
};

interface Unsent {
  company: Company;
  sales: number;
}

/** By company of whoever is signed in. */
async function unsentSales(): Promise<Unsent[]> {
  if (!preferences.get(NOTE)) return [];
  const counts = await store.all<{ company_id: number; sales: number }>(
    'SELECT company_id, count(*) AS sales FROM sales WHERE is_active = 1 AND is_sync = 0 GROUP BY company_id',
  );
  if (counts.length === 0) preferences.remove(NOTE);
  return storedCompanies().flatMap((company) => {
    const found = counts.find(({ company_id }) => company_id === whole(company.id));
    return found ? { company, sales: found.sales } : [];
  });
}

const unsentSalesOf = async ({ id }: Company): Promise<Unsent[]> =>
  ((await waiting('Cargando datos', () => within(PATIENCE, unsentSales()))) ?? []).filter(
    ({ company }) => whole(company.id) === whole(id),
  );

async function openSales(company: Company): Promise<void> {
  const currencies = await store.all<{ id: number; symbol: string | null }>(
    'SELECT c.id, c.symbol FROM company_currency cc JOIN currency c ON c.id = cc.currency_id WHERE cc.company_id = ?',
    [company.id],
  );
  const setting = await store.first<{ is_electronic_billing_enabled: 0 | 1 }>(
    'SELECT is_electronic_billing_enabled FROM setting WHERE company_id = ?',
    [company.id],
  );
  router.open('salesOffline', { company, currencies, setting: setting ?? { is_electronic_billing_enabled: 0 } });
}

/**
 * Tells of the sales that only this device has, also those who may no longer sell without a connection. False when the
 * person goes to send them instead of onward. A register concerns those of its company alone: their cash is in the drawer
 * already, and not yet in what should be there.
 */
export async function passesUnsentSales(onward: string, register?: Company): Promise<boolean> {
  try {
    const unsent = register ? await unsentSalesOf(register) : await unsentSales();
    if (unsent.length === 0) return true;
    const all = unsent.reduce((sum, { sales }) => sum + sales, 0);
    const chosen = await choose(
      all === 1 ? '¡Hay una factura sin sincronizar!' : `¡Hay ${all} facturas sin sincronizar!`,
      'Se hicieron sin conexión en este dispositivo',
      [
        { label: onward, kind: 'cancel' },
        ...unsent.map(({ company, sales }) => ({
          label: unsent.length === 1 ? 'Ver facturas' : `${company.name} (${sales})`,
        })),
      ],
    );
    if (chosen < 1) return true;
    await openSales(unsent[chosen - 1].company);
    return false;
  } catch {
    // A store that can't be read, or that another window has, keeps nobody from going on.
    return true;
  }
}
