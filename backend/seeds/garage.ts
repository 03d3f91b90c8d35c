/*
 * Fills a shop's garage for one company with services, mechanics, vehicles and repair orders, and
 * exports the catalogues and blank records they are built from. addGarage drives it: services and
 * mechanics go in first, then vehicles, then orders that point at those vehicles and, at some
 * steps, draw jobs from the services and mechanics. Brands, models, steps and clients are picked
 * from a record's position by remainders, not at random. Stored records take their ids from
 * shop.nextId(), while catalogue entries take theirs from their place in the text.
 */
import { WorkshopConstants as Is } from '../../src/api/workshop/constants';
import type { RepairOrder, SubService, SubServiceTax, Vehicle } from '../../src/api/workshop/records';
import type { Shop, StoredCustomer, StoredJob, StoredOrder } from '../records';
import { stamp } from '../saleRecord';
import { keepBill } from '../workshop/bill';
import { isCarwash, newJob, newWork } from '../workshop/garage';

/**
 * Blanks around the commas go, but empty pieces stay: an empty text gives one empty string, not an
 * empty list.
 */
const list = (text: string) => text.split(/\s*,\s*/);
/**
 * Ids count from 1 in the order of the text, so a new name belongs at the end; put in the middle,
 * it would shift the ids of all names after it.
 */
const named = (text: string) => list(text).map((name, position) => ({ id: position + 1, name }));

const STYLES = named(
  'Sedán, Hatchback, Todoterreno, SUV, Pick-up, Microbús, Camión, Motocicleta, Cuadraciclo, Deportivo, Convertible',
).map((style) => ({ ...style, photo_url: `${style.name.toLowerCase()}.png` }));

/**
 * The order of the keys sets the brand ids, Toyota 1 to Mercedes-Benz 10, and the order within a
 * text sets the model ids.
 */
const MODELS: Record<string, string> = {
  Toyota: 'Corolla, Hilux, RAV4, Yaris, Land Cruiser Prado',
  Hyundai: 'Accent, Elantra, Tucson, Santa Fe, Creta',
  Nissan: 'Sentra, Frontier, X-Trail, Versa',
  Suzuki: 'Jimny, Vitara, Swift, Grand Vitara',
  Kia: 'Rio, Sportage, Picanto, Sorento',
  Mitsubishi: 'L200, Montero, Outlander, Mirage',
  Honda: 'Civic, CR-V, Fit',
  Isuzu: 'D-Max, NPR',
  Ford: 'Ranger, Escape, F-150',
  'Mercedes-Benz': 'Clase C, Sprinter',
};
/**
 * Keys must be spelled as in STYLES and models as in MODELS, since styleOf compares whole names.
 */
const BODIES: Record<string, string> = {
  Sedán: 'Corolla, Accent, Elantra, Sentra, Versa, Rio, Civic, Clase C',
  Hatchback: 'Yaris, Swift, Picanto, Mirage, Fit',
  Todoterreno: 'Land Cruiser Prado, Jimny, Montero',
  SUV: 'RAV4, Tucson, Santa Fe, Creta, X-Trail, Vitara, Grand Vitara, Sportage, Sorento, Outlander, CR-V, Escape',
  'Pick-up': 'Hilux, Frontier, L200, D-Max, Ranger, F-150',
  Microbús: 'Sprinter',
  Camión: 'NPR',
};
/**
 * A model that no body lists counts as the first style, Sedán.
 */
const styleOf = (model: string) => STYLES.find(({ name }) => list(BODIES[name] ?? '').includes(model)) ?? STYLES[0];

export const BRANDS = named(Object.keys(MODELS).join(','));
/**
 * Model ids carry their brand: the second Nissan, brand 3, is 302. An unknown brand gives an empty
 * list, because the filter drops the empty piece that list leaves.
 */
export const modelsOf = (brand_id: number) =>
  list(MODELS[BRANDS[brand_id - 1]?.name] ?? '')
    .filter(Boolean)
    .map((name, position) => ({ id: brand_id * 100 + position + 1, name }));

export const TRANSMISSIONS = named('Manual, Automática, Secuencial, CVT');
export const FUELS = named('Gasolina, Diésel, Híbrido, Eléctrico, Gas LP');
export const INSURERS = named('Seguros del Valle, Aseguradora Cordillera, Mutual del Pacífico');
const CONTACTS = 'Rebeca Chinchilla, Allan Fonseca, Pamela Rodríguez';
/**
 * The same people answer for every insurer, told apart by id: policy 2 has contacts 21, 22 and 23.
 */
export const contactsOf = (policy_id: number) =>
  list(CONTACTS).map((name, position) => ({ id: policy_id * 10 + position + 1, name }));

export const PARTS = named(
  `Antena, Radio, Parlantes, Encendedor, Cenicero, Alfombras, Tapicería, Cinturones de seguridad, Espejo interior,
 Espejo izquierdo, Espejo derecho, Escobillas, Parabrisas, Vidrio trasero, Vidrios laterales, Luces delanteras,
 Luces traseras, Direccionales, Halógenos, Emblemas, Parrilla, Bumper delantero, Bumper trasero, Placas, Tapa de gasolina,
 Copas de aros, Aros, Llanta de repuesto, Gata, Llave de ruedas, Triángulos, Extintor, Botiquín, Chaleco reflectivo,
 Herramientas, Batería, Tapa del radiador, Tapa de aceite, Bocina, Control de alarma, Llaves, Marchamo, Riteve,
 Título de propiedad, Manual del vehículo, Cobertor de batea, Roll bar, Portaequipaje, Cámara de retroceso`.replace(
    /\s+/g,
    ' ',
  ),
);

export const PHOTO_PLACES = named('Frente, Atrás, Lado izquierdo, Lado derecho, Tablero, Motor, Cajuela, Documentos');

/**
 * A pattern to copy: itemOf gives each copy its own id. The percentage has to agree with the
 * factor 1.13 used there.
 */
const VAT: SubServiceTax = {
  id: 1,
  tax_name: 'Impuesto al Valor Agregado',
  tax_rate_name: 'Tarifa general 13 %',
  percent: '13.00',
  tax_id: 1,
  tax_rate_id: 1,
};

/**
 * Each item ends in its price before tax, which itemOf cuts off after the last blank. Prices are
 * plain digits, as a comma would start another item.
 */
const REPAIRS: Record<string, string> = {
  'Frenos y suspensión':
    'Cambio de fibras 18500, Rectificar discos 24000, Cambio de amortiguadores 65000, Tramado 15000',
  'Motor y mantenimiento': `Cambio de aceite y filtro 32000, Afinamiento 45000, Cambio de faja de distribución 128000,
 Reparación general del motor 1250000, Limpieza de inyectores 38000`,
  'Sistema eléctrico': 'Revisión del alternador 22000, Cambio de batería 12000, Escaneo 20000',
  'Enderezado y pintura': 'Pintar puerta 95000, Enderezar guardabarros 70000, Pulido general 85000',
  'Aire acondicionado': 'Recarga de gas 35000, Cambio de compresor 210000',
};
/** A larger body costs more. */
const WASHES: [bodies: string, packages: Record<string, string>][] = [
  [
    'Sedán, Hatchback, Deportivo, Convertible',
    {
      'Lavado básico': 'Lavado exterior 3500, Aspirado 1500',
      'Lavado completo': 'Lavado exterior 3500, Aspirado 1500, Encerado 5000, Lavado de motor 4250',
      Detallado: 'Pulido 35000, Limpieza de tapicería 28000, Tratamiento de cuero 18000',
    },
  ],
  [
    'Todoterreno, SUV, Pick-up, Microbús, Camión',
    {
      'Lavado básico grande': 'Lavado exterior 4500, Aspirado 2250',
      'Lavado completo grande': `Lavado exterior 4500, Aspirado 2250, Encerado 7500, Lavado de motor 5000,
 Lavado de chasis 6000`,
      'Detallado grande': 'Pulido 48000, Limpieza de tapicería 36000, Tratamiento de cuero 24000',
    },
  ],
  ['Motocicleta, Cuadraciclo', { 'Lavado de moto': 'Lavado exterior 2500, Engrase de cadena 1750' }],
];

const MECHANICS = `Gerardo Ureña Mata, Warner Salas Picado, Deylin Campos Rojas, Yendry Monge Soto, Olman Zúñiga Vega,
 Steven Barrantes Mora, Ronald Espinoza Díaz`;

/**
 * Turns a text such as "Cambio de fibras 18500" into an item with its prices and tax. The net
 * 18500 becomes sut_total 18500.00 and price 20905.00; a repair gets a second price a quarter
 * higher, 23125.00 net and 26131.25 with tax, while a car wash has just the first.
 */
function itemOf(shop: Shop, service_id: number, service_type_id: number, text: string): SubService {
  // A text without a number at its end is kept whole as the name, at price 0.
  const [, name, amount] = /^(.*) (\d+)$/.exec(text) ?? ['', text, '0'];
  const price = (net: number) => ({
    id: shop.nextId(),
    cost: 0,
    is_apply_iva: 1,
    sut_total: net.toFixed(2),
    price: (net * 1.13).toFixed(2),
  });
  const net = Number(amount);
  return {
    id: shop.nextId(),
    service_id,
    name,
    apply_iva: 1,
    service_type_id,
    prices: service_type_id === Is.SERVICE_TYPE_CARWASH ? [price(net)] : [price(net), price(net * 1.25)],
    tax_list: [{ ...VAT, id: shop.nextId() }],
  };
}

/**
 * Adds one service for each package or repair group. Must run before jobsOf, which picks from
 * these services.
 */
function addServices(shop: Shop, company_id: number): void {
  const type = isCarwash(shop) ? Is.SERVICE_TYPE_CARWASH : Is.SERVICE_TYPE_REPAIR;
  const all = STYLES.map(({ name }) => name).join(',');
  // Repairs are put in the shape of WASHES, as a single row that holds every style, so one loop
  // serves both kinds of shop.
  for (const [bodies, services] of isCarwash(shop) ? WASHES : ([[all, REPAIRS]] as typeof WASHES)) {
    const styles = STYLES.filter(({ name }) => list(bodies).includes(name)).map((style) => style.id);
    for (const [name, items] of Object.entries(services)) {
      // Taken before the push because the items inside carry it as their service_id.
      const id = shop.nextId();
      shop.garage.services.push({
        id,
        name,
        company_id,
        service_type: type,
        service_type_id: type,
        photo_url: null,
        styles,
        items: list(items.replace(/\s+/g, ' ')).map((text) => itemOf(shop, id, type, text)),
      });
    }
  }
}

/**
 * The position decides everything: 12 gives brand 3 (Nissan), its first model 301 (Sentra), style
 * Sedán, year 2006 + 84 % 20 = 2010 and, as 12 % 13 is 12, no plate.
 */
function vehicleOf(shop: Shop, position: number): Vehicle {
  const brand = BRANDS[position % BRANDS.length];
  const models = modelsOf(brand.id);
  const model = models[position % models.length];
  const style = styleOf(model.name);
  // The blank vehicle is spread first so that the fields below replace its zeros; transmission,
  // fuel and insurance stay blank.
  return {
    ...newVehicle(shop, position % 13 === 12 ? '' : plateOf(position)),
    year: 2006 + ((position * 7) % 20),
    brand_id: brand.id,
    brand_name: brand.name,
    model_id: model.id,
    model_name: model.name,
    style_id: style.id,
    style_name: style.name,
    style_photo_url: style.photo_url,
    code_color: ['#c62828', '#eceff1', '#2e7d32', '#1565c0', '#212121'][position % 5],
    chassis: `JTD${String(48_211 + position * 97).padStart(8, '0')}`,
    oil_type: '10W-30',
  };
}

/**
 * Every fourth vehicle has a CL plate: position 3 gives CL-210566, position 1 gives BDT-108. The
 * growing number keeps plates apart.
 */
const plateOf = (position: number) =>
  position % 4 === 3 ? `CL-${210_455 + position * 37}` : `B${'CDFGHJKLMN'[position % 10]}T-${101 + position * 7}`;

/**
 * Unset fields hold 0 or an empty string, not null. The vehicle is not stored here; the caller
 * adds it to the garage.
 */
export const newVehicle = (shop: Shop, plaque: string): Vehicle => ({
  id: shop.nextId(),
  plaque,
  year: 0,
  brand_id: 0,
  brand_name: '',
  model_id: 0,
  model_name: '',
  style_id: 0,
  style_name: '',
  style_photo_url: '',
  vehicle_transmission: { id: 0, name: '' },
  vehicle_fuel: { id: 0, name: '' },
  chassis: '',
  oil_type: '',
  oil_filter: '',
  code_color: '',
  fleet: '',
  insurance_policy_id: 0,
  insurance_policy_name: '',
  insurance_contact_id: 0,
  insurance_contact_name: '',
  name_insure: '',
  policy: '',
  notice_number: '',
  is_deductible: 0,
  deductible: 0,
  is_demerito: 0,
  demerito: 0,
});

/**
 * Without a customer only a null id is left. An empty email becomes null, whereas a missing phone,
 * identification or photo becomes an empty string.
 */
export const workshopClient = (customer?: StoredCustomer): RepairOrder['client'] =>
  customer
    ? {
        id: customer.id,
        name: customer.name,
        identification: customer.identification ?? '',
        whatsapp_number: customer.phone ?? '',
        email: customer.email || null,
        photo_url: customer.photo_url ?? '',
        is_exempt: customer.is_exempt,
      }
    : { id: null };

/**
 * Builds an order at its first step, with no client or jobs set here, and leaves storing it to the
 * caller.
 */
export function newOrder(shop: Shop, company_id: number, vehicle: Vehicle, user_id: number): StoredOrder {
  // Numbers run on across all companies in the shop, starting at 1201. Push each order before
  // making the next, or both get the same number.
  const numbers = shop.garage.orders.map(({ order_number }) => Number(order_number));
  return {
    id: shop.nextId(),
    order_number: Math.max(1200, ...numbers) + 1,
    company_id,
    is_carwash: isCarwash(shop) ? 1 : 0,
    status_id: Is.ORDER_STATUS_PENDING,
    current_step: isCarwash(shop) ? Is.STEP_CHOOSE_STYLE : Is.STEP_SELECT_CLIENT,
    client: { id: null },
    vehicle,
    kilometers: null,
    is_miles: 0,
    fuel: 0,
    temperature: 0,
    is_assets_enable: 0,
    damages: '',
    message: '',
    client_signature_photo: '',
    straightening_painting_url: '',
    created_at: stamp(new Date()),
    user_id,
    work: newWork(),
  };
}

/**
 * Read by position % 10, not in the order a repair goes through; a step listed twice comes up
 * twice as often.
 */
const STEPS = [
  Is.STEP_SELECT_CLIENT,
  Is.STEP_CAR_DETAILS,
  Is.STEP_CHOOSE_ASSETS,
  Is.STEP_AUTHORIZED,
  Is.STEP_AUTHORIZED,
  Is.STEP_CHOOSE_SERVICES,
  Is.STEP_GENERATE_INVOICE,
  Is.STEP_FINALIZED,
  Is.STEP_FINALIZED,
  Is.STEP_DAMAGES,
];

const WASH_STEPS = [
  Is.STEP_CHOOSE_STYLE,
  Is.STEP_AUTHORIZED,
  Is.STEP_GENERATE_INVOICE,
  Is.STEP_CLIENT_SIGNATURE,
  Is.STEP_CHOOSE_SERVICES,
  Is.STEP_FINALIZED,
  Is.STEP_AUTHORIZED,
  Is.STEP_FINALIZED,
  Is.STEP_GENERATE_INVOICE,
  Is.STEP_CLIENT_SIGNATURE,
];

/** Work that has begun: a package for the vehicle's body, or two repairs; the first is looked after by somebody. */
function jobsOf(shop: Shop, company_id: number, position: number, { style_id }: Vehicle): StoredJob[] {
  // At least one service must fit the body, and the company needs a mechanic: with an empty list
  // the remainder is NaN and the lookups below fail.
  const services = shop.garage.services.filter(
    (service) => service.company_id === company_id && service.styles.includes(style_id ?? 0),
  );
  const mechanics = shop.garage.mechanics.filter((mechanic) => mechanic.company_id === company_id);
  // Neighbours, wrapping round at the end. With the five repair groups, position 6 takes the
  // second and third, and from them "Afinamiento" (6 % 5 = 1) and "Revisión del alternador" (6 % 3
  // = 0).
  const [one, other] = [services[position % services.length], services[(position + 1) % services.length]];
  const work = isCarwash(shop)
    ? one.items.map((item) => ({ service: one, item }))
    : [one, other].map((service) => ({ service, item: service.items[position % service.items.length] }));
  // Each job gets one mechanic, the next in line for the second job. Only the first job is under
  // way, with 1 h 30 min spent; the others are pending at zero.
  return work.map(({ service, item }, job) =>
    newJob(shop, service, item, {
      mechanics: [
        {
          id: shop.nextId(),
          mechanic_id: mechanics[(position + job) % mechanics.length].id,
          status_id: job ? Is.STATUS_PENDING : Is.STATUS_WORKING,
          hours: job ? 0 : 1,
          minutes: job ? 0 : 30,
        },
      ],
    }),
  );
}

/** Sixty orders of the last weeks in all steps; some vehicles have been there before. */
export function addGarage(shop: Shop, company_id: number): void {
  const { garage } = shop;
  // Styles are shared by all companies, so they are set just once, with the first.
  if (company_id === 1) garage.styles = STYLES;
  addServices(shop, company_id);
  for (const name of list(MECHANICS.replace(/\s+/g, ' '))) {
    const email = `${name.split(' ')[0].toLowerCase()}@tarvelo.cr`;
    garage.mechanics.push({ id: shop.nextId(), company_id, name, email, photo_url: null });
  }
  const customers = shop.customers.filter((customer) => customer.company_id === company_id);
  const amount = company_id === 1 ? 60 : 12;
  // Fewer vehicles than orders, so some return: 60 orders share 42 vehicles, and orders 42 to 59
  // bring back vehicles 0 to 17.
  const vehicles = Array.from({ length: Math.ceil(amount * 0.7) }, (_, position) => vehicleOf(shop, position));
  // The orders hold these same objects, not copies, so a change to a vehicle shows in each of its
  // orders.
  garage.vehicles.push(...vehicles);
  for (let position = 0; position < amount; position++) {
    const order = newOrder(shop, company_id, vehicles[position % vehicles.length], 1 + (position % 3));
    const steps = isCarwash(shop) ? WASH_STEPS : STEPS;
    const current_step = steps[position % steps.length];
    // Orders at these steps get a customer, damages and jobs. The numbers are compared with the
    // step constants, so renumbering those changes which orders qualify.
    const received = [7, 8, 12, 13].includes(current_step);
    // Finished wins over cancelled, which falls on positions 19, 39 and 59. Orders lie seven hours
    // apart, oldest first: of 60, the first is 420 hours old and the last 7. A customer index past
    // the end of the list leaves the order without a client.
    Object.assign(order, {
      current_step,
      status_id:
        current_step === Is.STEP_FINALIZED
          ? Is.ORDER_STATUS_FINISHED
          : position % 20 === 19
            ? Is.ORDER_STATUS_CANCELLED
            : Is.ORDER_STATUS_PENDING,
      created_at: stamp(new Date(Date.now() - (amount - position) * 7 * 60 * 60 * 1000)),
      client: workshopClient(received || position % 3 ? customers[3 + ((position * 5) % 60)] : undefined),
      kilometers: 18_000 + position * 3111,
      fuel: (position * 12.5) % 100,
      damages: received ? 'Golpe en el guardabarros derecho y rayón en la puerta del conductor.' : '',
    });
    if (received) order.work.jobs = jobsOf(shop, company_id, position, order.vehicle);
    garage.orders.push(order);
    // Comes last, once the order has its client and jobs and stands in the garage; cancelled
    // orders are passed over.
    if (current_step === Is.STEP_GENERATE_INVOICE && order.status_id === Is.ORDER_STATUS_PENDING) keepBill(shop, order);
  }
}
