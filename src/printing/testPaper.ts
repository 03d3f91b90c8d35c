/*
 * Builds the lines of a trial paper, without sending anything to a printer. testLines puts a
 * heading and a ruler first and then appends what the sample function it was given returns for the
 * same width; sampleSale and sampleCommand provide such samples.
 */
import type { Company } from '../api/session';
import type { PaperLine } from '../platform/printing/paper';
import { centred, marked, ruled, wrap } from './columns';
import { commandLines } from './commandTicket';
import { ticketOf } from './KitchenCommands';
import { receiptLines } from './receipt';
import { sampleReceipt } from './sample';

/** What a new printer prints first: whether its count of characters is right, and a paper like those to come. */
export function testLines(printer: string, columns: number, sample: (columns: number) => PaperLine[]): PaperLine[] {
  // The digits start again after ten, so 12 columns give 123456789012 and the width can be counted
  // off the paper.
  const ruler = Array.from({ length: columns }, (_, column) => (column + 1) % 10).join('');
  return [
    ...marked(centred('Prueba de impresión', columns), { bold: true, tall: true }),
    ...marked(centred(printer, columns)),
    ruled(columns),
    { text: ruler },
    ...marked(wrap(`Los números de arriba llenan una sola línea si caben ${columns} caracteres.`, columns)),
    ruled(columns),
    ...sample(columns),
  ];
}

/**
 * Takes the company first and returns the function of columns that testLines expects as its
 * sample.
 */
export const sampleSale =
  (company?: Company) =>
  (columns: number): PaperLine[] =>
    receiptLines(sampleReceipt('Factura', undefined, company), columns);

export const sampleCommand = (columns: number): PaperLine[] => {
  const products = [{ quantity: 2, name: 'Producto de prueba', observation: 'Sin cebolla', modifiers: [] }];
  return commandLines(ticketOf(1, 'Mesa 1', products), columns);
};
