import { type AddressInfo, connect, createServer, type Server, Socket } from 'node:net';
import { encode } from 'jpeg-js';
import UPNG from 'upng-js';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { encodePaper } from './printing/bytes';
import { fetchLogo } from './printing/logo';
import type { Paper } from './printing/paper';

/**
 * Made with `vi.hoisted` because the mocks below are moved above the imports and need it there.
 */
const devices = vi.hoisted(() => ({
  port: 0,
  /** How many times Bluetooth is asked until it says that it is on. */
  enabledAfter: 0,
  connect: async (): Promise<unknown> => undefined,
  log: [] as string[],
}));

vi.mock('react-native-tcp-socket', () => ({
  default: {
    // Without a port the socket is never told to connect, so it stays silent like a printer that
    // is off.
    createConnection: ({ host }: { host: string }) => (devices.port ? connect(devices.port, host) : new Socket()),
  },
}));
vi.mock('react-native-bluetooth-classic', () => ({
  default: {
    // Counts down with each question: 3 gives three times no and then yes, while infinity never
    // gets lower and stays at no.
    isBluetoothEnabled: async () => devices.enabledAfter-- <= 0,
    connectToDevice: () => devices.connect(),
    disconnectFromDevice: async (address: string) => void devices.log.push(`let go ${address}`),
    getBondedDevices: async () => [{ name: 'MPT-II', address: '00:11', id: '00:11' }, { address: '00:22' }],
  },
}));
/** The device's own way with pictures. */
const shrunk = vi.fn();
vi.mock('expo-image-manipulator', () => ({
  SaveFormat: { PNG: 'png' },
  ImageManipulator: {
    manipulate: (address: string) => ({
      resize: ({ width }: { width: number }) => ({
        renderAsync: async () => ({ saveAsync: async () => ({ base64: shrunk(address, width) }) }),
      }),
    }),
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
/** A cheap printer, which answers no question. */
const printer = createServer(async (connection) => {
  open += 1;
  most = Math.max(most, open);
  // The bytes are complete only when the sender has ended the connection, so a paper is recorded
  // then and not before.
  received.push(Buffer.concat(await connection.toArray()));
  open -= 1;
});
/** Tells its state whenever it is asked: first about the paper, then whether it is ready. */
const states: number[] = [];
const talkingPrinter = createServer((connection) => {
  const parts: Buffer[] = [];
  connection.on('data', (part) => {
    parts.push(part);
    // A question may arrive in one piece with the paper before it, so only the end of the piece is
    // looked at.
    if (part.length > 2 && part.at(-3) === 0x10 && part.at(-2) === 0x04)
      connection.write(Uint8Array.of(states.shift() ?? 0));
  });
  connection.on('close', () => received.push(Buffer.concat(parts)));
});
/** Takes the connection although it is busy. */
const busyPrinter = createServer((connection) => connection.destroy());

/**
 * Port 0 lets the system choose a free one, which `portOf` reads once the server listens.
 */
const listen = (server: Server) => new Promise<void>((ready) => server.listen(0, ready));
const portOf = (server: Server) => (server.address() as AddressInfo).port;

beforeAll(() => Promise.all([printer, talkingPrinter, busyPrinter].map(listen)));
afterAll(() => [printer, talkingPrinter, busyPrinter].forEach((server) => void server.close()));
beforeEach(() => {
  devices.port = portOf(printer);
  devices.enabledAfter = 0;
  devices.log.length = 0;
  received.length = 0;
});
afterEach(() => vi.useRealTimers());

it('sends papers over the network one after the other', async () => {
  const texts = ['uno', 'dos', 'tres'];
  expect(await Promise.all(texts.map((text) => phone.printPaper(paper(text), network)))).toEqual([
    PRINTED,
    PRINTED,
    PRINTED,
  ]);
  // The question about the paper goes ahead of each paper. This printer leaves it unanswered, and
  // the paper is sent and counts as printed all the same.
  const question = [0x10, 0x04, 4];
  await vi.waitFor(() =>
    expect(received).toEqual(texts.map((text) => Buffer.from([...question, ...encodePaper(paper(text))]))),
  );
  // The three were asked for at once, yet no two connections were open together.
  expect(most).toBe(1);
});

/**
 * The test above may use this although it stands below: its body runs only after the whole module
 * has been evaluated.
 */
const network = { kind: 'network', address: '127.0.0.1' } as const;

/**
 * Paper that is low adds 0x0c to the ready state, and paper that is out adds 0x60 to that. Being
 * offline adds 0x08, a bit that low paper sets too, so an answer has a meaning only together with
 * its question.
 */
const READY = 0x12;
const PAPER_LOW = 0x1e;
const PAPER_OUT = 0x7e;
const OFFLINE = 0x1a;

// The answers stand in the order of the questions: paper and readiness before printing, then both
// again after it. A row with fewer ends where the printer is given up; in the last one the paper
// had already been sent.
it.each([
  ['is ready', [READY, READY, READY, READY], '', true],
  ['is ready and low on paper', [PAPER_LOW, READY, PAPER_LOW, READY], '', true],
  ['has no paper', [PAPER_OUT], 'no tiene papel', false],
  ['is offline', [READY, OFFLINE], 'no está lista', false],
  ['runs out of paper on the way', [READY, READY, PAPER_OUT], 'se detuvo', true],
])('believes a printer that says that it %s', async (_, answers, message, sent) => {
  devices.port = portOf(talkingPrinter);
  states.splice(0, states.length, ...answers);
  const result = await phone.printPaper(paper('x'), network);
  expect(result).toEqual({ printed: message === '', message: message && expect.stringContaining(message) });
  // Answers left over would mean that fewer questions were asked than the row expects.
  expect(states).toEqual([]);
  await vi.waitFor(() => expect(received).toHaveLength(1));
  expect(received[0].includes(Buffer.from(encodePaper(paper('x'))))).toBe(sent);
});

// The ports are functions because the table is built before `beforeAll` has given the servers
// theirs.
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
  // The clock is faked too, so the difference is exactly the time that the timers were set for.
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
  // Long enough to be cut into several writes, which joined must give the same bytes again.
  const long = paper('Ñ'.repeat(2000));
  const printing = phone.printPaper(long, { kind: 'bluetooth', address: '00:11' });
  await vi.runAllTimersAsync();
  expect(await printing).toEqual(PRINTED);
  expect(devices.log.pop()).toBe('let go 00:11');
  expect(devices.log.length).toBeGreaterThan(2);
  expect(devices.log.join('')).toBe(Buffer.from(encodePaper(long)).toString('hex'));
});

it.each([
  ['eight seconds', '00:11', 8000],
  ['a minute to be paired', '00:33', 60000],
])('gives a silent Bluetooth printer %s, and lets it go when it answers later', async (_, address, patience) => {
  // The answer comes after 90 seconds, later than both limits, so the connection arrives when
  // nobody waits for it any more.
  devices.connect = () => new Promise((resolve) => setTimeout(resolve, 90000, {}));
  vi.useFakeTimers();
  const start = Date.now();
  const printing = phone.printPaper(paper('x'), { kind: 'bluetooth', address });
  // Goes only as far as the first timer due, which has to be the limit and not the late answer.
  await vi.advanceTimersToNextTimerAsync();
  expect(await printing).toMatchObject({ printed: false, message: expect.stringContaining('no responde') });
  expect(Date.now() - start).toBe(patience);
  await vi.runAllTimersAsync();
  expect(devices.log).toEqual([`let go ${address}`]);
});

it('finds the paired printers, or says that Bluetooth is off', async () => {
  vi.useFakeTimers();
  const search = async () => {
    const searching = phone.searchPrinters();
    await vi.runAllTimersAsync();
    return searching;
  };
  const found = { printers: [{ name: 'MPT-II', address: '00:11' }], message: '' };
  // The second paired device has no name and is left out.
  expect(await search()).toEqual(found);
  // A phone that has just started the app takes a moment to know.
  devices.enabledAfter = 3;
  expect(await search()).toEqual(found);
  // The search must give up by itself here, or the timers would never run out.
  devices.enabledAfter = Number.POSITIVE_INFINITY;
  expect(await search()).toEqual({ printers: [], message: expect.stringContaining('apagado') });
});

it('reads logos, leaves large and rare ones to the device, and does without what is no picture', async () => {
  const address = (type: string, file: ArrayBuffer | Uint8Array) =>
    `data:image/${type};base64,${Buffer.from(file as Uint8Array).toString('base64')}`;
  const png = (width: number, height: number) =>
    UPNG.encode([new Uint8Array(width * height * 4).fill(200).buffer], width, height, 0);
  const jpeg = (width: number, height: number) =>
    encode({ data: new Uint8Array(width * height * 4), width, height }).data;
  // 8 by 4 dots of four bytes each make 128.
  const small = { width: 8, height: 4, data: { length: 128 } };
  expect(await fetchLogo(address('png', png(8, 4)))).toMatchObject({ ...small, data: { 0: 200 } });
  expect(await fetchLogo(address('jpeg', jpeg(8, 4)))).toMatchObject(small);
  expect(shrunk).not.toHaveBeenCalled();

  shrunk.mockReturnValue(Buffer.from(png(8, 4)).toString('base64'));
  const others = [address('png', png(2000, 600)), address('jpeg', jpeg(1600, 1200)), 'data:image/webp,RIFF'];
  for (const other of others) expect(await fetchLogo(other)).toMatchObject(small);
  // Each went to the device with its whole address and a width of 400: two for their size, the
  // last for its format.
  expect(shrunk.mock.calls).toEqual(others.map((other) => [other, 400]));

  shrunk.mockImplementation(() => {
    throw new Error('no picture');
  });
  expect(await fetchLogo('data:text/plain,hola')).toBeUndefined();
});
