/*
 * Calls the client's API functions against a test backend and checks what they put on the wire.
 * Most cases are rows of one table: a label, a call and the exact JSON text expected of it. The
 * backend records the requests it receives, and the shared test body reads back the latest one.
 * The first test looks at answers instead: which lists come with which tab, and how the answer is
 * encoded. All of them share one backend and one sign-in.
 */
import { beforeAll, expect, it } from 'vitest';
import { addCategory, addSubCategory } from '../src/api/category';
import { indexPos } from '../src/api/pos';
import { addPrinterCommand, getPrinters, selectPrinterCommand } from '../src/api/printer';
import { getProductsPos } from '../src/api/product';
import { getTableOrders, getTakeAwayOrders, updateTableOrder } from '../src/api/table';
import { testBackend } from './testing';

const bench = testBackend();
// The sign-in must come before the first test, as the calls below share this backend and none of
// them signs in by itself.
beforeAll(() => bench.signIn());

/**
 * The picture equals the old one here, and the first row expects a body without photo_url. The
 * next row replaces it with 'aGk=' and expects it to be sent.
 */
const category = { id: 3, name: 'Frescos', photo_url: 'a.png', old_photo: 'a.png', company_id: 1 };
/**
 * Spread in last by the order head row, though the expected body begins with these keys. That
 * shows the order of keys comes from updateTableOrder and not from its caller.
 */
const totals = { rest_order_id: 8, client_id: null, client_name: null, rest_table_name: '', subtotal: '10.50' };

it('sends the sale screen the list of the open tab alone, in a packed answer', async () => {
  // A list left out of the answer gives undefined and an empty one gives 0, so the expectation
  // below tells the two apart.
  const lists = async (tab: number) => {
    const { orders, proforms } = await indexPos(1, tab);
    return [orders?.length, proforms?.length];
  };
  // Tab 1 gets neither list, while tab 2 gets four orders and still no proforms.
  expect([await lists(1), await lists(2)]).toEqual([
    [undefined, undefined],
    [4, undefined],
  ]);
  // A plain fetch is used because indexPos hands back just the parsed answer, and the test needs
  // the response header.
  const address = `${bench.url}/api/v3/pos/indexPos?token=${bench.shop.users[0].token}`;
  const answer = await fetch(address, { method: 'POST', body: '{"company_id":1,"tab_selected":1}' });
  expect(answer.headers.get('content-encoding')).toBe('gzip');
});

/** Keys in order, fixed values, absent keys and kinds of flags: the body as it travels. */
it.each<[string, () => Promise<unknown>, string]>([
  [
    'category without a new picture',
    () => addCategory(category),
    '{"id":3,"name":"Frescos","old_photo":"a.png","company_id":1}',
  ],
  [
    'sub-category with one',
    () => addSubCategory({ ...category, photo_url: 'aGk=' }, 1, 9),
    '{"id":3,"name":"Frescos","photo_url":"aGk=","old_photo":"a.png","company_id":1,"category_id":9}',
  ],
  ['printers of no company', () => getPrinters(), '{}'],
  [
    'kitchen printer switch',
    () => selectPrinterCommand(1, 2, false),
    '{"company_id":1,"printer_id":2,"is_active":false}',
  ],
  [
    'kitchen printer',
    () =>
      addPrinterCommand({
        company_id: 1,
        printer_id: 0,
        name: 'Cocina',
        categories: [],
        printer_size_id: 2,
        printer_type_id: 2,
        printer_length: '',
        ethernet_printer_ip: '10.0.0.9',
        bluetooth_printer_name: '',
        bluetooth_printer_address: '',
      }),
    '{"printer_id":0,"name":"Cocina","printer_size_id":2,"printer_type_id":2,"bluetooth_printer_name":"",' +
      '"bluetooth_printer_address":"","ethernet_printer_ip":"10.0.0.9","printer_length":"","company_id":1,"categories":[]}',
  ],
  [
    'catalogue page',
    () =>
      getProductsPos({
        company_type_id: 7,
        search: 'té',
        company_id: 1,
        page: 2,
        items: 50,
        allow_negative_products: 0,
        allow_bill_product_other_company: 1,
      }),
    '{"company_type_id":7,"search":"té","company_id":1,"page":2,"items":50,"allow_negative_products":0,' +
      '"allow_bill_product_other_company":1}',
  ],
  [
    'tables',
    () => getTableOrders('', 1, 0, 0, 1000),
    '{"search":"","company_id":1,"lounge_id":0,"page":0,"items":1000}',
  ],
  ['take-away orders', () => getTakeAwayOrders('', 1, 3), '{"search":"","company_id":1,"page":3,"items":15}'],
  [
    'order head built in another order',
    () =>
      updateTableOrder({
        total_dolar: 0,
        total_service_tax: 1,
        percent_service_tax: '10.00',
        apply_service_tax: 1,
        total: 12,
        total_tax: 1.4,
        is_general_discount: 0,
        total_discount: 0,
        discount_percent: 0,
        ...totals,
      }),
    '{"rest_order_id":8,"client_id":null,"client_name":null,"rest_table_name":"","subtotal":"10.50","discount_percent":0,' +
      '"total_discount":0,"is_general_discount":0,"total_tax":1.4,"total":12,"apply_service_tax":1,' +
      '"percent_service_tax":"10.00","total_service_tax":1,"total_dolar":0}',
  ],
])('sends the %s whole and in order', async (_name, send, body) => {
  // Waiting for the answer ensures that the request has been recorded before the last one is read.
  await send();
  // Comparing text is stricter than toEqual: it fails when keys change places or when 1 turns into
  // "1" or true, and toEqual would overlook the order of keys.
  expect(JSON.stringify(bench.requests.at(-1)?.body)).toBe(body);
});
