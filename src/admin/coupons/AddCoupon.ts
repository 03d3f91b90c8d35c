/*
 * Holds the form for a new or existing coupon, together with the business partners of the company
 * it belongs to. `start` loads the partners of the wanted company and then sets the chosen
 * partner, which is kept as a position in that list. Choosing another company runs the same path
 * again. `addCoupon` turns the positions back into ids, saves, and returns to the coupons of the
 * company it saved for.
 */
import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../../api/answers';
import { addCoupon, type Coupon, getCoupons } from '../../api/coupon';
import { getPartners } from '../../api/customer';
import type { Choice } from '../../api/reference';
import { Attempt } from '../../core/Attempt';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { listed } from '../../core/listed';
import { isAlike } from '../../core/merged';
import { positionOf } from '../../core/positions';
import { router } from '../../core/router';
import { companyPosition, storedCompanies } from '../../core/session';
import { shortAmount } from '../../core/shown';
import { moneyIn } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { Palette } from '../../ui/palette';

interface Partners {
  company_index: number;
  partners: Choice[];
}

const COLORS = Palette.modifier_pallete;

const couponsOf = async (company_id: number): Promise<Coupon[]> => asList<Coupon>(await getCoupons(company_id));

/**
 * A colour that is not in the palette, or no coupon at all, gives -1 from `findIndex`. `Math.max`
 * turns that into 0, so `color` can always look up an entry.
 */
const textsOf = (coupon: Coupon | null) => ({
  name: coupon?.name ?? '',
  value: coupon ? shortAmount(coupon.value) : '',
  color_index: Math.max(
    0,
    COLORS.findIndex(({ color }) => color === coupon?.color),
  ),
});

/** Makes a coupon, or corrects one. */
export class AddCoupon {
  readonly form;
  /** The partners belong to the company that is shown: both change together. */
  readonly partners: Load<Partners>;
  color_modal = false;
  /**
   * Position of the company to load next; null when the coupon's company is not among the stored
   * ones. The company shown changes only once its partners have arrived.
   */
  private wanted: number | null;
  private readonly record = new Attempt();

  constructor(
    readonly coupon: Coupon | null,
    /** Whose coupons are shown again when nothing was saved. */
    private readonly company_index = 0,
  ) {
    this.wanted = coupon ? companyPosition(coupon.company_id) : 0;
    // The partner is compared with null because 0 is a valid choice, the first in the list. `!(… >
    // 0)` also marks a value that can't be read, since NaN is not above 0. Only an existing coupon
    // has something to read again.
    this.form = new Form(
      { ...textsOf(coupon), partner_index: null as number | null },
      ({ name, value, partner_index }) => ({
        partner_index: partner_index === null,
        name: !name,
        value: !(moneyIn(value) > 0),
      }),
      coupon ? { read: () => this.read(coupon), amounts: ['value'] } : undefined,
    );
    // Reads `wanted` at each load, so `selectCompany` only has to change it before starting again.
    this.partners = new Load(() => this.getPartners(this.wanted));
    // `autoBind` lets the screen hand over methods such as `back` as plain callbacks.
    makeAutoObservable<this, 'wanted' | 'record' | 'company_index'>(
      this,
      { form: false, partners: false, coupon: false, wanted: false, record: false, company_index: false },
      { autoBind: true },
    );
  }

  private async getPartners(company_index: number | null): Promise<Partners> {
    // A coupon of a company that the person does not work for.
    if (company_index === null) throw new Error('unknown company');
    return { company_index, partners: asList<Choice>(await getPartners(storedCompanies()[company_index].id)) };
  }

  /** The coupon as it is now. It may have moved to another company. */
  private async read({ id, company_id }: Coupon) {
    // The coupon's own company is searched first and the others after it, so a coupon that was
    // moved is still found.
    const others = storedCompanies().filter((company) => whole(company.id) !== whole(company_id));
    const stored = await listed(
      id,
      [company_id, ...others.map((company) => company.id)].map((company) => () => couponsOf(company)),
    );
    return stored && { ...textsOf(stored), ...this.partnerOf(stored) };
  }

  /** Only the coupon's own company has its partner. */
  private partnerOf({ company_id, partner_id }: Coupon): { partner_index?: number | null } {
    // An empty object leaves the partner in the form as it is. A position found in one company's
    // list would point to somebody else in another's.
    const { value } = this.partners;
    const own = value && companyPosition(company_id) === value.company_index;
    return own ? { partner_index: positionOf(value.partners, partner_id) } : {};
  }

  async start(): Promise<void> {
    if (!(await this.partners.start())) return;
    // The old position belonged to the previous list: position 2 there may be a different partner
    // here, or nobody. It is cleared before the coupon's own partner is looked up.
    this.form.set('partner_index', null);
    if (this.coupon) this.form.load(this.partnerOf(this.coupon));
  }

  async selectCompany(position: number): Promise<void> {
    this.wanted = position;
    await this.start();
  }

  get color(): string {
    return COLORS[this.form.values.color_index].color;
  }

  showColors(open: boolean): void {
    this.color_modal = open;
  }

  selectColor(position: number): void {
    this.form.set('color_index', position);
    this.color_modal = false;
  }

  back(): void {
    if (!this.form.locked) router.replace('coupons', { company_index: this.company_index });
  }

  async addCoupon(): Promise<void> {
    const { form, partners } = this;
    // While partners are loading, the list and the chosen position may not belong together, so
    // nothing is saved then.
    if (!partners.value || partners.loading || form.locked || !form.passes()) return;
    // Taken once, so that the company, the partner list and the page returned to all agree.
    const { company_index, partners: list } = partners.value;
    const saved = await form.save({
      title: 'Guardando cupón',
      // The values are read when sending, not before, so that what goes out is what the form holds
      // at that moment. `partner_index` can't be null here, because `passes` would have marked it.
      send: () => {
        const { name, value, partner_index } = form.values;
        const company_id = storedCompanies()[company_index].id;
        const partner_id = list[partner_index as number].id;
        const coupon = { company_id, partner_id, color: this.color, name, value };
        // Id 0 stands for a new coupon. The second argument finds the ids of stored coupons that
        // equal this one, by which a save whose answer got lost can be recognised instead of made
        // twice.
        return this.record.save(
          this.coupon?.id ?? 0,
          async () => (await couponsOf(company_id)).filter((stored) => isAlike(coupon, stored)).map(({ id }) => id),
          (id) => addCoupon({ id, ...coupon }),
        );
      },
      refused: () => toast.danger('¡Error al guardar el cupón!', 'Intente nuevamente'),
    });
    // No success: the form stays open with what was typed.
    if (saved === undefined) return;
    toast.success('¡Cupón guardado correctamente!');
    router.replace('coupons', { company_index });
  }
}
