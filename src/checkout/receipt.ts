/*
 * Runs the dialogs that follow a registered payment. `offerReceipt` loops over one question, and
 * sharing or a missing printer leads back to it. `print` has a loop of its own for copies and
 * retries, and its result tells the outer loop whether to end. A failed print becomes a message in
 * the next question and a failed share is reported, so neither breaks a loop.
 */
import type { Printer } from '../api/pos';
import { failureText, reportFailure } from '../core/failure';
import { isIOS } from '../platform/device';
import { type Choice, choose, waiting } from '../platform/dialogs';
import { type Printout, printSale, type Registered, shareSale } from '../printing/saleDocuments';
import type { CheckoutRequest } from '../sale/CheckoutRequest';

const PRINT: Choice = { label: 'Imprimir' };
const SHARE: Choice = { label: 'Compartir', kind: 'cancel' };
const FINISH: Choice = { label: 'Finalizar', kind: 'cancel' };

/** Prints and shares what was registered until the cashier finishes. Whatever fails, it always ends there. */
export async function offerReceipt(request: CheckoutRequest, id: number): Promise<void> {
  const registered: Registered =
    request.pay_type === 1
      ? { id, pay_type: 1, is_order: request.is_order }
      : { id, pay_type: 2, sale_id: request.invoice.sale_id };
  // `choose` answers with an index into this very array, so order and buttons may differ by
  // platform while the choice is compared by object.
  const choices = isIOS ? [PRINT, FINISH] : [FINISH, SHARE, PRINT];
  for (;;) {
    const chosen = choices[await choose('¡Factura realizada con éxito!', '', choices)];
    if (chosen === FINISH) return;
    if (chosen === SHARE) await share(registered);
    else if (await print(registered, request.printer)) return;
  }
}

const share = (registered: Registered): Promise<void> =>
  waiting('Obteniendo venta', () => shareSale(registered)).catch(reportFailure);

/** Prints as many copies as are wanted, each from a fresh record. False when there is no printer. */
async function print(registered: Registered, printer: Printer | null): Promise<boolean> {
  for (;;) {
    const { state, message } = await printOnce(registered, printer);
    if (state === 'none') return false;
    if (state === 'page') return true;
    // Both questions keep printing at 0 and finishing at 1, which the single check below relies
    // on. `trim` drops the line break that an empty message would leave.
    const again =
      state === 'receipt'
        ? await choose('¡Impresión realizada con éxito!', '¿Desea imprimir una copia?', [
            { ...PRINT, kind: 'cancel' },
            { ...FINISH, kind: 'main' },
          ])
        : await choose('¡Error al imprimir!', `${message}\n¿Desea volver a intentarlo?`.trim(), [PRINT, FINISH]);
    if (again === 1) return true;
  }
}

async function printOnce(registered: Registered, printer: Printer | null): Promise<Printout> {
  try {
    // Without `await` a rejection would leave the function past the `catch`, and `print` could not
    // offer another try.
    return await waiting('Obteniendo venta', () => printSale(registered, printer));
  } catch (error) {
    return { state: 'failed', message: failureText(error)[0] };
  }
}
