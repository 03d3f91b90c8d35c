import type { Buyer } from './Buyer';
import type { CreditPlan } from './CreditPlan';
import type { InvoiceDetails } from './InvoiceDetails';
import type { Tenders } from './Tenders';

/** Why a sale can't be registered as it is, wherever it is paid. */
export const REFUSALS = {
  activity: '¡Debe de seleccionar la actividad económica en la configuración de factura electrónica!',
  customer: '¡Debe de seleccionar un cliente con la información completa!',
  contingency: '¡Las facturas por contingencia deben de tener un número de comprobante!',
  debtor: '¡Para ventas a crédito es requerido seleccionar un cliente existente!',
  amounts: '¡Debe de colocar valores correctos!',
  tooMuch: '¡El pago inicial no puede ser mayor al total',
  tooLittle: '¡El monto a pagar no puede ser menor al total',
};

interface Entered {
  buyer: Buyer;
  details: InvoiceDetails;
  tenders: Tenders;
  plan?: CreditPlan;
  onCredit: boolean;
}

/** The first reason there is; the amounts and the number at fault are marked. */
export function refusalOf(
  { buyer, details, tenders, plan, onCredit }: Entered,
  /** Whether the document of a credit sale has to be complete by now. */
  documentsCredits: boolean,
): keyof typeof REFUSALS | undefined {
  if (details.lacksActivity) return 'activity';
  if (!onCredit || documentsCredits) {
    if (details.isInvoice && !buyer.isComplete) return 'customer';
    if (!details.validateContingency()) return 'contingency';
  }
  // Somebody has to owe it, so a typed name is not enough.
  if (onCredit && !buyer.isStored) return 'debtor';
  const right = tenders.validate({ mayBeEmpty: onCredit });
  if (!right || (onCredit && plan?.instalmentError)) return 'amounts';
  if (onCredit) return tenders.balance < 0 ? 'tooMuch' : undefined;
  return tenders.change < 0 ? 'tooLittle' : undefined;
}
