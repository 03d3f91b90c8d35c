/*
 * Walks through sales at the counter, from the cart over the checkout to the last step, and checks
 * both what the screen says and what the back end has recorded. `sellRice` leads as far as the
 * open checkout and `pay` takes over from there, so a journey can change the customer, the kind of
 * payment or the connection between the two. Journeys that compare the whole of `shop.sales` empty
 * it first; others look at its last entry.
 */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, openSale, PHONE, scanCode, signIn, TABLET } from './browser';
import { journey } from './journey';

const RICE = 'Arroz grano entero La Carreta 900 g';
const TUNA = 'Atún en agua La Carreta 105 g';
const SAUCE = 'Salsa de tomate La Carreta 150 ml';

const checkout = (page: Page) => page.getByRole('dialog', { name: 'Facturación' });
const registered = (page: Page) => page.getByRole('alertdialog', { name: '¡Factura realizada con éxito!' });

/** One packet of rice, as far as the checkout. */
async function sellRice(page: Page): Promise<void> {
  await signIn(page);
  await openSale(page);
  await button(page, RICE).click();
  await button(page, 'FACTURAR').click();
}

/** The first digit is there before the browser got round to anything else, as on a slow machine. */
const typeAtOnce = (field: Locator, text: string) =>
  field.evaluate(async (input: HTMLInputElement, digits) => {
    // Everything here runs inside the page, with no round trip between selecting the old amount
    // and inserting the first digit. Both happen in one task, so a handler that the field puts off
    // until later finds the digit already there. The pause comes after each digit, not before it.
    input.focus();
    input.select();
    for (const digit of digits) {
      document.execCommand('insertText', false, digit);
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
  }, text);

/** Sends the sale, once the last step has told the right change or balance. */
async function pay(page: Page, rest: string): Promise<void> {
  await checkout(page).getByRole('button', { name: 'Facturar' }).first().click();
  // Another dialog than `checkout`: a name given as text also matches as part of a longer one, but
  // "Facturar" is no part of "Facturación". Waiting for `rest` keeps the sale from being sent with
  // a wrong sum.
  const lastStep = page.getByRole('dialog', { name: 'Facturar' });
  await lastStep.getByText(rest, { exact: true }).waitFor();
  await lastStep.getByRole('button', { name: 'Facturar' }).click();
}

for (const [size, viewport] of Object.entries({ phone: PHONE, tablet: TABLET })) {
  journey(
    `sells three items for card and cash, from signing in to the figures of the day, on a ${size}`,
    async (page, { shop }) => {
      shop.sales = [];
      await signIn(page);
      await openSale(page);
      for (const name of [RICE, TUNA, SAUCE]) await button(page, name).click();
      // `viewport` is the very object from the list above, so comparing by identity is enough.
      if (viewport === PHONE) {
        await page.getByRole('tab', { name: 'Facturar' }).click();
        await button(page, 'Mostrar detalle').click();
      }
      await page.getByRole('checkbox', { name: 'Desc General' }).click();
      await page.getByPlaceholder('Descuento general').fill('10');
      await button(page, 'Aplicar').click();
      await button(page, 'Facturar').click();
      // 1,150 + 890 + 760, less a tenth, is 2,520.
      await page.getByRole('checkbox', { name: 'Tarjeta' }).click();
      // Half of 2,520 goes on the card. The other 1,260 is paid with 2,000 in cash, which leaves
      // 740 of change.
      await page.getByLabel('Monto Tarjeta').fill('1260');
      await typeAtOnce(page.getByLabel('Monto Efectivo'), '2000');
      await pay(page, '₡ 740.00');

      await button(page, 'Imprimir').click();
      await page
        .getByRole('dialog', { name: 'Impresión' })
        .getByText(/^Total:\s+¢2,520.00$/)
        .waitFor();
      await button(page, 'Cerrar').click();
      await button(page, 'Finalizar').click();
      expect(shop.sales).toMatchObject([
        { total: 2520, paid_with_credit_card: '1260', paid_with_cash: '2000', amount_change: 740 },
      ]);

      await button(page, RICE).getByText('40 Unid').waitFor();
      await button(page, 'Atras').first().click();
      await button(page, 'Salir').click();
      const figures = button(page, 'Total contado');
      await figures.getByText('Ha vendido: ₡ 2,520.00').waitFor();
      // The cash of the day is what stayed in the till: 2,000 less 740 of change, not the 2,000
      // handed over.
      expect(await figures.innerText()).toMatch(/Efectivo:\s+₡ 1,260.00\s+Tarjeta:\s+₡ 1,260.00/);
    },
    { viewport },
  );
}

journey("a browser's own buttons don't take the cart away unasked", async (page) => {
  await signIn(page);
  await openSale(page);
  await button(page, RICE).click();
  // Listening starts before the step back, or the question could come and go unheard.
  const question = page.waitForEvent('dialog');
  // The timer lets `evaluate` return before the page goes back. Called directly, `history.back()`
  // could raise the question while the call is still waiting for its answer.
  await page.evaluate(() => void setTimeout(() => history.back()));
  await (await question).dismiss();
  await page.getByTestId('pay-strip').getByText('₡ 1,150.00').waitFor();
});

journey('a sale that could not be sent goes out with the next try', async (page, { shop }) => {
  shop.sales = [];
  await sellRice(page);
  await page.context().setOffline(true);
  await pay(page, '₡ 0.00');
  await page.getByText('¡Error de conexión!').waitFor();
  expect(shop.sales).toEqual([]);

  await page.context().setOffline(false);
  // The checkout has stayed open with its amounts, so paying again needs no new cart.
  await pay(page, '₡ 0.00');
  await registered(page).waitFor();
  expect(await page.getByText('¡Error de conexión!').count()).toBe(0);
  expect(shop.sales).toMatchObject([{ total: 1150 }]);
});

journey('a sale whose answer was lost is found again, not billed twice', async (page, { shop, trouble }) => {
  shop.sales = [];
  await sellRice(page);
  // Just one answer gets lost: the sale itself is recorded, and the second try meets a back end
  // that works again.
  trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
  await pay(page, '₡ 0.00');
  await page.getByText('¡Error de conexión!').waitFor();

  await pay(page, '₡ 0.00');
  await button(page, 'Sí, es la misma').click();
  await registered(page).getByRole('button', { name: 'Finalizar' }).click();
  await button(page, RICE).getByText('40 Unid').waitFor();
  // One entry after two tries: the array must match in length, so a second bill would fail here.
  expect(shop.sales).toMatchObject([{ total: 1150 }]);
});

journey('sells on credit, to be collected twice a month', async (page, { shop }) => {
  await sellRice(page);
  await button(page, 'Agregar').click();
  await button(page, 'Hotel Vista al Volcán S.A.').click();
  await page.getByRole('radio', { name: 'Crédito' }).click();
  await page.getByLabel('Monto a cobrar (Abonos)').fill('250');
  await page.getByLabel('Fecha de vencimiento').focus();
  // Typed as digits without separators. Day and month are both 02, so the result is 2030-02-02
  // whichever of them the field asks for first.
  await page.keyboard.type('02022030');
  await page.getByRole('checkbox', { name: 'Quincenal' }).click();
  await page.getByLabel('Monto Efectivo').fill('150');
  // What remains of 1,150 after 150 in cash.
  await pay(page, '₡ 1,000.00');
  await registered(page).waitFor();
  const customer = shop.customers.find(({ name }) => name === 'Hotel Vista al Volcán S.A.');
  expect(shop.sales.at(-1)).toMatchObject({
    client_id: customer?.id,
    payment_type: 2,
    credit_date_type: 2,
    end_date_payment_credit: '2030-02-02',
    balance_payment: '250',
    balance: 1000,
  });
});

journey('makes a customer on the spot, with the name that the tax authority knows', async (page, { shop }) => {
  await sellRice(page);
  await button(page, 'Agregar').click();
  await page.getByRole('tab', { name: 'Cliente nuevo' }).click();
  await page.getByPlaceholder('Identificación').fill('201013774');
  await button(page, 'Buscar identificación').click();
  const form = page.getByRole('dialog', { name: 'Clientes' });
  const name = form.getByPlaceholder('Nombre completo');
  // The name is filled in once the search has answered, so the field is asked until it holds it.
  await expect.poll(() => name.inputValue()).toBe('MARÍA JOSÉ JIMÉNEZ MORA');
  await form.getByPlaceholder('Correo electrónico').fill('mariajose@correo.cr');
  await button(page, 'Guardar').click();
  await pay(page, '₡ 0.00');
  await registered(page).waitFor();
  // The new customer is expected at the head of the list, whereas new sales are read from its end.
  const [customer] = shop.customers;
  expect(customer).toMatchObject({ name: 'MARÍA JOSÉ JIMÉNEZ MORA', identification: '201013774' });
  expect(shop.sales.at(-1)).toMatchObject({ client_id: customer.id, client_email: 'mariajose@correo.cr' });
});

journey(
  'sends an order to take away to the kitchen, and bills it',
  async (page, { shop }) => {
    await signIn(page);
    await openSale(page);
    await button(page, 'Tortilla aliñada').click();
    await button(page, 'Café negro pequeño').click();
    await button(page, 'Más').click();
    await button(page, 'Orden para llevar').click();
    // One paper for the kitchen, the other for the bar.
    await page.getByText('1 Tortilla aliñada').waitFor();
    await page.getByText('1 Café negro pequeño').waitFor();
    await button(page, 'Cerrar').click();
    // Kept before billing, because afterwards the order should be gone from the list, and
    // `toContain` looks for this very object.
    const order = shop.documents.at(-1);
    await button(page, 'Facturar').click();
    await pay(page, '₡ 0.00');
    await registered(page).waitFor();
    // 1,700 + 900, and 10 % of service on what they cost without their tax of 13 %.
    expect(shop.sales.at(-1)).toMatchObject({ total: 2830.09, sale_from_id: 3, sale_from_order_id: order?.id });
    expect(shop.documents).not.toContain(order);
  },
  { edition: 7 },
);

journey(
  'a hand scanner sells what it reads, also over the dialog of another item, but nothing once the sale is being paid',
  async (page, { shop }) => {
    const scan = (name: string) =>
      scanCode(page, shop.products.find((product) => product.name === name)?.bar_code ?? '');
    await signIn(page);
    await openSale(page);
    await button(page, RICE).waitFor();
    await scan(RICE);
    await page.getByTestId('cart-total').getByText('₡ 1,150.00').waitFor();
    await button(page, 'Huevos medianos Monte Azul cartón 30').click();
    const boxes = page.getByPlaceholder('Cantidad de cajas');
    await boxes.waitFor();
    await scan(TUNA);
    // An empty field shows that the digits of the code didn't land in it, although its dialog was
    // open.
    expect(await boxes.inputValue()).toBe('');
    await page.getByRole('dialog').getByRole('button', { name: 'Atras' }).click();
    await page.getByTestId('cart-total').getByText('₡ 2,040.00').waitFor();
    await button(page, 'Facturar').click();
    await page.getByLabel('Monto Efectivo').click();
    await scan(SAUCE);
    await page.getByText('¡El producto no se agregó!').waitFor();
    // Still the 1,150 + 890 that the field held before the scan: the code neither changed the
    // amount nor added the sauce.
    expect(await page.getByLabel('Monto Efectivo').inputValue()).toBe('2040');
  },
  { viewport: TABLET },
);

journey('an amount that is typed right after a click takes the place of the one before', async (page) => {
  await sellRice(page);
  const cash = page.getByLabel('Monto Efectivo');
  // A shorter amount follows a longer one: if the click only set the caret at the end, 20 typed
  // after 2000 would read 200020. Leaving the field each time makes the next click enter it anew.
  for (const amount of ['2000', '20', '25']) {
    await cash.click();
    await page.keyboard.type(amount);
    expect(await cash.inputValue()).toBe(amount);
    await cash.blur();
  }
});
