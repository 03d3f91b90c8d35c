/** What printing needs of a socket; the phone's and Node's both have it. */
export interface PrinterSocket {
  on(event: 'connect' | 'error' | 'close', listener: () => void): unknown;
  write(bytes: Uint8Array, encoding: undefined, written: (error?: unknown) => void): unknown;
  end(): unknown;
  destroy(): unknown;
}

/** Receipt printers take raw bytes here. */
export const PRINTER_PORT = 9100;

/** Milliseconds. A printer in the house answers at once; one that is off never does. */
export const CONNECTING = 5000;
/** Without paper a printer takes no more bytes than its memory holds. */
const WRITING = 10000;
/** Some printers keep the connection open until they have printed. */
const CLOSING = 1000;

/** Ends when the printer has taken every byte, and fails when it can't be reached or stops taking them. */
export function sendBytes(socket: PrinterSocket, bytes: Uint8Array, connecting = CONNECTING): Promise<void> {
  return new Promise((resolve, reject) => {
    let taken = false;
    const end = () => {
      clearTimeout(timer);
      socket.destroy();
      if (taken) resolve();
      else reject(new Error('printer out of reach'));
    };
    let timer = setTimeout(end, connecting);
    const allow = (milliseconds: number) => {
      clearTimeout(timer);
      timer = setTimeout(end, milliseconds);
    };
    socket.on('error', end);
    socket.on('close', end);
    socket.on('connect', () => {
      allow(WRITING);
      socket.write(bytes, undefined, (error) => {
        if (error) return end();
        taken = true;
        allow(CLOSING);
        socket.end();
      });
    });
  });
}
