import type { PickedFile } from './pickFile';

export interface FormBody {
  body: BodyInit;
  /** Left out where the browser writes it. */
  type?: string;
}

/** As browsers write it: a quote or a new line would end the name. */
const quoted = (name: string): string => `"${name.replace(/["\r\n]/g, encodeURIComponent)}"`;

/** A form as it goes over the wire. The phone's own request would send the names of files percent-encoded. */
export async function formBody(form: FormData): Promise<FormBody> {
  const boundary = `form-${Math.random().toString(36).slice(2)}${Date.now().toString(36)}`;
  const parts: (string | Uint8Array)[] = [];
  for (const [name, value] of form.entries() as Iterable<[string, string | PickedFile]>) {
    const head = `--${boundary}\r\nContent-Disposition: form-data; name=${quoted(name)}`;
    if (typeof value === 'string') parts.push(`${head}\r\n\r\n${value}\r\n`);
    else {
      parts.push(`${head}; filename=${quoted(value.name)}\r\nContent-Type: ${value.type}\r\n\r\n`);
      parts.push(await value.bytes(), '\r\n');
    }
  }
  parts.push(`--${boundary}--\r\n`);
  return { body: joined(parts), type: `multipart/form-data; boundary=${boundary}` };
}

function joined(parts: readonly (string | Uint8Array)[]): Uint8Array<ArrayBuffer> {
  const pieces = parts.map((part) => (typeof part === 'string' ? new TextEncoder().encode(part) : part));
  const whole = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0));
  let end = 0;
  for (const piece of pieces) {
    whole.set(piece, end);
    end += piece.length;
  }
  return whole;
}
