import { type AddressInfo, connect, createServer } from 'node:net';
import { encode } from 'jpeg-js';
import UPNG from 'upng-js';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { encodePaper } from './printingBytes';
import { fetchLogo } from './printingLogo';
import type { Paper } from './printingPaper';

const devices = vi.hoisted(() => ({
  port: 0,
  enabled: true,
  connect: async (): Promise<unknown> => undefined,
  log: [] as string[],
}));

vi.mock('react-native-tcp-socket', () => ({
  default: { createConnection: ({ host }: { host: string }) => connect(devices.port, host) },
}));
vi.mock('react-native-bluetooth-classic', () => ({
  default: {
    isBluetoothEnabled: async () => devices.enabled,
    connectToDevice: () => devices.connect(),
    disconnectFromDevice: async (address: string) => void devices.log.push(`let go ${address}`),
    getBondedDevices: async () => [{ name: 'MPT-II', address: '00:11', id: '00:11' }, { address: '00:22' }],
  },
}));
vi.mock('expo-print', () => ({ printAsync: async () => undefined }));

/** The phone's road, in place of the browser's that a plain import gives here. */
const phone: typeof import('./printing') = await import(new URL('./printing.ts', import.meta.url).href);

const paper = (text: string): Paper => ({ columns: 32, narrow: true, lines: [{ text }] });
const PRINTED = { printed: true, message: '' };

const received: Buffer[] = [];
let open = 0;
let most = 0;
const printer = createServer(async (connection) => {
  open += 1;
  most = Math.max(most, open);
  received.push(Buffer.concat(await connection.toArray()));
  open -= 1;
});

beforeAll(async () => {
  await new Promise<void>((ready) => printer.listen(0, ready));
});
afterAll(() => void printer.close());
beforeEach(() => {
  devices.port = (printer.address() as AddressInfo).port;
  devices.enabled = true;
  devices.log.length = 0;
});
afterEach(() => vi.useRealTimers());

it('sends papers over the network one after the other', async () => {
  const port = { kind: 'network', address: '127.0.0.1' } as const;
  const texts = ['uno', 'dos', 'tres'];
  expect(await Promise.all(texts.map((text) => phone.printPaper(paper(text), port)))).toEqual([
    PRINTED,
    PRINTED,
    PRINTED,
  ]);
  await vi.waitFor(() => expect(received).toEqual(texts.map((text) => Buffer.from(encodePaper(paper(text))))));
  expect(most).toBe(1);
});

it('answers with a reason when there is no printer at the address, and when there is no address', async () => {
  devices.port = 1;
  expect(await phone.printPaper(paper('x'), { kind: 'network', address: '127.0.0.1' })).toEqual({
    printed: false,
    message: 'La impresora 127.0.0.1 no responde. Revise que esté encendida y en la misma red.',
  });
  expect((await phone.printPaper(paper('x'), { kind: 'bluetooth', address: '' })).message).toMatch(
    'no tiene dirección',
  );
});

it('sends papers over Bluetooth and lets the printer go', async () => {
  devices.connect = async () => ({
    write: async (text: string, encoding: BufferEncoding) => {
      devices.log.push(Buffer.from(text, encoding).toString('hex'));
      return true;
    },
  });
  vi.useFakeTimers();
  const printing = phone.printPaper(paper('Ñ'), { kind: 'bluetooth', address: '00:11' });
  await vi.runAllTimersAsync();
  expect(await printing).toEqual(PRINTED);
  expect(devices.log).toEqual([Buffer.from(encodePaper(paper('Ñ'))).toString('hex'), 'let go 00:11']);
});

it('gives a silent Bluetooth printer eight seconds, and lets it go when it answers later', async () => {
  devices.connect = () => new Promise((resolve) => setTimeout(resolve, 20000, {}));
  vi.useFakeTimers();
  const start = Date.now();
  const printing = phone.printPaper(paper('x'), { kind: 'bluetooth', address: '00:11' });
  await vi.advanceTimersToNextTimerAsync();
  expect(await printing).toMatchObject({ printed: false, message: expect.stringContaining('no responde') });
  expect(Date.now() - start).toBe(8000);
  await vi.runAllTimersAsync();
  expect(devices.log).toEqual(['let go 00:11']);
});

it('finds the paired printers, or says that Bluetooth is off', async () => {
  expect(await phone.searchPrinters()).toEqual({ printers: [{ name: 'MPT-II', address: '00:11' }], message: '' });
  devices.enabled = false;
  expect(await phone.searchPrinters()).toEqual({ printers: [], message: expect.stringContaining('apagado') });
});

it('reads logos of both kinds, and does without one that it cannot read', async () => {
  const data = new Uint8Array(8 * 4 * 4).fill(200);
  const png = UPNG.encode([data.buffer], 8, 4, 0);
  const address = (type: string, file: ArrayBuffer | Uint8Array) =>
    `data:image/${type};base64,${Buffer.from(file as Uint8Array).toString('base64')}`;
  expect(await fetchLogo(address('png', png))).toMatchObject({ width: 8, height: 4, data: { 0: 200, length: 128 } });
  const jpeg = encode({ data, width: 8, height: 4 }).data;
  expect(await fetchLogo(address('jpeg', jpeg))).toMatchObject({ width: 8, height: 4, data: { length: 128 } });
  expect(await fetchLogo('data:text/plain,hola')).toBeUndefined();
});
