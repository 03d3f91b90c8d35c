import TcpSocket from 'react-native-tcp-socket';

/** Receipt printers take raw bytes here. */
const PORT = 9100;

// Milliseconds.
/** A printer in the house answers at once; one that is off never does. */
const CONNECTING = 5000;
/** Printers that tell their state tell it at once; cheap ones never do. */
const ANSWERING = 500;
/** Without paper a printer takes no more bytes than its memory holds. */
const WRITING = 10000;
/** A busy printer takes the connection too, and hangs up at once. */
const HANGING_UP = 300;
/** Some printers keep the connection open until they have printed. */
const CLOSING = 1000;

/** What a printer answers at any time, also when it stands still, and the bits of its answer that mean trouble. */
const PAPER = { question: [0x10, 0x04, 4], trouble: 0x60 };
const READINESS = { question: [0x10, 0x04, 1], trouble: 0x08 };
/** Bits that every answer has, and those that none has. */
const isAnswer = (byte: number) => (byte & 0x93) === 0x12;

/** Empty when the printer took the bytes, else what to tell the person. */
export async function sendOverNetwork(host: string, bytes: Uint8Array): Promise<string> {
  const silence = `La impresora ${host} no responde. Revise que esté encendida y en la misma red.`;
  const printer = new Connection(host);
  if (!(await printer.open())) return silence;
  try {
    const before = await stateOf(printer, ANSWERING);
    if (before === 'no paper') return `La impresora ${host} no tiene papel. Coloque un rollo e intente nuevamente.`;
    if (before === 'not ready') return `La impresora ${host} no está lista. Revise que esté bien cerrada y en línea.`;
    if (!(await printer.write(bytes))) return silence;
    if (before === 'silent') return (await printer.stays(HANGING_UP)) ? '' : silence;
    // Until here the bytes may only have left the phone. A printer that answers after them has them all.
    const after = await stateOf(printer, WRITING + bytes.length);
    return after === 'ready' ? '' : `La impresora ${host} se detuvo. Revise el papel y lo impreso antes de repetir.`;
  } finally {
    await printer.close();
  }
}

async function stateOf(printer: Connection, patience: number) {
  const paper = await printer.ask(PAPER, patience);
  if (paper === undefined) return 'silent';
  if (paper) return 'no paper';
  return (await printer.ask(READINESS, patience)) ? 'not ready' : 'ready';
}

class Connection {
  private readonly socket: ReturnType<typeof TcpSocket.createConnection>;
  private closed = false;
  /** Ends what is being waited for. */
  private giveUp = (): void => undefined;
  private hear = (_bytes: Uint8Array): void => undefined;

  constructor(host: string) {
    this.socket = TcpSocket.createConnection({ host, port: PORT, connectTimeout: CONNECTING }, () => undefined);
    const end = () => {
      this.closed = true;
      this.giveUp();
    };
    this.socket.on('error', end);
    this.socket.on('close', end);
    this.socket.on('data', (bytes) => this.hear(bytes as Uint8Array));
  }

  async open(): Promise<boolean> {
    const opened = await this.wait<boolean>(CONNECTING, (done) => this.socket.on('connect', () => done(true)));
    if (!opened) this.socket.destroy();
    return opened ?? false;
  }

  /** Whether there is trouble; nothing from a printer that doesn't answer. */
  ask({ question, trouble }: typeof PAPER, patience: number): Promise<boolean | undefined> {
    return this.wait(patience, (done) => {
      this.hear = (bytes) => {
        const answer = bytes.find(isAnswer);
        if (answer !== undefined) done((answer & trouble) === trouble);
      };
      this.socket.write(Uint8Array.from(question));
    });
  }

  async write(bytes: Uint8Array): Promise<boolean> {
    const written = await this.wait<boolean>(WRITING, (done) => {
      this.socket.write(bytes, undefined, (error) => done(!error));
    });
    return written ?? false;
  }

  async stays(milliseconds: number): Promise<boolean> {
    await this.wait(milliseconds, () => undefined);
    return !this.closed;
  }

  async close(): Promise<void> {
    await this.wait(CLOSING, () => this.socket.end());
    this.socket.destroy();
  }

  /** Nothing when it takes too long or the printer hangs up. */
  private wait<T>(limit: number, start: (done: (value: T) => void) => void): Promise<T | undefined> {
    return new Promise((resolve) => {
      if (this.closed) return resolve(undefined);
      const timer = setTimeout(resolve, limit, undefined);
      const done = (value?: T) => {
        clearTimeout(timer);
        resolve(value);
      };
      this.giveUp = done;
      start(done);
    });
  }
}
