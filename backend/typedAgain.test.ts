/*
 * Checks that a record typed a second time, into the form for a new one, neither spoils the stored
 * one nor multiplies when a save goes wrong. FORMS tells for each form how to fill it in and how
 * to read what is stored, and the two tests at the end run over that table. Both fill in a form,
 * put a trouble on the bench, save, change something and save the same screen again, then compare
 * the stored rows with those from before. The records are not renewed between tests, so the
 * comparison is with a snapshot and not with fixed counts.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { AddCompany } from '../src/admin/company/AddCompany';
import { AddCoupon } from '../src/admin/coupons/AddCoupon';
import { AddUser } from '../src/admin/people/AddUser';
import { addCoupon, getCoupons } from '../src/api/coupon';
import { getCustomers } from '../src/api/customer';
import { getLounges } from '../src/api/lounge';
import { addModifier, getModifiers } from '../src/api/modifier';
import { getPriceList } from '../src/api/priceList';
import { getPrinters, getPrintersCommand, indexPrinter } from '../src/api/printer';
import { getProducts } from '../src/api/product';
import { getProviderPage } from '../src/api/provider';
import { getTables } from '../src/api/table';
import { getUsers } from '../src/api/user';
import { WorkshopConstants as Is } from '../src/api/workshop/constants';
import { PackageEditor } from '../src/carwash/packages/PackageEditor';
import { categories } from '../src/catalogue/categories';
import { type Draft, Groups } from '../src/catalogue/groups/Groups';
import { AddModifier } from '../src/catalogue/modifiers/AddModifier';
import { PriceListEditor } from '../src/catalogue/priceLists/PriceListEditor';
import { AddProduct } from '../src/catalogue/product/AddProduct';
import type { Form } from '../src/core/Form';
import { storedCompanies } from '../src/core/session';
import { AddCustomer } from '../src/customers/AddCustomer';
import { AddProvider } from '../src/customers/providers/AddProvider';
import { QuickCustomer } from '../src/customers/QuickCustomer';
import { AddPrinter } from '../src/printers/AddPrinter';
import { AddPrinterCommand } from '../src/printers/AddPrinterCommand';
import { AddLounge } from '../src/restaurant/setup/AddLounge';
import { AddTable } from '../src/restaurant/setup/AddTable';
import type { Trouble } from './server';
import { answer, idle, testBackend } from './testing';

const bench = testBackend(7);
// Signing in looks the person up in `bench.shop`, which testBackend fills only in its `beforeAll`,
// so this has to wait for a hook.
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/** Everybody and everything that is stored of a kind, in all its pages. */
type Stored = () => Promise<{ id: unknown }[]>;
/**
 * One new form, filled in and ready to save. `save` is called twice on the same screen, so
 * whatever the screen keeps from the first try is still there at the second.
 */
interface Writing {
  save: () => Promise<unknown>;
  /** Something is corrected before the next try. */
  correct: () => void;
  /** Changes all that such a record is told apart by, to something that is nowhere else. */
  rename: (word: string) => void;
}

/** Puts another text into several fields of a form. */
const renamed =
  <Values extends object>(form: Form<Values>, ...fields: (keyof Values)[]) =>
  (word: string) => {
    // All the fields get the same word. The cast switches off the check of the value's type, so
    // name only fields that hold text.
    for (const field of fields) form.set(field, word as never);
  };

/** Types a record that is there once more into the form for a new one. */
function typed<Values extends object>(fresh: Form<Values>, known: Form<Values>): void {
  // Copies what the known form holds at this moment. Screens that load something with `start` must
  // have done so before, or the copy misses what that changes.
  for (const [key, value] of Object.entries(known.values)) fresh.set(key as keyof Values, value as never);
}

/**
 * The path serves twice: the trouble is aimed at it, and the first test looks for a request that
 * begins with it. `write` runs inside a test, after the sign-in, because it reads the shop and
 * asks the back end. Some `stored` functions hand out the shop's own live rows and others ask
 * through the app, so a caller that compares whole rows has to copy them first.
 */
const FORMS: Record<string, [path: string, stored: Stored, write: () => Promise<Writing>]> = {
  company: [
    'company/addCompany',
    async () => bench.shop.companies,
    async () => {
      const [fresh, known] = [new AddCompany(null), new AddCompany(bench.shop.companies[0])];
      for (const { types } of [fresh, known]) await types.start();
      typed(fresh.form, known.form);
      return {
        save: fresh.addCompany,
        // A field outside `rename`: the second try differs from the first but still carries the
        // names of the stored record.
        correct: () => fresh.form.set('main_phone', '2222-0000'),
        rename: renamed(fresh.form, 'name', 'trade_name', 'ced_juridical'),
      };
    },
  ],
  coupon: [
    'coupon/addCoupon',
    () => getCoupons(1),
    async () => {
      const partner = bench.shop.customers.find((customer) => customer.company_id === 1 && customer.is_partner);
      const values = { company_id: 1, partner_id: partner?.id ?? 0, color: '#4CAF50', name: 'Verano', value: '5' };
      // There must be a coupon to type once more. As `write` runs anew for each test, the check on
      // the length keeps it from adding another every time.
      if ((await getCoupons(1)).length === 0) await addCoupon({ id: 0, ...values });
      const [fresh, known] = [new AddCoupon(null), new AddCoupon((await getCoupons(1))[0])];
      for (const screen of [fresh, known]) await screen.start();
      typed(fresh.form, known.form);
      return { save: fresh.addCoupon, correct: () => fresh.selectColor(3), rename: renamed(fresh.form, 'name') };
    },
  ],
  user: [
    'user/add_user',
    async () => bench.shop.users,
    async () => {
      const [fresh, known] = [new AddUser(null), new AddUser((await getUsers('admin@', 1, 0))[0])];
      for (const { roles } of [fresh, known]) await roles.start();
      typed(fresh.form, known.form);
      // The rows that the back end lists carry no password, and it refuses a new person without
      // one, so both fields are filled here after the copy.
      for (const field of ['password', 'confirm_password'] as const) fresh.setPassword(field, 'tomada-1');
      return {
        save: fresh.addUser,
        correct: () => fresh.form.set('role_index', 1),
        // The email can't take the bare word as `renamed` would give it, so the address is built
        // around it. The back end tells people apart by this field; the name changes too, so that
        // the word shows in both.
        rename: (word) => {
          fresh.form.set('name', word);
          fresh.form.set('email', `${word}@tarvelo.cr`);
        },
      };
    },
  ],
  customer: [
    'customer/addCustomer',
    async () => bench.shop.customers,
    async () => {
      const [fresh, known] = [new AddCustomer(null), new AddCustomer((await getCustomers('', 1, 0))[0])];
      for (const { lists } of [fresh, known]) await lists.start();
      typed(fresh.form, known.form);
      return {
        save: fresh.saveCustomer,
        correct: () => fresh.form.set('phone', '8888-0000'),
        rename: renamed(fresh.form, 'name', 'identification'),
      };
    },
  ],
  'customer in the short form': [
    'customer/addQuickCustomer',
    async () => bench.shop.customers,
    async () => {
      // This screen starts from a company and takes no record, so there is no second form to copy
      // from. The fields are filled one by one from the first customer, with null turned into an
      // empty text.
      const fresh = new QuickCustomer(storedCompanies()[0], () => undefined);
      await fresh.create();
      const [{ name, identification, email }] = await getCustomers('', 1, 0);
      fresh.form.set('name', name ?? '');
      fresh.form.set('identification', identification ?? '');
      fresh.selectType(0);
      fresh.form.set('email', email ?? '');
      return {
        save: fresh.saveCustomer,
        correct: () => fresh.form.set('phone', '8888-0000'),
        rename: renamed(fresh.form, 'name', 'identification'),
      };
    },
  ],
  provider: [
    'provider/addProvider',
    () => getProviderPage('', 1, 0),
    async () => {
      const companies = storedCompanies().slice(0, 1);
      const [known] = await getProviderPage('', 1, 0);
      const fresh = new AddProvider(null, companies);
      typed(fresh.form, new AddProvider(known, companies).form);
      return {
        save: fresh.save,
        correct: () => fresh.form.set('observation', 'Entrega los martes'),
        rename: renamed(fresh.form, 'company_name', 'ced_juridical'),
      };
    },
  ],
  product: [
    'product/addProduct',
    async () => bench.shop.products,
    async () => {
      const [product] = await getProducts('', 1, 0, 0);
      // The row null gives the form for a new product, the stored row the one to copy from;
      // company and service are the same for both.
      const [fresh, known] = [null, product].map(
        (row) => new AddProduct({ company_index: 0, product: row, service: 0 }),
      );
      for (const { lists } of [fresh, known]) await lists.start();
      typed(fresh.form, known.form);
      return {
        save: fresh.addProduct,
        correct: () => fresh.form.set('product_quantity', '5'),
        rename: renamed(fresh.form, 'product_name', 'bar_code', 'product_code'),
      };
    },
  ],
  'group of add-ons': [
    'modifier/addModifier',
    () => getModifiers('', 1),
    async () => {
      // Makes a group only where none is stored, so that the form below has one to copy and later
      // tests don't pile up more.
      if (!(await getModifiers('', 1)).length) {
        await addModifier(0, '#4CAF50', 'Leches', 1, [{ name: 'Soya', price: '300', add: 1 }]);
      }
      const fresh = new AddModifier(null);
      typed(fresh.form, new AddModifier((await getModifiers('', 1))[0]).form);
      return {
        save: fresh.addModifier,
        correct: () => fresh.selectColor('#F44336'),
        rename: renamed(fresh.form, 'name'),
      };
    },
  ],
  'price list': [
    'priceList/addPriceList',
    () => getPriceList(1),
    async () => {
      // `true` opens the first stored price list, `false` an empty one. Each call builds its own
      // editor, so the two forms share no values.
      const editor = async (known: boolean) =>
        new PriceListEditor(storedCompanies(), known ? (await getPriceList(1))[0] : null, () => undefined);
      const fresh = await editor(false);
      typed(fresh.form, (await editor(true)).form);
      return {
        save: fresh.addList,
        correct: () => fresh.form.set('percent', '35'),
        rename: renamed(fresh.form, 'name'),
      };
    },
  ],
  category: [
    'category/addCategory',
    async () => bench.shop.categories.filter(({ id }) => id > 0),
    async () => {
      const screen = new Groups(categories, 0, false);
      await screen.list.start();
      await screen.addGroup();
      // The draft with id 0 is the new group, and it is asked for after `addGroup` has run. It
      // gets the name of the first category in the list.
      const draft = screen.draftOf('group', 0) as Draft;
      draft.setName(screen.list.rows?.[0].name ?? '');
      return {
        save: () => screen.save(draft),
        correct: () => draft.photo.take({ uri: 'a.jpg', base64: 'bnVldmE=' }),
        rename: draft.setName,
      };
    },
  ],
  'package of a car wash': [
    'setting/add_service',
    async () => bench.shop.garage.services,
    async () => {
      const type = Is.SERVICE_TYPE_CARWASH;
      const none = { id: 0, name: '', service_type_id: type, company_items: [], value: '' };
      const [known, fresh] = [0, 1].map(() => new PackageEditor(none, 1, type));
      for (const { form } of [known, fresh]) form.set('name', 'Lavado express');
      // Stores the first package through an editor of its own, and only if there is none yet. It
      // happens before the test sets its trouble, so this save goes through undisturbed.
      if (!bench.shop.garage.services.length) await known.save();
      // Nothing is corrected here: the second save sends the form just as it stood at the first.
      return { save: fresh.save, correct: () => undefined, rename: renamed(fresh.form, 'name') };
    },
  ],
  'receipt printer': [
    'print/addPrinter',
    getPrinters,
    async () => {
      const lists = await indexPrinter();
      const fresh = new AddPrinter(null, lists);
      // Rows whose id is not above 0 are passed over. If no other is left, the form to copy from
      // is an empty one.
      const known = (await getPrinters()).find(({ id }) => id > 0) ?? null;
      typed(fresh.form, new AddPrinter(known, lists).form);
      return {
        save: () => fresh.draft.save(),
        correct: () => fresh.form.set('printer_length', '42'),
        rename: renamed(fresh.form, 'name', 'ethernet_printer_ip'),
      };
    },
  ],
  table: [
    'table/addTable',
    async () => bench.shop.tables,
    async () => {
      const fresh = new AddTable(null);
      typed(fresh.form, new AddTable((await getTables(1, 0))[0]).form);
      return {
        save: fresh.save,
        correct: () => fresh.form.set('observation', 'Junto a la ventana'),
        rename: renamed(fresh.form, 'name'),
      };
    },
  ],
  lounge: [
    'lounge/addLounge',
    async () => bench.shop.lounges,
    async () => {
      const [fresh, known] = [new AddLounge(null), new AddLounge((await getLounges(1))[0])];
      for (const screen of [fresh, known]) await screen.start();
      await fresh.selectCompany(0);
      // Only the name is taken over from the stored lounge. The company is chosen first and
      // awaited, and `correct` later applies a table instead of changing a text.
      fresh.form.set('name', known.form.values.name);
      return {
        save: fresh.save,
        correct: () => fresh.applyTable(0, true),
        rename: renamed(fresh.form, 'name'),
      };
    },
  ],
  'kitchen printer': [
    'print/addPrinterCommand',
    () => getPrintersCommand(1),
    async () => {
      const { printer_size } = await indexPrinter();
      const [row] = await getPrintersCommand(1);
      const [fresh, known] = [null, row].map((printer) => new AddPrinterCommand(printer, printer_size, 0));
      // Both screens load their categories before the copy, the new one as well, since it is the
      // one that gets saved.
      for (const screen of [fresh, known]) await screen.categories.start();
      typed(fresh.form, known.form);
      return {
        save: () => fresh.draft.save(),
        correct: () => fresh.form.set('printer_length', '42'),
        rename: renamed(fresh.form, 'name', 'ethernet_printer_ip'),
      };
    },
  ],
};

/** All that is asked meanwhile is answered with yes. */
async function done(saving: Promise<unknown>): Promise<void> {
  // The save can't simply be awaited: it may stand still at a question until somebody answers.
  // Each turn lets the requests settle and then answers what is open, if anything is, so up to
  // five questions in a row are dealt with.
  for (let turns = 0; turns < 5; turns++) {
    await idle();
    answer();
  }
  await saving;
}

describe.each(Object.entries(FORMS))('a %s that is there already, typed once more', (_, [path, stored, write]) => {
  it.each<[string, trouble: Trouble]>([
    ['without a connection', { path: '', answer: 'drop' }],
    ['as the connection breaks', { path, answer: 'drop', times: 1 }],
    ['and its answer is lost', { path, answer: 'lost', times: 1 }],
    ['and its answer can’t be read', { path, answer: 'garbled', times: 1 }],
  ])('saved %s, and then once more, stays as it was', async (_trouble, trouble) => {
    const { save, correct } = await write();
    // Taken after `write`, which may itself have stored a record to copy. It goes through JSON
    // because `stored` may return the live rows; without a copy, a spoiled row would be compared
    // with itself and pass.
    const before = JSON.parse(JSON.stringify(await stored())) as { id: unknown }[];
    // A copy goes in, as `times` is counted down once the trouble has struck, and the row of the
    // table should stay as written.
    bench.trouble.push({ ...trouble });
    await done(save());
    bench.trouble.length = 0;
    correct();
    await done(save());
    // Guards against an empty success: if the form held the record back by itself, nothing would
    // be stored twice and the checks below would pass without testing anything.
    expect(bench.requests.some((request) => request.path.startsWith(path))).toBe(true);
    const after = await stored();
    // A row that has vanished fails here too, since `find` then gives undefined.
    for (const row of before) expect(after.find(({ id }) => id === row.id)).toEqual(row);
    // The back end may refuse the copy or store it as one more record, so both are allowed: from 3
    // rows it may come to 3 or 4, but 5 means that each try made its own.
    expect(after.length - before.length).toBeLessThan(2);
  });

  it.each(['lost', 'garbled'] as const)(
    'under a new name is one record after a %s answer and another name',
    async (answer) => {
      // Inside this test `answer` is the kind of trouble and hides the imported function; `done`
      // still calls the imported one.
      const { save, rename } = await write();
      const before = (await stored()).map(({ id }) => id);
      // The new name goes in before the first try, which is stored although its answer gets lost
      // or can't be read. The second try then arrives with another name, as "lost1" followed by
      // "lost2".
      rename(`${answer}1`);
      bench.trouble.push({ path, answer, times: 1 });
      await done(save());
      rename(`${answer}2`);
      await done(save());
      const made = (await stored()).filter(({ id }) => !before.includes(id));
      // Two rows would mean that the second try made a record of its own, none that neither was
      // stored.
      expect(made).toHaveLength(1);
      // The fields differ from form to form, so the word is looked for in the whole row as text.
      // The second name must be there and the first gone, which shows that the one record was
      // changed.
      expect(JSON.stringify(made)).toContain(`${answer}2`);
      expect(JSON.stringify(made)).not.toContain(`${answer}1`);
    },
  );
});
