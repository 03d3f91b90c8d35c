import { decimal, whole } from '../api/answers';
import { getCashes, type OpenRegister, registerState, type ShiftTotals } from '../api/cash';
import { cents } from '../core/money';
import { amountOf, amountText } from '../core/shown';
import { moneyIn } from '../core/typed';
import { tell } from '../platform/dialogs';

interface Row {
  label: string;
  amount?: number;
  /** Stands above the rows that it is made of. */
  heads?: boolean;
}

export interface Section {
  title: string;
  rows: Row[];
  total?: number;
}

type Key = keyof ShiftTotals;

/** A company may have several registers, and its status is that of one alone: the list knows them all. */
export async function stateOf(company_id: number, cash_id: number): Promise<ReturnType<typeof registerState>> {
  const { cashes } = await getCashes(company_id);
  return registerState(cashes.find(({ id }) => whole(id) === whole(cash_id)));
}

/** Whether no try said anything else than this: one without an answer can only have stored this too. */
export const isOnlyDoubt = (typed: string, doubts: ReadonlySet<string>): boolean =>
  [...doubts].every((other) => other === typed);

/** A shift begins and ends once: what is counted after that comes too late, also after a try without an answer. */
export const tellHeld = (state: string, balance: string): Promise<void> =>
  tell(
    `¡La caja ya está ${state}${balance && ` con ${balance}`}!`,
    'Vale lo que se contabilizó primero, no lo que se digite después',
  );

/** What was counted, against what should be there, in cents. Not a number while the typed text is no amount. */
export const difference = (counted: string, expected: number): number =>
  cents((counted === '' ? 0 : moneyIn(counted)) - expected);

/** Where it can't be known, nothing pretends to be an amount. */
export const knownAmount = (amount: number): string => (Number.isNaN(amount) ? '—' : amountText(amount));

/** A sum of nothing may come as null. Any other amount that can't be read leaves the cash unknown. */
const summed = (amount: unknown): number => (amount === null ? 0 : decimal(amount));

/** What should lie in the drawer now. `rate` turns the opening balance into the currency of the totals. */
export const expectedCash = ({ open_balance }: OpenRegister, data: ShiftTotals, rate: number): number =>
  cents(
    decimal(open_balance) * rate +
      summed(data.total_cash) +
      summed(data.pago_inicial_efectivo) +
      summed(data.total_abono_cash) +
      summed(data.entradas) -
      summed(data.total_reportado_salida),
  );

/** The shift's totals by kind and by tender. */
export function sectionsOf(data: ShiftTotals): Section[] {
  const note = (label: string, key: Key): Row => ({ label, amount: amountOf(data[key]) });
  const head = (label: string, key: Key): Row => ({ ...note(label, key), heads: true });
  const sum = (...keys: Key[]) => keys.reduce((total, key) => total + amountOf(data[key]), 0);
  return [
    {
      title: 'Entradas',
      rows: [
        { label: 'Ventas', heads: true },
        note('+ Ventas efectivo', 'total_cash'),
        note('+ Ventas tarjeta', 'total_card'),
        note('+ Ventas transacciones', 'total_transaction'),
        note('+ Ventas cheque', 'total_check'),
        note('+ Ventas a crédito', 'total_credito'),
        note('+ Notas de débito', 'notas_debito'),
        note('- Total devoluciones', 'total_devoluciones'),
      ],
      total: amountOf(data.global_ventas),
    },
    {
      title: 'Otras Entradas',
      rows: [
        head('Abonos', 'total_abono'),
        note('Abonos Efectivo', 'total_abono_cash'),
        note('Abonos Tarjeta', 'total_abono_card'),
        note('Abonos Cheque', 'total_abonos_check'),
        note('Abonos Transacción', 'total_abonos_transaction'),
        head('Pago Inicial', 'total_pago_inicial'),
        note('Pago inicial Efectivo', 'pago_inicial_efectivo'),
        note('Pago inicial Tarjeta', 'pago_inicial_tarjeta'),
        note('Pago inicial Cheque', 'pago_inicial_cheque'),
        note('Pago inicial Transacción', 'pago_inicial_transaction'),
        head('Entradas (Mov. Caja)', 'entradas'),
      ],
      total: sum('total_abono', 'total_pago_inicial', 'entradas'),
    },
    {
      title: 'Total Consolidado Tarjeta',
      rows: [
        note('Ingresos tarjeta', 'total_card'),
        note('Abonos tarjeta', 'total_abono_card'),
        note('Pago inicial tarjeta', 'pago_inicial_tarjeta'),
      ],
      total: sum('total_card', 'total_abono_card', 'pago_inicial_tarjeta'),
    },
    {
      title: 'Total Consolidado Otros',
      rows: [
        note('Ingreso transacción', 'total_transaction'),
        note('Pago inicial transacción', 'pago_inicial_transaction'),
        note('Abonos transacción', 'total_abonos_transaction'),
        note('Ingreso cheque', 'total_check'),
        note('Pago inicial cheque', 'pago_inicial_cheque'),
        note('Abonos cheque', 'total_abonos_check'),
      ],
      total: sum(
        'total_transaction',
        'pago_inicial_transaction',
        'total_abonos_transaction',
        'total_check',
        'pago_inicial_cheque',
        'total_abonos_check',
      ),
    },
    {
      title: 'Salidas',
      rows: [
        head('Salidas', 'total_reportado_salida'),
        note('Retirado efectivo', 'salidas'),
        { label: 'Retirado tarjeta', amount: 0 },
        note('Notas de crédito', 'notas_credito'),
        note('Total devoluciones', 'total_devoluciones'),
      ],
    },
  ];
}

/** How the expected cash comes about. */
export const drawerOf = (cash: OpenRegister, data: ShiftTotals, rate: number): Section => ({
  title: 'Efectivo Caja',
  rows: [
    { label: '+ Saldo apertura caja', amount: decimal(cash.open_balance) * rate },
    { label: '+ Ventas efectivo', amount: amountOf(data.total_cash) },
    { label: '+ Ingreso pago inicial', amount: amountOf(data.pago_inicial_efectivo) },
    { label: '+ Ingreso abonos', amount: amountOf(data.total_abono_cash) },
    { label: '+ Entradas (Mov. caja)', amount: amountOf(data.entradas) },
    { label: '- Salidas', amount: amountOf(data.total_reportado_salida) },
  ],
  total: expectedCash(cash, data, rate),
});
