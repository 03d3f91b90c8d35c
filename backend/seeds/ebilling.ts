/*
 * Supplies the tax side of the seeds: the economic activities that a company has registered, and
 * the electronic documents that its suppliers sent. supplierDocuments makes the documents as plain
 * objects from two small tables, with the position in the list deciding supplier, type, date and
 * lines. supplierXml writes one such object as XML and works out the totals on the way. The key
 * ties both together, since supplierXml cuts the consecutive number out of it.
 */
import type { EconomicActivity } from '../../src/api/pos';
import { stamp } from '../saleRecord';

/** A part of the tax authority's catalogue: code and name. */
export const CATALOGUE: EconomicActivity[] = `471101 Venta al por menor con predominio de alimentos
829901 Otras actividades de servicios de apoyo a las empresas
011302 Cultivo de hortalizas
012701 Cultivo de café
014101 Cría de ganado vacuno
031101 Pesca marítima
101001 Elaboración y conservación de carne
105001 Elaboración de productos lácteos
107101 Elaboración de productos de panadería
107901 Beneficiado y tostado de café
141001 Fabricación de prendas de vestir
181101 Imprenta y litografía
310001 Fabricación de muebles
331201 Reparación de maquinaria
360001 Captación, tratamiento y distribución de agua
410001 Construcción de edificios residenciales
410002 Construcción de edificios no residenciales
432101 Instalaciones eléctricas
432201 Fontanería y aire acondicionado
433001 Acabado de edificios
451001 Venta de vehículos automotores nuevos
452001 Mantenimiento y reparación de vehículos
452002 Lavado de vehículos
453001 Venta de repuestos para vehículos
463001 Venta al por mayor de alimentos y bebidas
464901 Venta al por mayor de artículos para el hogar
466301 Venta al por mayor de materiales de construcción
471901 Otras ventas al por menor en almacenes
472201 Venta al por menor de bebidas
474101 Venta al por menor de equipo de cómputo
474102 Venta al por menor de teléfonos celulares
475201 Venta al por menor en ferreterías
476101 Venta al por menor de libros y papelería
477101 Venta al por menor de ropa
477201 Venta al por menor en farmacias
492201 Transporte de pasajeros
492301 Transporte de carga por carretera
551001 Hoteles
561001 Restaurantes y sodas
561002 Venta de comidas rápidas
563001 Bares
582001 Edición de programas informáticos
620101 Desarrollo de programas informáticos
620201 Consultoría en informática
681001 Alquiler de bienes inmuebles propios
691001 Actividades jurídicas
692001 Contabilidad y auditoría
702001 Consultoría en gestión de empresas
711001 Arquitectura e ingeniería
731001 Publicidad
750001 Veterinaria
812101 Limpieza general de edificios
851001 Enseñanza preescolar
855001 Otros tipos de enseñanza
862001 Consulta médica
862002 Consulta odontológica
951101 Reparación de computadoras
951201 Reparación de equipo de comunicación
960201 Peluquerías y salones de belleza
960901 Otras actividades de servicios personales`
  .split('\n')
  .map((line, position) => ({ id: position + 1, code: line.slice(0, 6), name: line.slice(7) }));

/** What each kind of business has told the tax authority that it does, the main activity first. */
const REGISTERED: Record<number, [main: string, other: string]> = {
  0: ['471101', '829901'],
  1: ['452001', '453001'],
  3: ['862001', '477201'],
  5: ['951201', '474102'],
  7: ['561001', '563001'],
  10: ['475201', '466301'],
  11: ['702001', '692001'],
  12: ['360001', '432201'],
  16: ['452002', '453001'],
};

/**
 * Goes through the wanted codes first and not through the catalogue, which would lose the order:
 * for edition 5 the main activity 951201 comes after 474102 there. An edition without an entry
 * gets the activities of edition 0.
 */
export const activitiesOfEdition = (edition: number): EconomicActivity[] =>
  (REGISTERED[edition] ?? REGISTERED[0]).flatMap((wanted) => CATALOGUE.filter(({ code }) => code === wanted));

/**
 * These names serve as the root element of the XML and as keys for the type digit in
 * supplierDocuments.
 */
export type Root = 'FacturaElectronica' | 'NotaDebitoElectronica' | 'NotaCreditoElectronica' | 'TiqueteElectronico';

export interface SupplierDocument {
  root?: Root;
  /**
   * supplierXml reads characters 21 to 40 as the consecutive number, so a key made by hand needs
   * the same layout as in supplierDocuments.
   */
  key: string;
  issuer: string;
  issuer_id?: string;
  email?: string;
  /** Identification of the company that it was issued to; a ticket names nobody. */
  receiver_id: string;
  receiver?: string;
  /** Now, when nothing is said. */
  date?: Date;
  /**
   * Left out, it counts as a cash sale.
   */
  credit?: boolean;
  /**
   * Prices are per unit and before tax, which totalsOf adds.
   */
  lines: readonly { quantity: number; detail: string; price: number }[];
}

/**
 * The ampersand has to go first, or those of the entities written for the angle brackets would be
 * escaped a second time. Quotes stay, so the result suits the text of an element but not an
 * attribute.
 */
const escaped = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;');
const money = (amount: number) => amount.toFixed(5);
/**
 * An empty phone makes the inner expression an empty string, and the Telefono element falls away.
 */
const person = (name: string, tag: string, id: string, email: string, phone = '') =>
  `<${tag}><Nombre>${escaped(name)}</Nombre><Identificacion><Tipo>02</Tipo><Numero>${id}</Numero></Identificacion>${
    phone && `<Telefono><CodigoPais>506</CodigoPais><NumTelefono>${phone}</NumTelefono></Telefono>`
  }<CorreoElectronico>${email}</CorreoElectronico></${tag}>`;

const subtotalOf = ({ lines }: SupplierDocument) =>
  lines.reduce((total, { quantity, price }) => total + quantity * price, 0);

/**
 * Every line bears 13 %. Nothing is rounded here; money cuts to five decimals when the figures are
 * written. Two pieces at 1000 give 2000, 260 and 2260.
 */
const totalsOf = (document: SupplierDocument) => {
  const subtotal = subtotalOf(document);
  return { subtotal, tax: subtotal * 0.13, total: subtotal * 1.13 };
};

/** A supplier's document in the tax authority's format. */
export function supplierXml(document: SupplierDocument): string {
  const { root = 'FacturaElectronica', key, issuer, issuer_id = '3101210345', receiver = 'Compañía' } = document;
  // Defaults stand in for undefined only, so an empty email from a supplier is written as it is.
  const { email = 'facturas@proveedor.cr', receiver_id, date = new Date(), lines } = document;
  const { subtotal, tax, total } = totalsOf(document);
  // Line numbers start at 1 and follow the order of the document. The subtotal of a line is
  // without tax, so these add up to the subtotal below.
  const rows = lines.map(
    ({ quantity, detail, price }, position) =>
      `<LineaDetalle><NumeroLinea>${position + 1}</NumeroLinea><Cantidad>${quantity.toFixed(3)}</Cantidad>` +
      `<UnidadMedida>Unid</UnidadMedida><Detalle>${escaped(detail)}</Detalle>` +
      `<PrecioUnitario>${money(price)}</PrecioUnitario><SubTotal>${money(quantity * price)}</SubTotal></LineaDetalle>`,
  );
  // The offset is added as text and no time is converted, so the document carries the clock time
  // that stamp returns. A ticket leaves out the Receptor element even though receiver_id is set.
  return [
    '<?xml version="1.0" encoding="utf-8"?>',
    `<${root} xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">`,
    `<Clave>${key}</Clave><NumeroConsecutivo>${key.slice(21, 41)}</NumeroConsecutivo>`,
    `<FechaEmision>${stamp(date).replace(' ', 'T')}-06:00</FechaEmision>`,
    person(issuer, 'Emisor', issuer_id, email, '22904455'),
    root === 'TiqueteElectronico' ? '' : person(receiver, 'Receptor', receiver_id, 'facturas@tarvelo.cr'),
    `<CondicionVenta>${document.credit ? '02' : '01'}</CondicionVenta>`,
    `<DetalleServicio>${rows.join('\n')}</DetalleServicio>`,
    '<ResumenFactura><CodigoTipoMoneda><CodigoMoneda>CRC</CodigoMoneda><TipoCambio>1.00000</TipoCambio></CodigoTipoMoneda>',
    `<TotalMercanciasGravadas>${money(subtotal)}</TotalMercanciasGravadas><TotalGravado>${money(subtotal)}</TotalGravado>`,
    `<TotalVenta>${money(subtotal)}</TotalVenta><TotalImpuesto>${money(tax)}</TotalImpuesto>`,
    `<TotalComprobante>${money(total)}</TotalComprobante></ResumenFactura>`,
    `</${root}>`,
  ].join('\n');
}

/**
 * Each issuer_id has ten digits, which the length of the key in supplierDocuments relies on.
 */
const SUPPLIERS = [
  { issuer: 'Distribuidora El Roble S.A.', issuer_id: '3101210345', email: 'facturas@elroble.cr' },
  { issuer: 'Lácteos La Pradera S.A.', issuer_id: '3101334455', email: 'cobros@lapradera.cr' },
  { issuer: 'Importadora Centroamericana de Suministros y Repuestos S.A.', issuer_id: '3101887766', email: '' },
  { issuer: 'Empaques del Norte S.R.L.', issuer_id: '3102556677', email: 'ventas@empaquesdelnorte.cr' },
];
/**
 * As constant pairs, the first part is known to be a string and the second a number; a plain array
 * would mix both types.
 */
const GOODS = [
  ['Café molido 500 g, caja de 24', 38400],
  ['Bolsa de papel kraft mediana, paquete de 500', 12750.5],
  ['Leche semidescremada 1 L', 785],
  ['Servicio de transporte a domicilio', 6500],
  ['Detergente líquido industrial 20 L', 21990],
] as const;

/** The documents that a company has from its suppliers when the day begins, the latest first. */
export function supplierDocuments(company: { name: string; ced_juridical: string }, today: Date): SupplierDocument[] {
  // The identification may be written with dashes, but the documents carry digits only.
  const receiver_id = company.ced_juridical.replace(/\D/g, '');
  return Array.from({ length: 46 }, (_, position) => {
    // Steps of 15 hours bring the times of day into variety and let 46 documents reach back a
    // little over 28 days.
    const date = new Date(today.getTime() - position * 15 * 60 * 60 * 1000);
    // Day, month and two-digit year, in the order in which the key wants them.
    const day = [date.getDate(), date.getMonth() + 1, date.getFullYear() % 100];
    const supplier = SUPPLIERS[position % SUPPLIERS.length];
    // Two rounds of 23 give two credit notes, two debit notes and two tickets; the other 40 are
    // invoices.
    const root: Root =
      (
        {
          5: 'NotaCreditoElectronica',
          11: 'NotaDebitoElectronica',
          17: 'TiqueteElectronico',
        } as Record<number, Root>
      )[position % 23] ?? 'FacturaElectronica';
    // Falls by 3 with each step back in time, so later documents have higher numbers: 9120 for the
    // latest and 8985 for the oldest.
    const number = String(9120 - position * 3).padStart(10, '0');
    const kind = { FacturaElectronica: 1, NotaDebitoElectronica: 2, NotaCreditoElectronica: 3, TiqueteElectronico: 4 };
    // The key has 50 digits: 3 for the country, 6 for the date, 12 for the issuer, 20 for the
    // consecutive number with its type digit, 1 and then 8 more. Position 3 takes slice(0, 5) of
    // the goods, so all five, with 4 of the first and 1.5 of each other one.
    return {
      ...supplier,
      root,
      key: `506${day.map((part) => String(part).padStart(2, '0')).join('')}00${supplier.issuer_id}001000010${kind[root]}${number}1${String(10000000 + position * 7919)}`,
      receiver: company.name,
      receiver_id,
      date,
      credit: position % 3 === 1,
      lines: GOODS.slice(position % 3, 2 + (position % 4)).map(([detail, price], line) => ({
        quantity: line === 0 ? 1 + (position % 5) : 1.5,
        detail,
        price,
      })),
    };
  });
}
