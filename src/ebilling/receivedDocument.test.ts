/*
 * Checks the way of a supplier's XML from raw text to screen: readXml builds a tree, shownDocument
 * picks out the labelled lines, and piecesOf cuts the raw text for display. The samples are mostly
 * odd input, such as missing elements, numbers in another notation, declared entities and very
 * long lines.
 */
import { expect, it } from 'vitest';
import { readXml } from '../platform/xml';
import { piecesOf } from './pieces';
import { shownDocument } from './receivedDocument';

it('reads a note by the names of its elements, whatever is missing', () => {
  // The key has an attribute, the phone is empty and most amounts are absent, so one sample passes
  // through most fallbacks.
  const json = readXml(`<?xml version="1.0" encoding="ISO-8859-1"?>
    <NotaCreditoElectronica xmlns="urn:x"><Clave nota="1">506</Clave><CondicionVenta>02</CondicionVenta>
    <Emisor><Nombre>Caf&#233; &amp; T&eacute;</Nombre><Telefono/></Emisor>
    <DetalleServicio>
      <LineaDetalle><Cantidad>2.000</Cantidad><Detalle><![CDATA[<b>Pan</b> &amp;]]></Detalle><SubTotal>1500.5</SubTotal></LineaDetalle>
      <LineaDetalle><Cantidad>1.500</Cantidad></LineaDetalle>
      <LineaDetalle><Cantidad>1,5</Cantidad><SubTotal>98,765.40</SubTotal></LineaDetalle>
    </DetalleServicio>
    <ResumenFactura><CodigoTipoMoneda><CodigoMoneda>USD</CodigoMoneda><TipoCambio>535.50000</TipoCambio></CodigoTipoMoneda>
      <TotalExento>10</TotalExento><TotalComprobante>125.5</TotalComprobante></ResumenFactura></NotaCreditoElectronica>`);
  expect(shownDocument(json)).toEqual({
    title: 'Nota de Crédito - Crédito',
    heading: [['Clave: ', '506']],
    // Only the five signs of the standard are read; other names stay as they are.
    issuer: [['Nombre: ', 'Café & T&eacute;']],
    receiver: null,
    items: [
      { quantity: '2', detail: '<b>Pan</b> &amp;', total: '1,500.50' },
      { quantity: '1.50', detail: '', total: '0.00' },
      // Not in the format's own way: no guess is made at what is meant.
      { quantity: '1,5', detail: '', total: '98,765.40' },
    ],
    summary: [
      [['Total exento:', '10.00']],
      [
        ['Moneda:', 'USD (535.50)'],
        ['Total:', '125.50'],
      ],
    ],
  });
});

it('leaves what a document declares alone', () => {
  // Expanded, c would be four times ten digits; the expected text still holds the bare reference.
  const lol = '<!DOCTYPE a [<!ENTITY b "1234567890"><!ENTITY c "&b;&b;&b;&b;">]>';
  expect(readXml(`${lol}<FacturaElectronica><Clave>&c;</Clave></FacturaElectronica>`)).toEqual({
    FacturaElectronica: { Clave: ['&c;'] },
  });
});

it('shows a raw document whole, however long its lines are', () => {
  // The run of 5001 letters has neither line nor element to end at, so it is cut into 2000, 2000
  // and 1001.
  const texts = ['', 'corto', `${'<a>1</a>'.repeat(2000)}`, `${'línea\n'.repeat(2000)}fin`, 'x'.repeat(5001)];
  for (const text of texts) {
    const pieces = piecesOf(text);
    expect(pieces.every((piece) => piece.length <= 2000)).toBe(true);
    // Line breaks are left out of the comparison because piecesOf drops the one at which it cuts.
    expect(pieces.join('').replaceAll('\n', '')).toBe(text.replaceAll('\n', ''));
  }
});
