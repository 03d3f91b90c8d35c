/*
 * Turns the parsed tree of a supplier's XML document into titles, labelled lines and formatted
 * amounts ready to draw. Small helpers look up children by name and accept a missing element, so
 * shownDocument can ask for every part without checking first. A missing element travels as
 * undefined until present drops its line, while an empty one keeps its line. summaryOf builds the
 * boxes of amounts from the BOXES table.
 */
import { whole } from '../api/answers';
import { amountText, quantityText } from '../core/shown';
import type { XmlDocumentTree, XmlElement } from '../platform/xml';

/** Children of that name; none in a text or where there is no element. */
const all = (element: XmlElement | undefined, name: string): XmlElement[] =>
  (typeof element === 'object' && element[name]) || [];

/**
 * Where a child is repeated, the first one counts; undefined when there is none.
 */
const first = (element: XmlElement | undefined, name: string): XmlElement | undefined => all(element, name)[0];

/** The text of a child: undefined when it is not there, empty when it holds something else than a text. */
function textOf(element: XmlElement | undefined, name: string): string | undefined {
  const child = first(element, name);
  return child === undefined || typeof child === 'string' ? child : '';
}

/** What is no number stands as it was written: read in part it would be another amount. */
const numberOr = (text: string | undefined, shown: (value: number) => string): string =>
  text?.trim() && !Number.isFinite(Number(text)) ? text : shown(Number(text) || 0);

/**
 * The label carries its own colon and any space after it, so the two parts can be written side by
 * side.
 */
export type Line = readonly [label: string, text: string];

/** Without the lines whose element is missing. */
const present = (...lines: readonly (readonly [string, string | undefined])[]): Line[] =>
  lines.filter((line): line is Line => line[1] !== undefined);

/**
 * The keys are root elements of the XML, and their order is the order in which shownDocument looks
 * for them.
 */
const KINDS: Record<string, string> = {
  FacturaElectronica: 'Factura electrónica',
  NotaDebitoElectronica: 'Nota de Débito',
  NotaCreditoElectronica: 'Nota de Crédito',
};

/**
 * Boxes and lines appear in this order. The box with the document's total has to stay last,
 * because summaryOf adds the currency to the last one by position.
 */
const BOXES: readonly (readonly (readonly [label: string, element: string])[])[] = [
  [
    ['Total servicios gravados:', 'TotalServGravados'],
    ['Total mercancias gravadas:', 'TotalMercanciasGravadas'],
    ['Total gravado:', 'TotalGravado'],
  ],
  [
    ['Total servicios exentos:', 'TotalServExentos'],
    ['Total mercancias exentas:', 'TotalMercanciasExentas'],
    ['Total exento:', 'TotalExento'],
  ],
  [
    ['Total servicios exonerados:', 'TotalServExonerado'],
    ['Total mercancias exoneradas:', 'TotalMercExonerada'],
    ['Total exonerado:', 'TotalExonerado'],
  ],
  [
    ['Subtotal:', 'TotalVenta'],
    ['IVA:', 'TotalImpuesto'],
    ['IVA devuelto:', 'TotalIVADevuelto'],
    ['Otros cargos:', 'TotalOtrosCargos'],
    ['Total:', 'TotalComprobante'],
  ],
];

export interface Item {
  /**
   * Already formatted: "2.000" becomes "2" and "1.500" becomes "1.50", while "1,5" is no number to
   * JavaScript and stays as written.
   */
  quantity: string;
  detail: string;
  total: string;
}

/** What is shown of a supplier's document, read by the names of the tax authority's format. */
export interface ShownDocument {
  title: string;
  heading: Line[];
  /**
   * Null when the element itself is missing; an empty list when it is there but holds none of the
   * lines looked for.
   */
  issuer: Line[] | null;
  receiver: Line[] | null;
  items: Item[];
  /** Amounts in boxes; the last line of each is its sum. */
  summary: Line[][] | null;
}

export function shownDocument(json: XmlDocumentTree): ShownDocument {
  // When no known root is found, the title has no kind in it and the lookups below find nothing,
  // which gives null persons, no items and no summary instead of an exception.
  const kind = Object.keys(KINDS).find((root) => root in json) ?? '';
  const document = json[kind];
  // Without this element the title ends after the kind. A code that reads as 1 adds "Contado" and
  // every other one "Crédito", as "02" does.
  const condition = textOf(document, 'CondicionVenta');
  const issuer = first(document, 'Emisor');
  const receiver = first(document, 'Receptor');
  // The number lies one level deeper than the name, inside Identificacion; if either element is
  // missing the result is undefined and the line is dropped.
  const idOf = (person: XmlElement) => textOf(first(person, 'Identificacion'), 'Numero');
  return {
    title: `${KINDS[kind] ?? ''}${condition === undefined ? '' : whole(condition) === 1 ? ' - Contado' : ' - Crédito'}`,
    heading: present(['Clave: ', textOf(document, 'Clave')], ['Consecutivo: ', textOf(document, 'NumeroConsecutivo')]),
    issuer:
      issuer === undefined
        ? null
        : present(
            ['Nombre: ', textOf(issuer, 'Nombre')],
            ['Identificación: ', idOf(issuer)],
            ['Teléfono: ', textOf(first(issuer, 'Telefono'), 'NumTelefono')],
            ['Email: ', textOf(issuer, 'CorreoElectronico')],
          ),
    receiver:
      receiver === undefined
        ? null
        : present(
            ['Nombre: ', textOf(receiver, 'Nombre')],
            ['Identificación: ', idOf(receiver)],
            ['Correo electrónico: ', textOf(receiver, 'CorreoElectronico')],
          ),
    items: all(document, 'DetalleServicio')
      .flatMap((service) => all(service, 'LineaDetalle'))
      .map((line) => ({
        quantity: numberOr(textOf(line, 'Cantidad'), (value) => String(quantityText(value))),
        detail: textOf(line, 'Detalle') ?? '',
        total: numberOr(textOf(line, 'SubTotal'), amountText),
      })),
    summary: summaryOf(first(document, 'ResumenFactura')),
  };
}

function summaryOf(summary: XmlElement | undefined): Line[][] | null {
  if (summary === undefined) return null;
  // Empty boxes are kept for now, so that the last index still means the box with the total when
  // the currency is added.
  const boxes = BOXES.map((box) =>
    present(
      ...box.map(([label, element]) => {
        // A missing element stays undefined and loses its line, whereas an empty one is shown as
        // an amount of zero.
        const text = textOf(summary, element);
        return [label, text === undefined ? undefined : numberOr(text, amountText)] as const;
      }),
    ),
  );
  const currency = first(summary, 'CodigoTipoMoneda');
  if (currency !== undefined) {
    // A rate of "535.50000" is written as 535.50, a missing one as 0.00.
    const rate = numberOr(textOf(currency, 'TipoCambio'), (value) => value.toFixed(2));
    // Put in front, so that the total remains the last line of its box.
    boxes[boxes.length - 1].unshift(['Moneda:', `${textOf(currency, 'CodigoMoneda') ?? ''} (${rate})`]);
  }
  // Only now may empty boxes go: filtered earlier, the currency could land in another box, or find
  // none at all.
  return boxes.filter((box) => box.length > 0);
}
