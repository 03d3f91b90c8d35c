/** "Factura #12" is "Factura 12.pdf": the name under which the other side receives it. */
export const fileName = (title: string): string => `${title.replace(/[^\wáéíóúñ -]/gi, '').trim() || 'Documento'}.pdf`;
