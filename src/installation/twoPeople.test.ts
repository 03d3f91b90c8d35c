/*
 * Runs the shared scenario of two people who edit the same record, here with installation orders.
 * Both change the serial list, but at different places, and each changes a consumable of their
 * own; one also adds a photo. The expected result holds all of these, so a save that overwrote
 * whole lists would fail.
 */
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { AppConfig } from '../core/config';
import { WorkOrder } from './WorkOrder';

const bench = testBackend();
const order = () => bench.shop.installations.find(({ order_number }) => order_number === 'OT-1');

twoPeople(
  bench,
  {
    installation: form({
      async open() {
        AppConfig.INSTALLATION_SERVICE = `${bench.url}/`;
        const [found] = bench.shop.installations.filter(({ quantity }) => quantity === 2);
        // Gives the order a number by which `order` finds it again after the saves.
        found.order_number = 'OT-1';
        const screen = new WorkOrder(found.id);
        await screen.loading.start();
        return screen;
      },
      save: (screen) => screen.addOrder(),
      mine(screen) {
        screen.setSerial('stb', 0, 'STB-NUEVO');
        screen.form.set('grapas', '7 cajas');
      },
      theirs(screen) {
        screen.setSerial('stb', 1, 'STB-OTRO');
        screen.form.set('cable', '25');
        screen.putPhoto('inventory', 7, { uri: 'file:b', base64: 'iVBORb' });
      },
      // The photos are reduced to their count, as their stored names are not known beforehand.
      stored: () => ({
        ...order(),
        photos: order()?.photos.filter(({ category }) => category === 'Inventario').length,
      }),
      // Two were there.
      both: { stb: ['STB-NUEVO', 'STB-OTRO', '', ''], cable: 25, grapas: 7, photos: 3 },
      remove: () => bench.shop.installations.splice(0),
    }),
  },
  'instalaciones@tarvelo.cr',
);
