import { fork } from 'node:child_process';
import { once } from 'node:events';
import { afterAll, beforeAll, expect, test } from '@jest/globals';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { addCryptedKey } from '../src/api/electronicBilling';
import { AppRouter } from '../src/app/AppRouter';
import { pickFile } from '../src/platform/pickFile';

declare const printed: Uint8Array[];

interface Drawn {
  type: unknown;
  props: { onLayout?: unknown; pointerEvents?: string };
  parent: Drawn | null;
}

/** Beside builds and a browser a screen may take its time. */
const PATIENCE = { timeout: 180_000 };

/** People look first. Meanwhile a phone tells each view its size, as here. */
async function look(): Promise<void> {
  const layout = { x: 0, y: 0, width: 390, height: 700 };
  const views = screen.UNSAFE_root.findAll(({ type, props }: Drawn) => typeof type === 'string' && props.onLayout);
  for (const view of views) fireEvent(view, 'layout', { nativeEvent: { layout } });
  await act(() => new Promise<void>((resolve) => setTimeout(resolve, 600)));
}

/** A window swallows taps while it opens. */
const takesTaps = ({ props, parent }: Drawn): boolean =>
  !['none', 'box-only'].includes(props.pointerEvents ?? '') && (!parent || takesTaps(parent));

async function press(name: string): Promise<void> {
  for (const end = Date.now() + PATIENCE.timeout; ; ) {
    await look();
    // What lies on top is drawn last.
    const target = screen.queryAllByRole('button', { name: new RegExp(`^${name}(: .*)?$`) }).at(-1);
    if (target && takesTaps(target)) return void fireEvent.press(target);
    if (Date.now() > end) throw new Error(`no button "${name}"`);
  }
}

const type = async (placeholder: string, text: string) =>
  fireEvent.changeText(await screen.findByPlaceholderText(placeholder, {}, PATIENCE), text);

const backend = fork('device/serve.mts', { execArgv: ['--import', 'tsx'] });
const gone = new AbortController();
backend.on('exit', () => gone.abort());
const tell = async () => (await once(backend, 'message', { signal: gone.signal }))[0];

beforeAll(async () => {
  // The app runs by itself between two touches: warnings of that would fill pages around a failure.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });
  process.env.EXPO_PUBLIC_API_URL = `${await tell()}/api/v3/`;
});

afterAll(() => backend.disconnect());

test('a phone signs in, sells, prints and uploads a file', async () => {
  const { unmount } = render(<AppRouter />);
  await press('Usar correo electrónico');
  await type('Correo Electrónico', 'admin@tarvelo.cr');
  await type('Contraseña', 'admin123');
  // Whoever isn't to be remembered stays signed in all the same while the app lives.
  fireEvent(screen.getByLabelText('Recordar Contraseña'), 'valueChange', false);
  await press('Entrar');
  await press('Menu');
  await press('Facturar');
  await press('Con conexión');
  await press('Arroz grano entero La Carreta 900 g');
  // Android may take down all that is drawn while the app lives on.
  unmount();
  render(<AppRouter />);
  await press('FACTURAR');
  await press('Facturar');
  // The last step has a button of the same name: on a busy machine the one before would be pressed twice.
  await screen.findByText('Su cambio es', {}, PATIENCE);
  await press('Facturar');
  await press('Imprimir');
  await press('Finalizar');
  const receipt = Buffer.from(printed[0]).toString('latin1');
  expect(receipt).toMatch(/Arroz grano[\s\S]*1,150\.00/);

  const file = await pickFile();
  expect(file && (await addCryptedKey(1, file))).toBe(1);
  backend.send('requests');
  const requests: { body: { cripted_key?: object } }[] = await tell();
  expect(requests.find(({ body }) => body.cripted_key)?.body.cripted_key).toMatchObject({
    name: 'llave (1) ñ.p12',
    type: 'application/x-pkcs12',
  });
});
