/*
 * Runs the shared scenario of two people changing one record with the repair order editor. Both
 * open the same stored order; one writes a note, the other adds and finishes items, and each adds
 * a photo. `both` says what must remain of the two, and `back` undoes what `mine` did.
 */
import { vi } from 'vitest';
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { type DeviceRepairOrder, deleteDeviceRepairOrder, getDeviceRepairOrder } from '../api/deviceRepair';
import type { Product } from '../api/pos';
import { DeviceOrder } from './DeviceOrder';

vi.mock('../platform/links', () => ({ openAddress: async () => true }));

const bench = testBackend(5);
const COMPANY = 1;

/** One item that is still to be done, and one photo. */
const stored = async () => (await getDeviceRepairOrder(COMPANY)).find(({ title }) => title === 'No carga');

twoPeople(
  bench,
  {
    'device order': form({
      async open() {
        const screen = new DeviceOrder({ order: (await stored()) ?? null, company_index: 0, from: 0 });
        await screen.device.brands.start();
        return screen;
      },
      save: (screen) => screen.addDeviceRepairOrder(),
      mine({ form, photos }) {
        form.set('observation', 'Clave 4711');
        photos.put({ uri: 'file:a', base64: 'iVBORa' });
      },
      // The last photo is the one that `mine` has put there.
      back({ form, photos }) {
        form.set('observation', '');
        photos.activeImage(photos.photos.length - 1);
      },
      theirs({ items, photos }) {
        items.selectProduct(bench.shop.products[1] as Product);
        // Place 0 is the stored item and 1 the one just added; with both done, `is_done` becomes
        // 1.
        for (const place of [0, 1]) items.checkItem(place);
        photos.put({ uri: 'file:b', base64: 'iVBORb' });
      },
      stored,
      both: { observation: 'Clave 4711', is_done: 1, products: [{ is_done: 1 }, { is_done: 1 }], photos: [{}, {}, {}] },
      remove: async () => deleteDeviceRepairOrder(((await stored()) as DeviceRepairOrder).id, COMPANY),
    }),
  },
  'gerencia@tarvelo.cr',
);
