/*
 * Keeps one company's coupons as a list and turns taps into a move to the form or a deletion on
 * the back end. The filter's company_index is a position among storedCompanies(), not an id;
 * loading, opening the form and deleting all start from it, so they act on the company on display.
 */
import { makeAutoObservable } from 'mobx';
import { asList } from '../../api/answers';
import { type Coupon, deleteCoupon, getCoupons } from '../../api/coupon';
import { askAndChange, deletion, showChange } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';

/** What the customers of a company's business partners may bring. */
export class Coupons {
  readonly list: PagedList<Coupon, { company_index: number }>;

  constructor(company_index = 0) {
    this.list = new PagedList({
      filter: { company_index },
      // Search word and page are ignored: the request depends on the company alone.
      load: async (_search, _page, filter) =>
        asList<Coupon>(await getCoupons(storedCompanies()[filter.company_index].id)),
    });
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  add(): void {
    this.open(null);
  }

  edit(coupon: Coupon): void {
    this.open(coupon);
  }

  private open(coupon: Coupon | null): void {
    router.replace('addCoupon', { coupon, company_index: this.list.filter.company_index });
  }

  async deleteCoupon(coupon: Coupon): Promise<void> {
    // Read before the question is asked, so a filter changed meanwhile cannot send the deletion to
    // another company.
    const company = storedCompanies()[this.list.filter.company_index];
    const answer = await askAndChange(
      { title: '¿Está seguro de eliminar el cupón?' },
      { wait: 'Eliminado cupón', send: () => deletion(this.list, coupon, () => deleteCoupon(coupon.id, company.id)) },
    );
    showChange(this.list, answer, answer?.coupons, {
      done: '¡Cupón eliminado correctamente!',
      refused: '¡Error al eliminar el cupón!',
    });
  }
}
