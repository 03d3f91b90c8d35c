/** What printing needs of a socket; the phone's and Node's both have it. */
export interface PrinterSocket {
  on(event: 'connect' | 'error' | 'close', listener: () => void): unknown;
  write(bytes: Uint8Array, encoding: undefined, written: (error?: unknown) => void): unknown;
  end(): unknown;
  destroy(): unknown;
}

/** Receipt printers take raw bytes here. */
export const PRINTER_PORT = 9100;

/** A printer in the house answers at once; one that is off never does. */
const CONNECTING = 5000;
/** Without paper a printer takes no more bytes than its memory holds. */
const WRITING = 10000;

/** Ends when the printer has taken every byte, and fails when it can't be reached or stops taking them. */
export function sendBytes(socket: PrinterSocket, bytes: Uint8Array, connecting = CONNECTING): Promise<void> {
  return new Promise((resolve, reject) => {
    const fail = () => {
      clearTimeout(timer);
      socket.destroy();
      reject(new Error('printer out of reach'));
    };
    let timer = setTimeout(fail, connecting);
    socket.on('error', fail);
    socket.on('close', fail);
    socket.on('connect', () => {
      clearTimeout(timer);
      timer = setTimeout(fail, WRITING);
      socket.write(bytes, undefined, (error) => {
        if (error) return fail();
        clearTimeout(timer);
        resolve();
        socket.end();
      });
    });
  });
}
