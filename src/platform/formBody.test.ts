/*
 * Builds a form with the phone's code and lets the platform's own multipart parser read it back,
 * so the format is judged by a second implementation.
 */
import { expect, it } from 'vitest';

/** The phone's way, in place of the browser's that a plain import gives here. */
const phone: typeof import('./formBody') = await import(new URL('./formBody.ts', import.meta.url).href);

it('sends the names and the bytes of files as they are', async () => {
  const name = 'llave (1) ñ "nueva".p12';
  // A line break and two hyphens, as a boundary line begins, must pass through as plain content.
  const content = Uint8Array.of(0, 13, 10, 45, 45, 255);
  const file = { name, type: 'application/x-pkcs12', size: content.length, bytes: async () => content };
  const fields = [
    ['company_id', '7'],
    ['cripted_key', file],
  ];
  // The code reads nothing of the form but its entries.
  const { body, type = '' } = await phone.formBody({ entries: () => fields.values() } as unknown as FormData);
  const received = await new Response(body, { headers: { 'Content-Type': type } }).formData();
  const [company, [, key]] = received as unknown as [[string, string], [string, File]];
  expect([company, key.name, key.type]).toEqual([fields[0], name, file.type]);
  expect(new Uint8Array(await key.arrayBuffer())).toEqual(content);
});
