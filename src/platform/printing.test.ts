import { type AddressInfo, connect, createServer, type Server, Socket } from 'node:net';
import { encode } from 'jpeg-js';
import UPNG from 'upng-js';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { encodePaper } from './printing/bytes';
import { fetchLogo } from './printing/logo';
import type { Paper } from './printing/paper';

const devices = vi.hoisted(() => ({
  port: 0,
  enabled: true,
  connect: async (): Promise<unknown> => undefined,
  log: [] as string[],
}));

vi.mock('react-native-tcp-socket', () => ({
  default: {
    createConnection: ({ host }: { host: string }) => (devices.port ? connect(devices.port, host) : new Socket()),
  },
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
/** Takes the connection although it is busy. */
const busyPrinter = createServer((connection) => connection.destroy());

const listen = (server: Server) => new Promise<void>((ready) => server.listen(0, ready));
const portOf = (server: Server) => (server.address() as AddressInfo).port;

beforeAll(() => Promise.all([printer, busyPrinter].map(listen)));
afterAll(() => [printer, busyPrinter].forEach((server) => void server.close()));
beforeEach(() => {
  devices.port = portOf(printer);
  devices.enabled = true;
  devices.log.length = 0;
});
afterEach(() => vi.useRealTimers());

it('sends papers over the network one after the other', async () => {
  const texts = ['uno', 'dos', 'tres'];
  expect(await Promise.all(texts.map((text) => phone.printPaper(paper(text), network)))).toEqual([
    PRINTED,
    PRINTED,
    PRINTED,
  ]);
  await vi.waitFor(() => expect(received).toEqual(texts.map((text) => Buffer.from(encodePaper(paper(text))))));
  expect(most).toBe(1);
});

const network = { kind: 'network', address: '127.0.0.1' } as const;

it.each([
  ['refuses the connection', () => 1],
  ['is busy and hangs up', () => portOf(busyPrinter)],
])('says so when the printer %s', async (_, port) => {
  devices.port = port();
  expect(await phone.printPaper(paper('x'), network)).toEqual({
    printed: false,
    message: 'La impresora 127.0.0.1 no responde. Revise que esté encendida y en la misma red.',
  });
});

it('waits five seconds for a network printer that is off', async () => {
  devices.port = 0;
  vi.useFakeTimers();
  const start = Date.now();
  const printing = phone.printPaper(paper('x'), network);
  await vi.runAllTimersAsync();
  expect(await printing).toMatchObject({ printed: false });
  expect(Date.now() - start).toBe(5000);
});

it('says that a printer has no address', async () => {
  const { message } = await phone.printPaper(paper('x'), { kind: 'bluetooth', address: '' });
  expect(message).toMatch('no tiene dirección');
});

it('sends papers over Bluetooth and lets the printer go', async () => {
  devices.connect = async () => ({
    write: async (text: string, encoding: BufferEncoding) => {
      devices.log.push(Buffer.from(text, encoding).toString('hex'));
      return true;
    },
  });
  vi.useFakeTimers();
  const long = paper('Ñ'.repeat(2000));
  const printing = phone.printPaper(long, { kind: 'bluetooth', address: '00:11' });
  await vi.runAllTimersAsync();
  expect(await printing).toEqual(PRINTED);
  expect(devices.log.pop()).toBe('let go 00:11');
  expect(devices.log.length).toBeGreaterThan(2);
  expect(devices.log.join('')).toBe(Buffer.from(encodePaper(long)).toString('hex'));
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
  const photograph = encode({ data: new Uint8Array(1600 * 1200 * 4), width: 1600, height: 1200 }).data;
  expect(await fetchLogo(address('jpeg', photograph))).toBeUndefined();
});
