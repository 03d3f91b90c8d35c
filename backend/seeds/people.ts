/*
 * Builds the companies, users, taxpayers and customers of a demonstration shop. The edition number
 * picks the company's name and adjusts the users' rights, while customers depend on the company id
 * alone. Taxpayers are made once, when the module loads, by crossing lists of first and last names
 * after a few firms; customersOf then takes a fixed part of them, so a customer can also be found
 * among the taxpayers, except for the exempt one. Many values come from positions in these lists,
 * so adding or moving a name changes identifications, genders and ids further on.
 */
import type { Company } from '../../src/api/session';
import type { StoredCustomer, User } from '../records';

/** Name, legal number and the place of the second shop. */
const COMPANIES: Record<number, [name: string, legal: string, branch: string]> = {
  0: ['Comercial La Sabana', '3-101-456789', 'Heredia'],
  1: ['Taller Hermanos Solano', '3-101-456790', 'Alajuela'],
  3: ['Clínica Santa Elena', '3-101-456791', 'Escazú'],
  5: ['Reparaciones El Circuito', '3-101-456792', 'Cartago'],
  7: ['Restaurante El Higuerón', '3-101-456793', 'Santa Ana'],
  10: ['Ferretería El Martillo', '3-101-456794', 'Grecia'],
  11: ['Consultores Brenes y Mora', '3-101-456795', 'Liberia'],
  12: ['ASADA San Rafael', '3-002-456796', 'San Josecito'],
  16: ['Lavacar La Pista', '3-101-456797', 'Curridabat'],
};

/**
 * Gives two shops of one business, with ids 1 and 2 in that order. The ids are the same in each
 * edition, and the users' company lists refer to them.
 */
export function companiesOf(edition: number): Company[] {
  // An edition without an entry borrows the names of edition 0, but company_type_id below still
  // carries the number that was asked for.
  const [name, ced_juridical, branch] = COMPANIES[edition] ?? COMPANIES[0];
  const company = {
    ced_juridical,
    company_type_id: edition,
    country_id: 47,
    currency: '₡',
    second_phone: '',
    cell_phone: '8700-4521',
    email: 'facturas@tarvelo.cr',
    website: 'www.tarvelo.cr',
    social_reazon: `${name} S.A.`,
    trade_number: 'Autorizada mediante resolución DGT-R-033-2019 del 20 de junio de 2019',
    invoice: '4501',
    invoice_legend: 'Gracias por su compra',
  };
  // The shared fields are spread first and the shop's own follow. Both shops therefore have the
  // same legal number and currency, and differ in name, main phone, address, photo and invoice
  // prefix.
  return [
    {
      ...company,
      id: 1,
      name,
      short_name: name,
      photo_url: `${name.replaceAll(' ', '-')}.png`,
      main_phone: '2290-1122',
      address: 'San José, Mata Redonda, 200 metros al oeste de la Contraloría',
      invoice_prefix: 'A-',
    },
    {
      ...company,
      id: 2,
      name: `${name}, ${branch}`,
      short_name: branch,
      photo_url: null,
      main_phone: '2260-7788',
      address: `${branch}, 50 metros al sur del parque central`,
      invoice_prefix: 'B-',
    },
  ];
}

/** Everything but what turns home into another panel, and what narrows the figures to one's own. */
const ALL = `addaccountsreceivablesale addcash addcategory addcompany addcustomer adddevicerepair addproduct
 addproductpricelist addproform addprovider addrefunds addreservation addrestorder addsalebycreditbyuser adduser
 applysign asigncash changeproductsaleprice changeseller configcupons configlounge configmodifier configprinter
 configtables confirmreservation deletecash deletecategory deletecompany deletecustomer deletedevicerepair
 deleteproduct deleteproductpricelist deleteproform deleteprovider deletereservation deleterestorderstotable
 deleteuser detailreservation editcategory editcompany editcustomer editdevicerepair editemailandpassword
 editnamefromproducttosale editproduct editproductpricelist editprovider editreservation editsalesinvoicetemplate
 edituser electronicbillingdocumentreception possalepayment possendsale seeaccountsreceivablereport
 seeaccountstopayreport seecash seecategory seeccurrency seecompany seecontrolpanel seecustomer seedashboardcharts
 seeelectronicbillingsettings seeinstalationorder seekitchen seeoffline seepossale seepossold seeproduct
 seeproductreport seereservation seeselesreport seeservicestaxreport seeuser viewproductpricelist viewreceivablelist
 viewsellerlistinreceivablelist`;
/**
 * Line breaks inside these lists count as separators, because slugs splits on any run of white
 * space.
 */
const CASHIER = `addcustomer editcustomer seecustomer seepossale possalepayment seepossold seecash seeproduct
 addaccountsreceivablesale viewreceivablelist addrestorder seereservation seedashboardcharts`;
const SELLER = `addcustomer seecustomer seepossale possendsale addproform seeproduct viewproductpricelist addrestorder
 seedashboardcharts viewtotalsbyuserdashboardandsaleshistory`;

/** In a practice the cashier receives the patients, and the seller is the second doctor. */
const PRACTICE = 'seereservation detailreservation addreservation editreservation deletereservation confirmreservation';

/**
 * The text must not begin or end with white space, or split would yield an empty slug there. That
 * is why the optional rights are joined with their own leading space, and only when there are
 * some.
 */
const slugs = (text: string) => text.split(/\s+/).map((slug) => ({ slug }));

/** The mailbox names the password and the first token too. */
const person = (
  id: number,
  name: string,
  mailbox: string,
  pin: string,
  rights: string,
  more?: Partial<User>,
): User => ({
  id,
  name,
  email: `${mailbox}@tarvelo.cr`,
  password: `${mailbox}123`,
  pin,
  identification: `10${id}230${id}45`,
  phone: `8888-${pin}`,
  photo_url: null,
  type_id: 'administrador',
  address: 'San José',
  gender: 'F',
  commission: 0,
  medical_speciality_id: null,
  token: `${mailbox}-token`,
  companies: [1],
  permission: slugs(rights),
  ...more,
});

/**
 * These rights are written out in full and take nothing from the edition, since the technician
 * exists in a single one.
 */
const TECHNICIAN = 'createinstalationorder seecustomer seeproduct';

/**
 * User ids are fixed at 1 to 5, and other seeds count on them: repairs are assigned to 1, 2 and 3
 * in the first company and to 4 in the second, whose companies list holds both.
 */
export function usersOf(edition: number): User[] {
  // The right to see measures is added for edition 12 alone, and goes to both users who hold the
  // full list.
  const all = edition === 12 ? `${ALL} seemeasure` : ALL;
  // The leading space keeps the last right of the cashier or seller apart from the first one of
  // the practice. In other editions the empty string leaves their lists as they are.
  const more = edition === 3 ? ` ${PRACTICE}` : '';
  // The object is built for any edition but enters the list below only for edition 0. Its last
  // argument overrides the defaults of person, which would otherwise make the user an
  // administrator.
  const technician = person(5, 'Esteban Núñez Araya', 'instalaciones', '5555', TECHNICIAN, {
    type_id: 'técnico',
    gender: 'M',
  });
  return [
    person(1, 'Ana Mora Jiménez', 'admin', '1234', all, { photo_url: 'ana-mora.png' }),
    person(2, 'Luis Vargas Solís', 'caja', '2222', CASHIER + more, { type_id: 'cajero', gender: 'M' }),
    person(3, 'Karla Rojas Chaves', 'ventas', '3333', SELLER + more, {
      type_id: 'vendedor',
      photo_url: 'karla-rojas.png',
    }),
    person(4, 'Marcela Quesada Brenes', 'gerencia', '4444', all, { companies: [1, 2] }),
    ...(edition === 0 ? [technician] : []),
  ];
}

export const IDENTIFICATION_TYPES = [
  { id: 1, code: '01', name: 'Cédula Física' },
  { id: 2, code: '02', name: 'Cédula Jurídica' },
  { id: 3, code: '03', name: 'DIMEX' },
  { id: 4, code: '04', name: 'NITE' },
];

/**
 * Women's and men's names alternate, starting with a woman's, and womansName relies on it: an even
 * place means a woman. Insert new names in pairs, or the gender of those that follow is reversed.
 * A firm matches no first name, so findIndex gives -1 and the answer is false.
 */
const FIRST = `María José, Carlos, Andrea, Luis Diego, Sofía, Esteban, Gabriela, Jorge, Daniela, Marco Antonio, Valeria,
 Rodrigo, Silvia, Kenneth, Laura, Óscar, Natalia, Randall, Paola, Minor`.split(/,\s+/);
const LAST =
  `Rodríguez Vargas, Jiménez Mora, Hernández Solano, Rojas Quesada, Ramírez Castro, Chaves Arias, Alfaro Núñez,
 Sánchez Villalobos, Cordero Ureña, Araya Montero, Brenes Segura`.split(/,\s+/);
const FIRMS = `Distribuidora El Roble S.A., Hotel Vista al Volcán S.A., Constructora Piedra Alta S.R.L.,
 Panadería Trigo Dorado S.A., Transportes del Norte S.A., Cooperativa de Caficultores de la Zona de los Santos R.L.,
 Lácteos La Pradera S.A., Inversiones Inmobiliarias Guanacaste Azul del Pacífico Norte S.A.`.split(/,\s+/);

/**
 * Type 1 goes with nine digits for a person, type 2 with ten for a firm, matching the ids in
 * IDENTIFICATION_TYPES. For a person in row 1, column 0 the number is 2, then 1010203 + 40961 =
 * 1051164 padded to 01051164: 201051164. The step per row exceeds the 35,710 that the columns can
 * add, so no two people share a number.
 */
interface TaxpayerSeed {
  name: string;
  identification: string;
  identification_type: number;
}

/** They take turns in the list. */
const womansName = (name: string) => FIRST.findIndex((first) => name.startsWith(first)) % 2 === 0;

/**
 * NFD first splits an accented letter into a plain one and a mark, and the filter then removes
 * only the mark: "Sofía" becomes "sofia". Without that step the whole letter would be lost. Two
 * words are kept, so a double first name uses up both and the last name does not appear.
 */
const mailbox = (name: string) =>
  name
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^a-z ]/g, '')
    .trim()
    .split(' ')
    .slice(0, 2)
    .join('.');

/** Whom the tax authority knows: the company's customers, and as many again. */
export const TAXPAYERS: TaxpayerSeed[] = [
  ...FIRMS.map((name, position) => ({
    name,
    identification: `3101${String(210345 + position * 7919)}`,
    identification_type: 2,
  })),
  ...FIRST.flatMap((first, row) =>
    LAST.map((last, column) => ({
      name: `${first} ${last}`,
      identification: `${1 + ((row + column) % 7)}${String(1010203 + row * 40961 + column * 3571).padStart(8, '0')}`,
      identification_type: 1,
    })),
  ),
];

/**
 * Ids start at company_id * 1000 + 1, so company 1 has 1001 to 1118 and company 2 has 2001 to
 * 2118. The ranges stay apart as long as a company has no more than 1000 customers.
 */
export function customersOf(company_id: number): StoredCustomer[] {
  // Keeps all 8 firms and every second person, 118 of the 228 taxpayers. With 11 last names, an
  // odd number, the places that are kept shift from row to row, so each first name remains with
  // five or six last names.
  const taxpayers = TAXPAYERS.filter((_taxpayer, position) => position < FIRMS.length || position % 2 === 0);
  // From here on, position counts the customers that were kept, not the taxpayers, so the ids have
  // no gaps.
  const customers = taxpayers.map(({ name, ...identity }, position) => ({
    ...identity,
    id: company_id * 1000 + position + 1,
    company_id,
    name,
    email: `${mailbox(name)}@correo.cr`,
    phone: `8${String(3001200 + position * 4217)}`,
    photo_url: position % 4 === 0 ? `${mailbox(name).replace('.', '-')}.png` : null,
    is_exempt: 0,
    identification_type_id: identity.identification_type,
    type_id: identity.identification_type,
    gender: womansName(name) ? 2 : 1,
    is_partner: position === 1 || position === 5 ? 1 : 0,
    civil_status_id: null,
    birth_day: null,
    birth_month: null,
    birth_year: null,
    country_id: 47,
    province_id: 1,
    canton_id: 101,
    district_id: 10108,
    company_list: [company_id],
    address: ['San José, Pavas', 'Heredia, San Pablo', 'Cartago, El Guarco', 'Alajuela, San Ramón'][position % 4],
  }));
  // The exempt customer takes the place of the first one and inherits its id, phone and address.
  // The length of the list and the other ids do not change.
  const exempt = { ...customers[0], name: 'Junta de Educación Escuela Central (exenta)', is_exempt: 1 };
  // This identification is not in TAXPAYERS, so a search there does not find the exempt customer.
  return [{ ...exempt, identification: '3008045678', email: 'junta.escuela@correo.cr' }, ...customers.slice(1)];
}
