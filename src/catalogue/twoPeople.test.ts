/*
 * Hands twoPeople one entry per catalogue form, each with the steps for two different edits of the
 * same stored record. An entry opens a screen on the first row that the API lists for company 1,
 * makes one edit or the other on it, saves, and reads the record back through the API. What `both`
 * expects combines values from the two edits, so a save that wrote back a whole stale record would
 * fail it. The entries share the one test back end, and each removes its own record by the id it
 * has at that moment.
 */
import { expect } from 'vitest';
import { answer, testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { getCategories } from '../api/category';
import { addModifier, deleteModifier, getModifiers } from '../api/modifier';
import { deletePriceList, getPriceList } from '../api/priceList';
import { deleteProduct, getProducts, type ProductRow } from '../api/product';
import { storedCompanies } from '../core/session';
import { categories } from './categories';
import { type Draft, Groups } from './groups/Groups';
import { AddModifier } from './modifiers/AddModifier';
import { PriceListEditor } from './priceLists/PriceListEditor';
import { AddProduct } from './product/AddProduct';
import { withPhoto } from './product/photos';
import { setProductCost, setProductPrice } from './product/pricing';

const bench = testBackend();

const product = async () => (await getProducts('', 1, 0, 0))[0];
const modifier = async () => (await getModifiers('', 1))[0];
const priceList = async () => (await getPriceList(1))[0];
const category = async () => (await getCategories(1, ''))[0];

twoPeople(
  bench,
  {
    'group of add-ons': form({
      async open() {
        // The group is created only when there is none, and with one option, because the second
        // edit removes the option at index 0. It is read again afterwards, so that the screen gets
        // the stored row.
        if (!(await modifier())) await addModifier(0, '#4CAF50', 'Leches', 1, [{ name: 'Soya', price: '300', add: 1 }]);
        return new AddModifier(await modifier());
      },
      save: (screen) => screen.addModifier(),
      mine(screen) {
        screen.openOptionModal();
        screen.option.load({ name: 'Con queso', price: '500' });
        screen.addOption();
      },
      theirs({ form, removeOption }) {
        form.set('name', 'Extras');
        removeOption(0);
      },
      async stored() {
        // With no group left this gives undefined for both fields instead of throwing.
        const { name, modifier_option } = (await modifier()) ?? {};
        return { name, options: modifier_option?.map((option) => option.name) };
      },
      both: { name: 'Extras', options: expect.arrayContaining(['Con queso']) },
      remove: async () => deleteModifier((await modifier()).id),
    }),
    'price list': form({
      open: async () => new PriceListEditor(storedCompanies(), await priceList(), () => undefined),
      save: (screen) => screen.addList(),
      // Three decimals on purpose: 7.125 has to come back as 7.13.
      mine: ({ form }) => form.set('percent', '7.125'),
      theirs: ({ form }) => form.set('name', 'Mayoristas'),
      stored: priceList,
      both: { name: 'Mayoristas', percent: '7.13' },
      remove: async () => deletePriceList(1, (await priceList()).id),
    }),
    product: form({
      async open() {
        const screen = new AddProduct({ company_index: 0, product: await product(), service: 0 });
        // Awaited before the screen is handed over, so that no edit runs while the lists are still
        // starting.
        await screen.lists.start();
        return screen;
      },
      save: (screen) => screen.addProduct(),
      mine: ({ change }) => change({ stock_min: '7' }),
      theirs(screen) {
        screen.price(setProductCost, '1000');
        // Set after the cost, so that 1500 is the last value given to the price.
        screen.price(setProductPrice, '1500');
        screen.change({ cabys: bench.shop.cabys[1] });
      },
      async stored() {
        // Number lets '7' and 7 compare as equal. A product that is gone gives NaN and undefined
        // here, not an exception.
        const { stock_min, price, cabys } = (await product()) ?? ({} as ProductRow);
        return { stock_min: Number(stock_min), price: Number(price), cabys: cabys?.code };
      },
      both: { stock_min: 7, price: 1500 },
      remove: async () => deleteProduct((await product()).id ?? 0, '', 1, 0, 0),
    }),
    'product with photos': form({
      async open() {
        const screen = new AddProduct({ company_index: 0, product: await product(), service: 0 });
        await screen.lists.start();
        return screen;
      },
      save: (screen) => screen.addProduct(),
      mine: ({ form }) => form.set('photos', withPhoto(form.values.photos, { uri: 'file:a', base64: 'iVBORa' })),
      back: ({ form, activeImage }) => activeImage(form.values.photos.length - 1),
      theirs({ form, changeCheckImage }) {
        form.set('photos', withPhoto(form.values.photos, { uri: 'file:b', base64: 'iVBORfrente' }));
        // The index is read after the photo was set, so it counts the new one: with one photo
        // before, it is 1.
        changeCheckImage(form.values.photos.length - 1);
      },
      stored: async () => (await product())?.photos,
      both: [{ main: 0 }, { main: expect.any(Number) }, { main: expect.any(Number) }],
    }),
    category: form({
      async open() {
        const screen = new Groups(categories, 0, false);
        await screen.list.start();
        const [row] = screen.list.rows ?? [];
        screen.edit('group', row, null);
        // The draft exists only once edit has been called for that row. It travels with its screen
        // because saving needs the two together.
        return { screen, draft: screen.draftOf('group', row.id) as Draft };
      },
      save: ({ screen, draft }) => screen.save(draft),
      mine: ({ draft }) => draft.setName('Licores'),
      back: ({ draft }) => draft.setName('Abarrotes'),
      theirs: ({ draft }) => draft.photo.take({ uri: 'a.jpg', base64: 'bnVldmE=' }),
      stored: category,
      both: { name: 'Licores', photo_url: expect.any(String) },
      async remove() {
        const screen = new Groups(categories, 0, false);
        // Not awaited yet: answer() has to run while the removal is pending, and an await here
        // would keep it from being reached.
        const removal = screen.remove('group', await category());
        answer();
        await removal;
      },
    }),
  },
  'gerencia@tarvelo.cr',
);
