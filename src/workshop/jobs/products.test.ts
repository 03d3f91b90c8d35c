/*
 * Follows product lines through the list with its plus and minus and through the form for a single
 * line, and also job prices where they share a rule. `open` gives an order without products, so
 * the rows begin at quantity 0. The tests then make requests fail, or let them be stored without
 * an answer, and compare the row, the form and the stored order. The recorded moves tell whether a
 * form has closed and whether the list below was told to refresh.
 */
import { beforeEach, expect, test } from 'vitest';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderMechanic } from '../../api/workshop/records';
import { openOrder, ownJob } from '../order';
import { JobPrice } from './JobPrice';
import { Jobs } from './Jobs';
import { OrderProducts } from './OrderProducts';
import { ProductLine } from './ProductLine';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

async function open() {
  const stored = bench.shop.garage.orders.find(({ work, company_id }) => company_id === 1 && !work.products.length);
  const order = await openOrder(1, stored?.id ?? 0);
  const products = new OrderProducts(order, ownJob(order));
  await products.list.start();
  const [line] = products.list.rows ?? [];
  return { stored, order, products, line };
}

test('a product is added, counted up and down, and taken off', async () => {
  const { stored, products, line } = await open();
  // Counting down from 0 does nothing and stores no line.
  await products.step(line, -1);
  expect(stored?.work.products).toEqual([]);
  // Two taps at the same moment give one piece and one line; the later tap, made after both have
  // ended, counts to 2.
  await Promise.all([products.step(line, 1), products.step(line, 1)]);
  expect(stored?.work.products).toMatchObject([{ order_product_id: line.order_product_id, quantity: 1 }]);
  await products.step(line, 1);
  expect(stored?.work.products).toMatchObject([{ quantity: 2 }]);

  // What failed must not be billed with the next tap.
  bench.trouble.push({ path: 'order/update_product', answer: 'drop', times: 1 });
  await products.step(line, 1);
  expect([line.quantity, lastToast()]).toEqual([2, '¡Error de conexión! / Revisa tu conexión a internet']);

  products.chooseMechanic(line);
  // Choosing a mechanic saves the line too. The quantity stays 2, so the third piece that failed
  // doesn't slip in with it.
  products.returned({ refresh: 1, action: Is.ACTION_MECHANIC, mechanic: { id: 9, name: 'Olman' } as OrderMechanic });
  await idle();
  expect([line.responsible_mechanic, line.quantity]).toEqual(['Olman', 2]);

  // A failed removal leaves both the row and the stored line. Counting down then goes from 2 to 1
  // to 0, and at 0 the line is taken off and its `order_product_id` is 0 again.
  bench.trouble.push({ path: 'order/remove_product', answer: 'drop', times: 1 });
  await products.remove(line);
  expect([line.quantity, stored?.work.products.length]).toEqual([2, 1]);
  await products.step(line, -1);
  await products.step(line, -1);
  expect([line.quantity, line.order_product_id, stored?.work.products]).toEqual([0, 0, []]);
});

test('one more of a product that another device has taken off is told, and the next tap puts it on the order', async () => {
  const { stored, products, line } = await open();
  await products.step(line, 1);
  // Empties the stored list without the row knowing. The next plus finds no line to change, so the
  // row falls to 0, and the tap after that adds a new line instead of updating.
  stored?.work.products.splice(0);
  await products.step(line, 1);
  expect([line.quantity, lastToast()]).toEqual([0, expect.stringContaining('¡Este registro ya no existe!')]);
  await products.step(line, 1);
  expect(stored?.work.products).toMatchObject([{ order_product_id: line.order_product_id, quantity: 1 }]);
});

test('a line that is saved as it was stays the only one, also when the answer is 0', async () => {
  const { stored, order, products, line } = await open();
  await products.step(line, 1);
  // The stored line now hangs on another job item than the form's owner, so finding it depends on
  // its own id and not on the owner.
  Object.assign(stored?.work.products[0] ?? {}, { order_service_item_id: 7 });
  const ask = globalThis.fetch;
  // Only the update is answered with 0; other requests go through as usual. The old `fetch` is put
  // back even if saving fails, since later tests use it too.
  globalThis.fetch = (url, init) =>
    /update_product/.test(String(url)) ? Promise.resolve(new Response('0')) : ask(url, init);
  await new ProductLine(order, { ...line }, products.owner).save().finally(() => (globalThis.fetch = ask));
  expect(stored?.work.products).toHaveLength(1);
  // Two moves, back and refresh, show that the 0 was taken as success.
  expect(bench.moves).toHaveLength(2);
});

test('the form stays open with what was typed until it is stored; the list below knows nothing of it', async () => {
  const { stored, order, products, line } = await open();
  // The form gets the very row of the list here, not a copy, so this shows that typing stays in
  // the form until it is stored.
  const price = line.price;
  const form = new ProductLine(order, line, products.owner);
  form.pair.typeGross('1500,50');
  form.setQuantity('0,375');
  form.back();
  expect([line.price, line.quantity]).toEqual([price, 0]);
  // The `back` above has made a move already, and only those made by saving are of interest from
  // here on.
  bench.moves.length = 0;

  bench.trouble.push({ path: 'order/add_product', answer: 'error', times: 1 });
  await form.save();
  expect([bench.moves, form.pair.gross]).toEqual([[], '1500.50']);
  // The failed try left the form open with its price. Saving twice at once still stores a single
  // line and closes the form once.
  await Promise.all([form.save(), form.save()]);
  expect(stored?.work.products).toMatchObject([{ price: 1500.5, quantity: 0.375 }]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1, action: Is.ACTION_PRODUCT }]]);
});

test('what is typed back after a lost answer is what the client pays', async () => {
  const { stored, order, products, line } = await open();
  await products.step(line, 1);
  const form = new ProductLine(order, { ...line }, products.owner);
  const jobs = new Jobs(order, bench.shop.garage.services[0]);
  await jobs.list.start();
  const [job] = jobs.list.rows ?? [];
  await jobs.switch(job, 'is_repair', true);
  const price = new JobPrice(job, order);
  const quantities = () => {
    const own = stored?.work.jobs.find(({ order_item_id }) => order_item_id === job.order_item_id);
    // Quantities may be held as text or as number, so both are turned into numbers before they are
    // compared.
    return [stored?.work.products[0].quantity, own?.quantity].map(Number);
  };
  // The same quantity goes into the product form and the job's price, so one run checks both.
  const save = async (quantity: string) => {
    form.setQuantity(quantity);
    price.typeQuantity(quantity);
    await form.save();
    await price.save();
    return quantities();
  };
  // Both updates are stored, but their answers don't arrive, so the forms can't know that 3 is in
  // place. Typing 1 again brings back the value they started with. If they compared it with that,
  // they would see no change, send nothing, and leave the client paying for 3.
  for (const path of ['order/update_product', 'order/update_order_service_item_price']) {
    bench.trouble.push({ path, answer: 'lost', times: 1 });
  }
  expect(await save('3')).toEqual([3, 3]);
  expect(await save('1')).toEqual([1, 1]);
});

// The text "1," equals the stored 1 as a number, and "1" differs from the stored 2. In both cases
// the typed text has to stay while the new price of 900 comes in.
test.each(['1,', '1'])('hours that are being typed into a job ("%s") stay when its answer comes', async (begun) => {
  const { stored, order } = await open();
  const jobs = new Jobs(order, bench.shop.garage.services[0]);
  await jobs.list.start();
  const [job] = jobs.list.rows ?? [];
  await jobs.switch(job, 'is_repair', true);
  const held = stored?.work.jobs.find(({ order_item_id }) => order_item_id === job.order_item_id);
  const price = new JobPrice(job, order);
  Object.assign(held ?? {}, { price: 900, quantity: begun === '1' ? 2 : 1 });
  // Not awaited, so that the typing happens while the answer is still on its way.
  void price.form.renew();
  price.typeQuantity(begun);
  await idle();
  expect([price.quantity, price.pair.gross]).toEqual([begun.replace(',', '.'), 900]);
  // Typing goes on with a 5: "1." becomes 1.5 and "1" becomes 15. A quantity replaced or tidied in
  // between would give another number.
  price.typeQuantity(`${price.quantity}5`);
  await price.save();
  expect(held).toMatchObject({ price: 900, quantity: begun === '1' ? 15 : 1.5 });
});

test('a line shows how a colleague has changed it, but for what is being typed', async () => {
  const { stored, order, products, line } = await open();
  await products.step(line, 1);
  const tax_list = [{ percent: '13.00' }] as typeof line.tax_list;
  const form = new ProductLine(order, { ...line, tax_list }, products.owner);
  const [held] = stored?.work.products ?? [];
  // The colleague's 1130 with the tax flag on is 1000 net at 13 %. Price and flag are taken over,
  // while the quantity stays at the typed "1" instead of the stored 4.
  Object.assign(held, { price: 1130, quantity: 4, apply_iva: 1 });
  void form.form.renew();
  form.setQuantity('1');
  await idle();
  expect([form.quantity, Math.round(Number(form.pair.net)), form.pair.gross]).toEqual(['1', 1000, 1130]);
  // The same price, without taxes.
  Object.assign(held, { apply_iva: 0 });
  await form.form.renew();
  expect([form.quantity, form.pair.net, form.pair.gross]).toEqual(['1', 1130, 1130]);
});

test('whoever leaves after a lost answer finds the lists brought up to date', async () => {
  const { stored, order, products, line } = await open();
  const form = new ProductLine(order, { ...line }, products.owner);
  form.back();
  // Leaving an untouched form makes one move and asks for no refresh.
  expect(bench.moves).toEqual([['back']]);
  form.setQuantity(2);
  // The line is stored, but the form doesn't hear of it and stays open. Leaving must therefore
  // tell the list to refresh, or the row would still show 0.
  bench.trouble.push({ path: 'order/add_product', answer: 'lost', times: 1 });
  await form.save();
  form.back();
  const [, returned] = bench.moves.at(-1) ?? [];
  products.returned(returned as never);
  await idle();
  expect(products.list.rows?.[0].quantity).toBe(2);
  // Counts on from the 2 that the reload has brought, on the same line, so 3 pieces are stored and
  // no second line.
  await products.step((products.list.rows ?? [])[0], 1);
  expect(stored?.work.products).toMatchObject([{ quantity: 3 }]);
});

test('a flag that came as a text is not switched off by another quantity', async () => {
  const { stored, order, products, line } = await open();
  await products.step(line, 1);
  // The flag comes as the text "1" and has to be sent on as 1 although only the quantity was
  // touched.
  const form = new ProductLine(order, { ...line, apply_iva: '1' }, products.owner);
  form.setQuantity('3');
  await form.save();
  expect(stored?.work.products).toMatchObject([{ quantity: 3, apply_iva: 1 }]);
});

test('a price that could be misread is not stored, nor a line without a quantity: the register could not bill it', async () => {
  const { stored, order } = await open();
  const form = new ProductLine(order, null, null);
  // "10.000" can be read as ten or as ten thousand, so it is refused rather than guessed, and the
  // try is counted.
  form.pair.typeNet('10.000');
  await form.save();
  expect([stored?.work.products, form.form.attempts]).toEqual([[], 1]);
  form.pair.typeNet('');
  // An empty field, a zero and an amount too small to count are all treated as no quantity. The
  // price may be empty: it is stored as 0 in the last step.
  for (const nothing of ['', '0', '0,0001']) {
    form.setQuantity(nothing);
    await form.save();
    expect([stored?.work.products, form.missing]).toEqual([[], 'Escriba la cantidad']);
  }
  form.setQuantity('0,5');
  await form.save();
  expect(stored?.work.products).toMatchObject([{ id: 0, name: '', price: 0, quantity: 0.5, apply_iva: 0 }]);
});

test('what is changed after a lost answer counts: name and taxes too', async () => {
  const { stored, order } = await open();
  const form = new ProductLine(order, null, null);
  form.setName('Empaque');
  form.setQuantity(1);
  form.pair.typeNet('1000');
  // Two additions in a row are stored unheard. Taxes are added after the first and the name is
  // changed after the second, and an update carries neither, so the line has to be replaced each
  // time.
  bench.trouble.push({ path: 'order/add_product', answer: 'lost', times: 2 });
  await form.save();
  form.addTax({ id: 1, name: 'IVA' }, { id: 1, name: '13 %', percent: '13.00' });
  form.toggleTaxes();
  await form.save();
  form.setName('Empaque de culata');
  await form.save();
  // Only the third save closes the form. One line is left, with the last name and 1000 plus 13 %,
  // which is 1130.
  expect(bench.moves).toHaveLength(2);
  const taxed = { name: 'Empaque de culata', price: 1130, apply_iva: 1, tax_list: [{ percent: '13.00' }] };
  expect(stored?.work.products).toMatchObject([taxed]);
});
