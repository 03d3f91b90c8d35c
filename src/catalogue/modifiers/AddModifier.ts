/*
 * Keeps the state behind the form that makes or changes a group of add-ons. An option is typed
 * into a form of its own, moves from there into modifier_option of the main form, and reaches the
 * back end when addModifier sends the whole group. The save goes through one Attempt together with
 * a search for equal groups, so that a repeated try can find what an earlier one has made. For a
 * group that exists, the main form is also given a way to read the stored fields again.
 */
import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../../api/answers';
import { addModifier, getModifiers, type ModifierOptionRow, type ModifierRow } from '../../api/modifier';
import { Attempt } from '../../core/Attempt';
import { Form } from '../../core/Form';
import { listed } from '../../core/listed';
import { isAlike } from '../../core/merged';
import { router } from '../../core/router';
import { companyPosition, storedCompanies } from '../../core/session';
import { moneyMark, numericValue } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { Palette } from '../../ui/palette';

interface Values {
  name: string;
  color: string;
  company_index: number | null;
  modifier_option: ModifierOptionRow[];
}

/**
 * Gives the blank group for null. The options are copied into a new array, so that the form does
 * not share the list of the row it was opened with.
 */
const fieldsOf = (modifier: ModifierRow | null) => ({
  name: modifier?.name ?? '',
  color: modifier?.color ?? Palette.modifier_pallete[0].color,
  modifier_option: [...(modifier?.modifier_option ?? [])],
});

const groupsOf = async (company_id: number) => asList<ModifierRow>(await getModifiers('', company_id));

/** The group as it is now. Somebody, or a save without an answer, may have given it to another company. */
async function current({ id, company_id }: ModifierRow): Promise<Partial<Values> | undefined> {
  // The company on the row comes first, and the Set drops it where it is repeated among the stored
  // ones. Without whole, 1 and '1' would count as two companies.
  const companies = new Set([company_id, ...storedCompanies().map((company) => company.id)].map(whole));
  const stored = await listed(
    id,
    [...companies].map((company) => () => groupsOf(company)),
  );
  return stored && { ...fieldsOf(stored), company_index: companyPosition(stored.company_id) };
}

/** Makes a group of add-ons, or changes one. */
export class AddModifier {
  readonly form: Form<Values>;
  /** The option being added, in its own dialog. */
  readonly option = new Form({ name: '', price: '' }, ({ name, price }) => ({
    name: name === '',
    price: moneyMark(price, true),
  }));
  add_option_modal = false;
  color_modal = false;
  private readonly record = new Attempt();

  constructor(readonly modifier: ModifierRow | null) {
    this.form = new Form<Values>(
      { ...fieldsOf(modifier), company_index: companyPosition(modifier?.company_id) },
      ({ name, company_index }) => ({ name: name === '', company_index: company_index === null }),
      modifier ? { read: () => current(modifier) } : undefined,
    );
    makeAutoObservable<this, 'record'>(
      this,
      { form: false, option: false, modifier: false, record: false },
      { autoBind: true },
    );
  }

  showColors(open: boolean): void {
    this.color_modal = open;
  }

  selectColor(color: string): void {
    this.form.set('color', color);
    this.color_modal = false;
  }

  openOptionModal(): void {
    this.option.load({ name: '', price: '' });
    this.add_option_modal = true;
  }

  closeOptionModal(): void {
    this.add_option_modal = false;
  }

  addOption(): void {
    // A second tap finds the dialog closed already and adds nothing.
    if (!this.add_option_modal || !this.option.passes()) return;
    const { name, price } = this.option.values;
    const { modifier_option } = this.form.values;
    this.form.set('modifier_option', [...modifier_option, { name, price: numericValue(price).trim(), add: 1 }]);
    this.closeOptionModal();
  }

  /**
   * Goes by position because options added here have no id, and two of them may have the same name
   * and price.
   */
  removeOption(position: number): void {
    const { modifier_option } = this.form.values;
    this.form.set(
      'modifier_option',
      modifier_option.filter((_, index) => index !== position),
    );
  }

  async addModifier(): Promise<void> {
    const { form, modifier } = this;
    if (form.locked || !form.passes()) return;
    const saved = await form.save({
      title: 'Guardando aditivo',
      send: () => {
        const { color, name, company_index, modifier_option } = form.values;
        // The cast holds because the form marks a null company_index, and addModifier returns on a
        // marked form before it gets here.
        const { id } = storedCompanies()[company_index as number];
        const sent = { color, name, modifier_option };
        const find = async () => (await groupsOf(id)).filter((row) => isAlike(sent, fieldsOf(row))).map(({ id }) => id);
        // Id 0 stands for a group not made yet. The id that is sent is the one record hands over,
        // which need not be the 0 it was given.
        return this.record.save(modifier?.id ?? 0, find, (known) =>
          addModifier(known, color, name, id, modifier_option),
        );
      },
      saved: (answer) => whole(answer) > 0,
      refused: () => toast.danger('¡Error al guardar el aditivo!', 'Intente nuevamente', 2000),
    });
    if (saved === undefined) return;
    toast.success('¡Aditivo guardado correctamente!', '', 2000);
    router.back({ refresh: 1 });
  }
}
