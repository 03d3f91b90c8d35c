import { makeAutoObservable } from 'mobx';
import { asList } from '../../api/answers';
import { type Coupon, deleteCoupon, getCoupons } from '../../api/coupon';
import { askAndChange, showChange } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';

/** What the customers of a company's business partners may bring. */
export class Coupons {
  readonly list = new PagedList<Coupon, { company_index: number }>({
    filter: { company_index: 0 },
    load: async (_search, _page, { company_index }) =>
      asList<Coupon>(await getCoupons(storedCompanies()[company_index].id)),
  });

  constructor() {
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  selectCompany(company_index: number): void {
    void this.list.choose({ company_index });
  }

  add(): void {
    router.replace('addCoupon', { coupon: null });
  }

  edit(coupon: Coupon): void {
    router.replace('addCoupon', { coupon });
  }

  async deleteCoupon({ id }: Coupon): Promise<void> {
    const company = storedCompanies()[this.list.filter.company_index];
    const answer = await askAndChange(
      { title: '¿Está seguro de eliminar el cupón?' },
      { wait: 'Eliminado cupón', send: () => deleteCoupon(id, company.id) },
    );
    showChange(this.list, answer, answer?.coupons, {
      done: '¡Cupón eliminado correctamente!',
      refused: '¡Error al eliminar el cupón!',
    });
  }
}
