/*
 * Replaces a shop's installation orders with a generated list whose fields are computed from the
 * order's position. The clock and shop.nextId are read from outside, so the mix of plans, order
 * types and equipment stays the same while the dates move with today. An order copies the name and
 * flags of a plan, and those flags decide which device numbers it carries.
 */
import type { InstallationPlan } from '../../src/api/installation';
import type { Shop, StoredInstallationOrder } from '../records';
import { stamp } from '../saleRecord';

export const PLANS: InstallationPlan[] = [
  { nombre: 'TV Básico', is_internet: 0, is_lfi: 0 },
  { nombre: 'TV Familiar HD', is_internet: 0, is_lfi: 0 },
  { nombre: 'TV Familiar HD + Internet 10 Mbps', is_internet: 1, is_lfi: 0 },
  { nombre: 'Internet Hogar 25 Mbps', is_internet: 1, is_lfi: 0 },
  { nombre: 'Internet Rural LFI', is_internet: 0, is_lfi: 1 },
  { nombre: 'Combo Total: TV Premium, Internet 25 Mbps y LFI de respaldo', is_internet: 1, is_lfi: 1 },
];

const TYPES = ['Instalación', 'Instalación', 'Reparación', 'Cambio de plan', 'Adición de equipos'];
/**
 * One name stands twice, so the turn by position gives him 65 of the 130 orders.
 */
const TECHNICIANS = ['Esteban Núñez Araya', 'Rándall Cordero Fallas', 'Esteban Núñez Araya', 'Yendry Solís Mata'];
const ORDERS = 130;
const HOUR = 60 * 60 * 1000;

/** Two months of work on roofs, the latest first: more than one page of a month for one technician. */
export function addInstallations(shop: Shop): void {
  // Steps of 11 hours over 130 orders reach back 1,419 hours, about 59 days.
  shop.installations = Array.from({ length: ORDERS }, (_, position): StoredInstallationOrder => {
    // Five and six share no factor, so the walk meets all six plans (0, 5, 4, 3, 2, 1) before it
    // repeats. With five plans it would stay on the first.
    const plan = PLANS[(position * 5) % PLANS.length];
    const quantity = position % 5;
    // Gives four places whatever the quantity: 2 makes two serials and two empty strings. The step
    // of 37 per order exceeds the four places, so no serial comes back in another order.
    const serials = (letters: string) =>
      Array.from({ length: 4 }, (_box, place) =>
        place < quantity ? `${letters}${70_415_000 + position * 37 + place}` : '',
      );
    // A flag of 0 gives an empty string. The sums stay below Number.MAX_SAFE_INTEGER, so their
    // digits print exactly.
    const device = (has: unknown, serial: number) => (has ? String(serial + position * 7919) : '');
    const photos = ['Antena', 'Antena', 'Fachada', 'Orden', 'Lnb', 'Cableado', 'Calidad y potencia', 'Coordenada'];
    return {
      id: shop.nextId(),
      created: stamp(new Date(Date.now() - position * 11 * HOUR)),
      created_by: TECHNICIANS[position % TECHNICIANS.length],
      order_number: `OT-${48_210 - position}`,
      customer_identification: `${1 + (position % 7)}0${String(4_512_377 + position * 40_961).slice(0, 7)}`,
      order_type: TYPES[position % TYPES.length],
      quantity,
      package_name: plan.nombre,
      is_internet: plan.is_internet,
      stb: serials('STB'),
      smartcard: serials('SC'),
      imei_internet: device(plan.is_internet, 356_789_104_523_871),
      sim_imei_internet: device(plan.is_internet, 8_950_603_112_204),
      lfi_internet: device(plan.is_lfi, 861_230_047_711_902),
      sim_lfi_internet: device(plan.is_lfi, 8_950_604_550_118),
      eltel: position % 2,
      kuband: 1,
      simple: position % 3 ? 0 : 1,
      doble: position % 3 ? 1 : 0,
      cable: 15 + (position % 6) * 5,
      conectores: 2 + quantity * 2,
      grapas: 20,
      multiswitch: quantity > 2 ? 1 : 0,
      photos: [...photos, ...(quantity ? ['Inventario', 'Inventario'] : [])].map((category, place) => ({
        category,
        photo_url: `${category.replaceAll(' ', '-')}-${position}-${place}.png`,
      })),
    };
  });
}
