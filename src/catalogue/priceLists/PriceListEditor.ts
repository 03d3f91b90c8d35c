/*
 * Holds the form for one price list, checks it and saves it. A list has either values of its own
 * or a percentage, and the percentage is kept as typed text plus a direction, where 1 lowers and 0
 * raises. The back end rounds that percentage, so stored and typed ones are compared after the
 * same rounding, both when the form reads the list again and when a retry looks for a list made
 * earlier. After a save the owner is told through onSaved, with the company and the rows from the
 * answer.
 */
import { makeAutoObservable } from 'mobx';
import { asList, decimal, isSet, whole } from '../../api/answers';
import { addPriceList, getPriceList, type PriceListForm, type PriceListRow } from '../../api/priceList';
import type { Company } from '../../api/session';
import { Attempt } from '../../core/Attempt';
import { Form } from '../../core/Form';
import { asSent, isAlike } from '../../core/merged';
import { getQuantity } from '../../core/money';
import { positionOf } from '../../core/positions';
import { amountMark, numericValue, sameAmount } from '../../core/typed';
import { toast } from '../../platform/dialogs';

/** A list gives each product a price of its own, or changes the product's price by a percentage. */
export type PriceListKind = 'value' | 'percent';

interface Values {
  name: string;
  /** Position in the companies. */
  company_index: number | null;
  kind: PriceListKind | null;
  percent: string;
  remove_percent: 0 | 1;
}

/** A price that loses more than itself would pay the customer. */
const paysCustomer = ({ percent, remove_percent }: Values): boolean =>
  decimal(numericValue(percent)) * (remove_percent ? -1 : 1) < -100;

/**
 * A false entry is no mark, true is a mark without text. The percentage is checked as a number
 * first and for its size afterwards: 150 with remove_percent 1 comes to -150 and is refused, with
 * 0 it passes, and exactly -100 passes as well.
 */
const wrong = (values: Values) => ({
  name: !values.name.trim() && 'Debe de escribir el nombre de la lista',
  company_index: values.company_index === null && 'Debe de seleccionar una empresa',
  kind: values.kind === null,
  percent:
    values.kind === 'percent' &&
    ((amountMark(values.percent, true) && 'Debe de escribir el porcentaje') ||
      (paysCustomer(values) && 'No puede disminuir más del 100%')),
});

/**
 * A new list has no kind yet, so that one must be chosen, and starts out as a reduction.
 */
const fieldsOf = (item: PriceListRow | null): Omit<Values, 'company_index'> => ({
  name: item?.name ?? '',
  kind: item ? (isSet(item.apply_value) ? 'value' : 'percent') : null,
  percent: String(sameAmount(item?.percent ?? '')),
  remove_percent: item && !isSet(item.remove_percent) ? 0 : 1,
});

/** The back end keeps two decimals. */
const kept = (percent: string) => getQuantity(numericValue(percent) || 0);

/** The list as it is now. */
async function current({ id, company_id }: PriceListRow, sent: Partial<Values>) {
  const stored = asList<PriceListRow>(await getPriceList(company_id)).find((row) => whole(row.id) === whole(id));
  if (!stored) return undefined;
  const fields = fieldsOf(stored);
  // What was sent as 7.125 is read back as 7.13. With kept, asSent can compare the two as the back
  // end rounds them.
  return { ...fields, percent: asSent(fields.percent, sent.percent, kept) };
}

/** Whether a list is what the back end has made of a new one that was sent. */
function isSameList(list: PriceListRow, { percent, company_index: _company, ...sent }: Values): boolean {
  // The percentage is taken out of both sides to be compared rounded. The company is left out
  // because find asks for the lists of that one company.
  const { percent: stored, ...fields } = fieldsOf(list);
  return kept(percent) === kept(stored) && isAlike(sent, fields);
}

/** Writes a price list. Of one that exists the company and the kind are fixed: products have values in it. */
export class PriceListEditor {
  readonly form: Form<Values>;
  private readonly record = new Attempt();

  constructor(
    readonly companies: readonly Company[],
    readonly item: PriceListRow | null,
    private readonly onSaved: (company_index: number, list: PriceListRow[] | undefined) => void,
  ) {
    // A single company is chosen from the start, since the panel shows no field for it then.
    const one = companies.length === 1 ? 0 : null;
    this.form = new Form<Values>(
      { ...fieldsOf(item), company_index: item ? (positionOf(companies, item.company_id) ?? 0) : one },
      wrong,
      item
        ? {
            // A percentage and its direction mean nothing apart: 10 with 1 lowers a price, 10 with
            // 0 raises it.
            read: (sent) => current(item, sent),
            together: [['percent', 'remove_percent']],
            amounts: ['percent'],
          }
        : undefined,
    );
    makeAutoObservable<this, 'onSaved' | 'record'>(
      this,
      { form: false, companies: false, item: false, onSaved: false, record: false },
      { autoBind: true },
    );
  }

  setKind(kind: PriceListKind): void {
    this.form.set('kind', kind);
    // Switching to 'value' empties the percentage and puts the direction back to that of a new
    // list. Otherwise a percentage that can no longer be seen would still be sent.
    if (kind === 'percent') return;
    this.form.set('percent', '');
    this.form.set('remove_percent', 1);
  }

  async addList(): Promise<void> {
    const { form } = this;
    if (form.locked) return;
    if (!form.passes()) {
      toast.danger('¡Debe de llenar los campos requeridos!', '', 2000);
      return;
    }
    const company_index = form.values.company_index as number;
    const answer = await form.save({
      title: 'Guardando lista de precios',
      send: () => {
        const body = this.body(company_index);
        // A copy, so that find compares with what this try sends, whatever the form holds later.
        const sent = { ...form.values };
        const find = async () =>
          asList<PriceListRow>(await getPriceList(body.company_id))
            .filter((list) => isSameList(list, sent))
            .map(({ id }) => id);
        // The id from record replaces the one in the body, so a retry can write over the list that
        // an earlier try has made.
        return this.record.save(body.id, find, (id) => addPriceList({ ...body, id }));
      },
      saved: ({ state }) => isSet(state),
      refused: () => toast.danger('¡Error al guardar la lista de precios!', 'Intente nuevamente', 2000),
    });
    if (!answer) return;
    toast.success('¡Lista guardada correctamente!', '', 2000);
    this.onSaved(company_index, answer.list);
  }

  /**
   * Turns the kind into two flags, of which one is 1 once a kind is chosen, and the typed '7,5'
   * into '7.5'. A new list goes out with id 0.
   */
  private body(company_index: number): PriceListForm {
    const { name, kind, percent, remove_percent } = this.form.values;
    return {
      id: this.item?.id ?? 0,
      name,
      company_id: this.companies[company_index].id,
      apply_value: kind === 'value' ? 1 : 0,
      apply_percent: kind === 'percent' ? 1 : 0,
      percent: numericValue(percent),
      remove_percent,
    };
  }
}
