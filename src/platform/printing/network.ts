import TcpSocket from 'react-native-tcp-socket';

/** Receipt printers take raw bytes here. */
const PORT = 9100;

// Milliseconds.
/** A printer in the house answers at once; one that is off never does. */
const CONNECTING = 5000;
/** Without paper a printer takes no more bytes than its memory holds. */
const WRITING = 10000;
/** A busy printer takes the connection too, and hangs up at once. */
const HANGING_UP = 300;
/** Some printers keep the connection open until they have printed. */
const CLOSING = 1000;

/** Empty when the printer took the bytes, else what to tell the person. */
export function sendOverNetwork(host: string, bytes: Uint8Array): Promise<string> {
  return new Promise((resolve) => {
    const socket = TcpSocket.createConnection({ host, port: PORT, connectTimeout: CONNECTING }, () => undefined);
    let taken = false;
    const end = () => {
      clearTimeout(timer);
      socket.destroy();
      resolve(taken ? '' : `La impresora ${host} no responde. Revise que esté encendida y en la misma red.`);
    };
    let timer = setTimeout(end, CONNECTING);
    const after = (milliseconds: number, step: () => void) => {
      clearTimeout(timer);
      timer = setTimeout(step, milliseconds);
    };
    socket.on('error', end);
    socket.on('close', end);
    socket.on('connect', () => {
      after(WRITING, end);
      socket.write(bytes, undefined, (error) => {
        if (error) return end();
        after(HANGING_UP, () => {
          taken = true;
          after(CLOSING, end);
          socket.end();
        });
      });
    });
  });
}
