import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { press } from '../../backend/testing';
import type { KitchenPrinter, SaleLine } from '../api/pos';
import { dialogs } from '../platform/dialogs';
import type { Paper, PrinterPort, PrintResult } from '../platform/printing/paper';
import { captionsIn, createCommand } from './KitchenCommands';

const tickets: { time: number; printer: string; text: string }[] = [];
let answer: PrintResult;

vi.mock('../platform/printing', () => ({
  printPaper: async ({ lines }: Paper, { address }: PrinterPort) => {
    tickets.push({ time: Date.now() - start, printer: address, text: lines.map(({ text }) => text).join('\n') });
    return answer;
  },
}));

vi.mock('../platform/device', async (original) => ({
  ...(await original<typeof import('../platform/device')>()),
  deviceLanguage: () => 'es',
  endsSilently: true,
}));

let start = 0;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 22, 15, 40) });
  start = Date.now();
  tickets.length = 0;
  answer = { printed: true, message: '' };
});
afterEach(() => vi.useRealTimers());

const printer = (address: string, categories: number[], changes?: Partial<KitchenPrinter>): KitchenPrinter => ({
  id: 1,
  printer_type_id: 2,
  printer_size_id: 1,
  printer_length: '32',
  ethernet_printer_ip: address,
  is_active: 1,
  categories: categories.map((id) => ({ id })),
  ...changes,
});

const line = (name: string, category_id: number, quantity: number | string, print_quantity = 0) =>
  ({ name, category_id, quantity, print_quantity, observation: '', modifiers: [] }) as unknown as SaleLine;

const table = { rest_table_name: '  ', name: 'Terraza 4' };

it('gives each printer its categories and its time, from the lines as they were', async () => {
  const lines = [line('Sopa', 1, 3, 1), line('Flan', 2, 1), line('Ensalada', 1, '2'), line('Café', 3, 1, 1)];
  const done = createCommand(88, table, lines, [
    printer('a', [2, 1]),
    printer('b', [1], { is_active: 0 }),
    printer('c', [3]),
    printer('d', [1], { printer_type_id: 1 }),
    printer('e', [2]),
  ]);
  for (const changing of lines) Object.assign(changing, { quantity: 0, name: '' });
  lines.length = 0;
  await vi.runAllTimersAsync();
  await done;
  expect(tickets.map(({ time, printer }) => [time, printer])).toEqual([
    [0, 'a'],
    [2000 + 500 + 500 + 1500, 'e'],
  ]);
  expect(Date.now() - start).toBe(5500);
  expect(`\n${tickets[0].text}\n`).toBe(`
Comanda 88
Mesa: Terraza 4
Salonero:
Fecha: 22/12/2026 3:40 PM
--------------------------------
Cantidad Descripcion
--------------------------------
1 Flan

2 Sopa

2 Ensalada
`);
});

it('prints the chosen add-ons and the note, and again when nothing came out', async () => {
  answer = { printed: false, message: 'La impresora a no responde.' };
  const dish = line('Casado de pollo a la plancha con ensalada', 1, 1);
  dish.observation = 'Sin cebolla';
  dish.modifiers = [
    {
      id: 1,
      color: '',
      name: 'Extras',
      options: [
        { id: 1, name: 'Huevo', price: 500, quantity: 2, apply: 1 },
        { id: 2, name: 'Queso', price: 500, quantity: 1, apply: 0 },
      ],
    },
  ];
  void createCommand(9, { rest_table_name: 'Para llevar' }, [dish], [printer('a', [1])]);
  await vi.advanceTimersByTimeAsync(10);
  expect(tickets[0].text).toContain('Mesa: Para llevar');
  expect(tickets[0].text).toContain(`
1 Casado de pollo a la plancha
  con ensalada
  + 2 Huevo
  * Sin cebolla`);
  expect(dialogs.question).toMatchObject({
    title: '¡La comanda 9 no se imprimió!',
    message: 'La impresora a no responde.',
  });
  answer = { printed: true, message: '' };
  press('Reintentar');
  await vi.advanceTimersByTimeAsync(10);
  expect([tickets.length, tickets[1].text, dialogs.question]).toEqual([2, tickets[0].text, undefined]);
});

it('has the bar make its drinks when the app ended between the turns of two printers, and the kitchen nothing twice', async () => {
  const lines = [line('Sopa', 1, 1), line('Café', 2, 1)];
  void createCommand(88, table, lines, [printer('kitchen', [1]), printer('bar', [2])]);
  await vi.advanceTimersByTimeAsync(500);
  vi.clearAllTimers();
  for (const asked of [true, false]) {
    vi.resetModules();
    const [next, { dialogs: questions }] = await Promise.all([
      import('./KitchenCommands'),
      import('../platform/dialogs'),
    ]);
    void next.resumeCommands();
    expect(questions.question?.message).toBe(asked ? '¿Desea imprimir la comanda de Terraza 4?' : undefined);
    questions.question?.answer(1);
    await vi.runAllTimersAsync();
  }
  expect(tickets.map(({ printer, text }) => [printer, text.match(/Sopa|Café/g)])).toEqual([
    ['kitchen', ['Sopa']],
    ['bar', ['Café']],
  ]);
});

it.each([
  ['en', 'Waiter'],
  ['zh', '沙龙'],
  ['es', 'Salonero'],
  ['fr', 'Salonero'],
  ['EN', 'Salonero'],
  ['', 'Salonero'],
])('captions for the language "%s"', (language, waiter) => {
  expect(captionsIn(language).waiter).toBe(waiter);
});
