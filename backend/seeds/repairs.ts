/*
 * Puts eight device repairs into a shop for one company and hands each to keepRepairBill. The rows
 * of a small table give the texts and the amounts of work and photos, while client, brand, items
 * and signature are picked by position from what the shop already holds. Products, customers and
 * brands must therefore be in the shop before addRepairs runs.
 */
import { brandsOf } from '../brand';
import { keepRepairBill } from '../deviceRepair';
import type { DeviceRepair, Shop } from '../records';

/** Reason, serial number, notes, and what the order has: items, how many of them are done, photos. */
const REPAIRS: [title: string, serial: string, notes: string, items: number, done: number, photos: number][] = [
  ['Pantalla quebrada, el táctil responde solo en la mitad de abajo', '356789104523871', 'Clave 2580.', 2, 1, 3],
  ['No carga', '359201117765430', '', 1, 0, 1],
  ['', 'SN-PF3XK21M', 'Dejó el cargador y un maletín negro. Llamar antes de abrir el disco.', 3, 0, 0],
  ['Se mojó', '353918107702215', 'Se secó 48 horas; enciende, sin sonido.', 0, 0, 2],
  ['Cambio de batería', '356112109034418', '', 2, 2, 2],
  ['Recuperar las fotos del disco', 'WD-WCC7K4NL9E2T', 'Paga por transferencia.', 1, 1, 0],
  ['Se apaga sola después de diez minutos de uso, aun conectada a la corriente', '5CD2391KWX', '', 2, 2, 1],
  ['Puerto USB flojo', '357004108811902', '', 1, 0, 5],
];
/**
 * Photo names take these in order, so a repair can have at most five photos.
 */
const SIDES = ['frente', 'reverso', 'costado', 'pantalla', 'golpe'];
/** A curved line. */
const SIGNATURE =
  'iVBORw0KGgoAAAANSUhEUgAAADwAAAAUCAYAAADRA14pAAAAfElEQVR42u2XSw7AIAhEuf+l6babphKYp0Qmcem8If7QbDQafchfozMjFEIZiGCkCvZmjNQWqwxEMEJBlOftzwMrehVUVbCSURYkG4hgyMyjcwjGcavVuuDIXIKBma3e7FtzEm+qQYwt7aIDnVPYT93COcg48ufjQsboKj33OphoHDZoTAAAAABJRU5ErkJggg==';

/** What lies on the bench and in the drawer: new, begun, ready to be fetched, and some with next to nothing said. */
export function addRepairs(shop: Shop, company_id: number): void {
  const products = shop.products.filter((product) => product.company_id === company_id);
  // Index 7 is the highest one used, so a company needs eight services; a missing one would fail
  // when its cabys is read.
  const services = products.filter(({ is_service }) => is_service === 1);
  const parts = products.filter(({ is_service }) => is_service === 0);
  const brands = brandsOf(shop).filter((brand) => brand.company_id === company_id);
  // Clients are taken at 7, 12, 17 and so on up to 42, so the company needs at least 43 customers.
  const clients = shop.customers.filter((client) => client.company_id === company_id);
  REPAIRS.forEach(([title, serial_number, observation, items, done, photos], position) => {
    // Every fourth repair names no brand. A company without brands also ends here with undefined,
    // and both ids are then stored as null.
    const brand = position % 4 === 3 ? undefined : brands[position % brands.length];
    // Items are a service, then up to two parts, cut to the number in the table, and the first
    // "done" rows are marked as finished. The repair itself is done only when it has items and all
    // are finished: 2 of 2 is done, 1 of 2 is not, and neither is 0 of 0.
    const repair: DeviceRepair = {
      id: shop.nextId(),
      company_id,
      title,
      client_id: clients[7 + position * 5].id,
      responsable_id: company_id === 1 ? 1 + (position % 3) : 4,
      device_brand_id: brand?.id ?? null,
      device_model_id: brand?.models[position % 3]?.id ?? null,
      serial_number,
      observation,
      products: [services[position], parts[position], parts[position + 3]].slice(0, items).map((product, row) => ({
        ...product,
        quantity: row === 2 ? 2 : 1,
        observation: row === 0 && done ? 'Probado después de la reparación.' : '',
        is_done: row < done ? 1 : 0,
        cabys_code: product.cabys?.code ?? '',
      })),
      photos: Array.from({ length: photos }, (_, number) => `${SIDES[number]}-${position}.png`),
      is_done: items > 0 && done === items ? 1 : 0,
      customer_sign: position % 3 === 1 ? '' : SIGNATURE,
    };
    shop.repairs.push(repair);
    keepRepairBill(shop, repair);
  });
}
