/*
 * Fills a shop with one company's price lists, categories, add-ons, products and combos, and
 * builds the national catalogue entries that go with the goods. addCatalogue takes the goods of
 * the shop's edition, spreads each into products by kind, brand and size, and pushes the results
 * into the shop it is given. Nothing is drawn at random: ids, prices, stock and gaps all follow
 * from company_id and a running number. addCombos reads the products back from the shop, so it has
 * to run after addCatalogue for the same company.
 */
import type { CabysEntry } from '../../src/api/cabys';
import type { CabysItem, Category, Modifier, SelectedTax, Tax, TaxRate } from '../../src/api/pos';
import type { PriceListRow } from '../../src/api/priceList';
import type { UnitType } from '../../src/api/product';
import type { Shop, StoredProduct } from '../records';
import { EDITIONS, type Goods, goodsOf } from './goods';

/**
 * The order fixes the ids, and productOf takes UNITS[goods.unit - 1]. A unit inserted in the
 * middle would change the unit of goods that point behind it.
 */
export const UNITS: UnitType[] = [
  ['Unidad', 'Unid'],
  ['Kilogramo', 'Kl'],
  ['Metro', 'm'],
  ['Litro', 'L'],
  ['Gramo', 'gr'],
  ['Caja', 'cajas'],
  ['Cartón', 'cartón'],
  ['Centímetro', 'cm'],
  ['Pie', 'Pie'],
].map(([name, abbreviation], position) => ({ id: position + 1, name, abbreviation }));

export const TAXES: Tax[] = [
  { id: 1, name: 'Impuesto al Valor Agregado', code: '01', is_enable: 1 },
  { id: 2, name: 'Impuesto Selectivo de Consumo', code: '02', is_enable: 1 },
];

/**
 * TAX_RATES keeps this order, so an index found here is good there too, and the position also
 * gives the id. The 13 % rate has to stay first, because addCombos writes tax_rate_id 1 beside
 * 13.00.
 */
const RATES: [percent: number, code: string, name: string][] = [
  [13, '08', 'Tarifa general 13 %'],
  [4, '04', 'Tarifa reducida 4 %'],
  [2, '03', 'Tarifa reducida 2 %'],
  [1, '02', 'Tarifa reducida 1 %'],
  [10, '99', 'Selectivo 10 %'],
];

export const TAX_RATES: TaxRate[] = RATES.map(([percent, code, name], position) => ({
  id: position + 1,
  name,
  code,
  percent: percent.toFixed(2),
  is_enable: 1,
}));

/**
 * Only 10 belongs to the second tax; other percents go to the first. Each percent must stand in
 * RATES, since findIndex gives -1 for one that does not and tax_rate would be undefined. [10, 13]
 * gives tax 2 with rate id 5, then tax 1 with rate id 1.
 */
const selectedTaxes = (percents: number[]): SelectedTax[] =>
  percents.map((percent) => ({
    tax: TAXES[percent === 10 ? 1 : 0],
    tax_rate: TAX_RATES[RATES.findIndex(([rate]) => rate === percent)],
  }));

/** Lists and add-ons of one company have other numbers than those of the next. */
const numberIn = (company_id: number, number: number) => (company_id - 1) * 100 + number;

/** The second list gives each of its products a price of its own. */
const priceListsOf = (company_id: number): PriceListRow[] =>
  [
    { id: 1, name: 'Mayorista', apply_value: 0, remove_percent: 1, percent: '10.00' },
    { id: 2, name: 'Precio especial', apply_value: 1, remove_percent: 0, percent: '0.00' },
    { id: 3, name: 'Entrega a domicilio', apply_value: 0, remove_percent: 0, percent: '5.00' },
  ].map((list) => ({
    ...list,
    id: numberIn(company_id, list.id),
    apply_percent: 1 - list.apply_value,
    company_id,
    is_enable: 1,
  }));

const options = (first: number, names: [name: string, price: number][]) =>
  names.map(([name, price], position) => ({ id: first + position, name, price: price.toFixed(2) }));

/**
 * Goods name these groups by position, counted from 1, so the order matters as much as the ids.
 * Group and option ids must stay below 100 and apart from each other, or numberIn would run into
 * the numbers of the next company.
 */
const ADD_ONS: Modifier[] = [
  {
    id: 1,
    color: '#E57373',
    name: 'Término',
    options: options(11, [
      ['Término medio', 0],
      ['Tres cuartos', 0],
      ['Bien cocido', 0],
    ]),
  },
  {
    id: 2,
    color: '#81C784',
    name: 'Acompañamiento',
    options: options(21, [
      ['Puré de papa', 0],
      ['Ensalada verde', 0],
      ['Plátano maduro', 400],
      ['Yuca frita', 600],
    ]),
  },
  {
    id: 3,
    color: '#FFB74D',
    name: 'Extras',
    options: options(31, [
      ['Queso', 500],
      ['Huevo frito', 450],
      ['Aguacate', 800],
      ['Tocineta', 900],
    ]),
  },
];

/**
 * Groups and options are both copied before they get the company's ids, which leaves ADD_ONS as it
 * is for the next company. Option 23 becomes 123 for company 2.
 */
const addOnsOf = (company_id: number) =>
  ADD_ONS.map((group) => ({
    ...group,
    id: numberIn(company_id, group.id),
    company_id,
    options: group.options.map((option) => ({ ...option, id: numberIn(company_id, option.id) })),
  }));

/** A code of the national catalogue: 13 digits, services from 8 on. */
function cabysOf(edition: number, goods: Goods, line: number, kind: number): CabysItem {
  // Three digits hold only while an edition has at most 100 goods and stands among the first ten
  // of EDITIONS. The fourth goods of the second edition give 103, and their first kind, when not a
  // service, the code 2103010000000.
  const group = String(EDITIONS.indexOf(edition) * 100 + line).padStart(3, '0');
  return {
    code: `${goods.service ? 8 : 2}${group}${String(kind + 1).padStart(2, '0')}0000000`,
    name: `${goods.name} ${goods.kinds[kind]}`,
    tax: goods.taxes.at(-1) ?? 0,
  };
}

/** Everything that any edition sells, with the branches of the tree above it. */
export const cabysCatalogue = (): CabysEntry[] =>
  EDITIONS.flatMap((edition) =>
    goodsOf(edition).flatMap((goods, line) =>
      goods.kinds.map((_kind, kind) => {
        // Built by the same function that productOf uses, so a product's code can be found again
        // in this catalogue.
        const item = cabysOf(edition, goods, line, kind);
        const branches = [goods.service ? 'Servicios' : 'Bienes', goods.category, goods.subCategory, goods.name];
        return {
          ...item,
          id: Number(item.code.slice(0, 6)),
          cabys_category: branches.map((name, position) => {
            // Each level is named by one more leading digit. For 2103010000000 the four branches
            // have the codes 2, 21, 210 and 2103.
            const code = item.code.slice(0, position + 1);
            return { id: Number(code), level: position + 1, code, name };
          }),
        };
      }),
    ),
  );

/** Twelve digits and their check digit. */
function barcode(number: number): string {
  const digits = `744${String(number).padStart(9, '0')}`;
  // Weights 1 and 3 take turns from the left, as in EAN-13. For 100001 the digits are
  // 744000100001, the sum is 7 + 12 + 4 + 1 + 3 = 27 and the check digit 3. The outer remainder
  // turns a 10 into 0 when the sum ends in 0.
  const sum = [...digits].reduce((total, digit, position) => total + Number(digit) * (position % 2 ? 3 : 1), 0);
  return digits + ((10 - (sum % 10)) % 10);
}

/**
 * NFD splits an accented letter into the letter and its mark, and the filter then drops the mark
 * but keeps the letter. Lower case has to come before the filter, which knows no capitals.
 * 'Término medio' becomes termino-medio.png.
 */
const fileName = (text: string) =>
  `${text
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^a-z0-9 ]/g, '')
    .trim()
    .replace(/ +/g, '-')}.png`;

/** Steps of five colones, as prices are here. */
const rounded = (price: number) => Math.max(5, Math.round(price / 5) * 5);

/**
 * Sets keep the order in which names first appear, so ids follow the order of the goods. Company 1
 * has categories from 101 on, and the first one has sub-categories from 10100 on.
 */
const categoriesOf = (goods: Goods[], company_id: number): Category[] =>
  [...new Set(goods.map(({ category }) => category))].map((name, position) => ({
    id: company_id * 100 + position + 1,
    name,
    photo_url: fileName(name),
    company_id,
    sub_categories: [
      ...new Set(goods.filter(({ category }) => category === name).map(({ subCategory }) => subCategory)),
    ].map((subCategory, place) => ({
      id: (company_id * 100 + position + 1) * 100 + place,
      name: subCategory,
      photo_url: fileName(subCategory),
    })),
  }));

interface Amounts {
  /**
   * An upper limit: fewer are made when the goods run out of variations first.
   */
  products: number;
  /** Entries in price lists, over all products. */
  priceListEntries: number;
}

/** A company's catalogue: every kind once, then every kind of the next brand, so that any page shows a bit of all. */
export function addCatalogue(shop: Shop, company_id: number, { products, priceListEntries }: Amounts): void {
  const goods = goodsOf(shop.edition);
  const categories = categoriesOf(goods, company_id);
  shop.categories.push(...categories);
  const lists = priceListsOf(company_id);
  shop.price_lists.push(...lists);
  // Other editions get an empty list, and the lookup by number below then yields no modifiers for
  // their products.
  const addOns = shop.edition === 7 ? addOnsOf(company_id) : [];
  shop.modifiers.push(...addOns);
  // Leaves 100000 ids for each company. Combos begin at 90001 within that range, so products have
  // to stay below it.
  const first = company_id * 100000;
  const made: StoredProduct[] = [];
  // A round takes one variation of each goods that still has one. It ends at the wanted number or
  // after a round that added nothing, which is what left records.
  for (let round = 0, left = true; left && made.length < products; round++) {
    left = false;
    goods.forEach((item, line) => {
      // The return skips just this goods. The length is tested here as well because the limit can
      // be reached in the middle of a round.
      if (round >= item.kinds.length * item.brands.length * item.sizes.length || made.length >= products) return;
      left = true;
      made.push({
        ...productOf(shop.edition, item, line, round, first + made.length + 1, categories),
        modifiers: item.modifiers.flatMap((number) => addOns[number - 1] ?? []),
      });
    });
  }
  // Each chosen product gets two entries, hence the doubling. 250 products and 60 entries give a
  // step of 8, so 32 products spread over the whole list carry 64 entries.
  const step = Math.max(1, Math.floor((made.length * 2) / priceListEntries));
  for (let position = 0; position < made.length; position += step) {
    const product = made[position];
    product.price_list = [
      { id: lists[0].id, value: product.price },
      { id: lists[1].id, value: rounded(Number(product.price) * 0.85).toFixed(2) },
    ];
  }
  shop.products.push(...made);
}

function productOf(
  edition: number,
  goods: Goods,
  line: number,
  round: number,
  id: number,
  categories: Category[],
): StoredProduct {
  // The running number within the company, from 1 on; the remainders below use it to scatter the
  // exceptions.
  const number = id % 100000;
  // Kind changes fastest, then brand, then size. With 3 kinds and 2 brands, round 4 is the second
  // kind of the second brand in the first size, and round 6 begins the second size.
  const kind = round % goods.kinds.length;
  const brandPosition = Math.floor(round / goods.kinds.length) % goods.brands.length;
  const size = goods.sizes[Math.floor(round / goods.kinds.length / goods.brands.length)];
  const brand = goods.brands[brandPosition];
  const category = categories.find(({ name }) => name === goods.category) ?? categories[0];
  const unit = UNITS[goods.unit - 1];
  // Each further brand adds 4 % and each further kind 3 % of the base price. At 1000 and factor 1,
  // the third kind of the second brand costs 1100.
  const price = rounded(goods.price * size.factor * (1 + brandPosition * 0.04 + kind * 0.03));
  const base = `${goods.name} ${goods.kinds[kind]}`;
  // Services and dishes with add-ons are not counted, so they get a flat 500 below. Stocked goods
  // get 4 to 123, and every 23rd number has none left.
  const stocked = !goods.service && goods.modifiers.length === 0;
  return {
    id,
    company_id: category.company_id ?? 1,
    item_type: 1,
    is_service: goods.service ? 1 : 0,
    name: [base, brand, size.name].filter(Boolean).join(' '),
    brand,
    bar_code: goods.service ? '' : barcode(id),
    code: `${goods.name.slice(0, 2).toUpperCase()}${String(number).padStart(4, '0')}`,
    description: '',
    photo_url: number % 9 === 0 ? null : fileName(base),
    unit_type_id: unit.id,
    unit_type_name: unit.name,
    unit_type_abbreviation: unit.abbreviation,
    category_id: category.id,
    sub_category_id: category.sub_categories?.find(({ name }) => name === goods.subCategory)?.id ?? 0,
    category: category.name,
    price: price.toFixed(2),
    apply_iva: 1,
    selected_taxes: selectedTaxes(goods.taxes),
    quantity: !stocked ? 500 : number % 23 === 0 ? 0 : 4 + ((number * 37) % 120),
    is_fragmented: goods.fractions ? 1 : 0,
    fragments_per_unit: goods.fractions,
    current_fragment_quantity: goods.fractions ? number % goods.fractions : 0,
    price_fragment: goods.fractions ? rounded((price * 1.15) / goods.fractions).toFixed(2) : '0.00',
    discount_fragment: 0,
    discount: 0,
    utility: 25,
    max_discount: number % 12 === 0 ? 0 : 15,
    duration_time: goods.service ? '01:00:00' : '00:00:00',
    modifiers: [],
    price_list: [],
    products: [],
    cabys: number % 37 === 0 ? null : cabysOf(edition, goods, line, kind),
  };
}

const COMBOS: [name: string, price: number, dishes: string[]][] = [
  ['Combo familiar de pizza', 14900, ['Pizza suprema familiar', 'Refresco gaseoso cola 600 ml', 'Papas supremas']],
  ['Combo hamburguesa doble', 5400, ['Hamburguesa doble con queso', 'Refresco gaseoso cola 355 ml']],
  ['Combo casado del día', 4900, ['Casado con pollo', 'Batido de cas']],
  ['Combo desayuno tico', 3900, ['Gallo pinto completo', 'Café con leche']],
  ['Combo chifrijo y cerveza', 4600, ['Chifrijo tradicional', 'Cerveza rubia botella']],
  ['Combo de la casa para dos', 16900, ['Lomito a la parrilla', 'Filete de corvina al ajillo', 'Postre tres leches']],
];

/** Meals at one price. The category 0 stands for them. */
export function addCombos(shop: Shop, company_id: number): void {
  shop.categories.push({ id: 0, name: 'Combos', photo_url: 'combos.png', company_id, sub_categories: [] });
  // The shop may hold several companies, and a combo must only contain dishes of its own.
  const menu = shop.products.filter((product) => product.company_id === company_id);
  COMBOS.forEach(([name, price, dishes], position) => {
    // Product names begin with goods and kind, so a dish matches whatever brand or size follows,
    // and the first hit wins. A dish that the menu lacks is left out of the parts but stays in the
    // description.
    const parts = dishes.flatMap((dish) => menu.find((product) => product.name.startsWith(dish)) ?? []);
    // The first product of the company supplies the fields not set here, such as unit, stock and
    // utility.
    shop.combos.push({
      ...menu[0],
      id: company_id * 100000 + 90001 + position,
      item_type: 3,
      name,
      bar_code: '',
      code: `CO${position + 1}`,
      description: dishes.join(', '),
      photo_url: fileName(name),
      category_id: 0,
      category: 'Combos',
      price: price.toFixed(2),
      selected_taxes: [{ tax_id: 1, tax_rate_id: 1, percent: '13.00' }],
      modifiers: [],
      price_list: [],
      products: parts.map(({ id, name: part }) => ({ id, name: part, quantity: 1 })),
    });
  });
}
