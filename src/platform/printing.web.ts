import type { Paper, PrinterPort, PrintResult, SearchResult } from './printing/paper';
import { strips } from './printing/strips';

const PRINTED: PrintResult = { printed: true, message: '' };

/** A browser reaches no receipt printer: the paper comes out on the screen. */
export async function printPaper(paper: Paper, { address }: PrinterPort): Promise<PrintResult> {
  await strips.show(paper, address);
  return PRINTED;
}

export const searchPrinters = async (): Promise<SearchResult> => ({
  printers: [{ name: 'Impresora en pantalla', address: 'pantalla' }],
  message: '',
});

let frame: HTMLIFrameElement | undefined;

/** Prints the page from a hidden frame. The frame stays until the next page: some browsers still read it. */
export function printPage(html: string): Promise<PrintResult> {
  frame?.remove();
  const page = document.createElement('iframe');
  frame = page;
  page.style.cssText = 'position:fixed;width:0;height:0;border:0;visibility:hidden';
  page.srcdoc = html;
  return new Promise((resolve) => {
    page.onload = () => {
      page.contentWindow?.print();
      resolve(PRINTED);
    };
    document.body.append(page);
  });
}
