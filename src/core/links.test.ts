/*
 * Replaces the device's openAddress with a spy and compares the links that reach it, with values
 * holding signs that have a meaning in a link.
 */
import { expect, test, vi } from 'vitest';
import * as device from '../platform/links';
import { call, sendWhatsappMessage, writeEmail } from './links';

test('no value of a link cuts it short or adds to it', () => {
  const open = vi.spyOn(device, 'openAddress').mockResolvedValue(true);
  sendWhatsappMessage('506 8888', 'Order #12 & más');
  call('+506 8888');
  writeEmail('ana@correo.cr?cc=otro@correo.cr', 'Order #12');
  // Only the first `@` stays bare; the second is encoded with the rest.
  expect(open.mock.calls.flat()).toEqual([
    'whatsapp://send?text=Order%20%2312%20%26%20m%C3%A1s&phone=506%208888',
    'tel:+506%208888',
    'mailto:ana@correo.cr%3Fcc%3Dotro%40correo.cr?subject=Order%20%2312&body=Order%20%2312',
  ]);
  open.mockRestore();
});
