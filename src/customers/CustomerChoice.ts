import { makeAutoObservable } from 'mobx';
import { asList } from '../api/answers';
import { getCustomers } from '../api/customer';
import type { Customer } from '../api/pos';
import type { Company } from '../api/session';
import { PagedList } from '../core/PagedList';
import { getPermission } from '../core/session';
import { toast } from '../platform/dialogs';
import { withRecord } from '../sale/customerRecord';
import { person } from './person';
import { QuickCustomer } from './QuickCustomer';

/** Who opened the picker, and what they want to hear. */
export interface Opener {
  /** Opens the form at once, because the customer lacks data that the sale needs. */
  update: boolean;
  /** Allows new customers. */
  add: boolean;
  company: Company;
  customer: Customer | null;
  selectCustomer: (customer: Customer) => void;
  /** The customer chosen so far is to be forgotten. */
  deleteCustomer: () => void;
}

/** One opening of the customer picker: a list to choose from, and a form for new customers. */
export class CustomerChoice {
  tab_index: number;
  readonly customers: PagedList<Customer>;
  readonly quick: QuickCustomer;

  constructor(private readonly opener: Opener) {
    const { company, selectCustomer, update } = opener;
    this.tab_index = update && getPermission('addcustomer') ? 1 : 0;
    this.quick = new QuickCustomer(company, selectCustomer);
    this.customers = new PagedList({
      items: 50,
      load: async (search, page) => asList<Customer>(await getCustomers(search, company.id, page)),
      onLastPage: () => toast.note('¡Advertencia!', `¡No hay mas ${person()}s que mostrar!`),
    });
    makeAutoObservable<this, 'opener'>(this, { opener: false, customers: false, quick: false }, { autoBind: true });
  }

  get adds(): boolean {
    return this.opener.add && getPermission('addcustomer');
  }

  start(): Promise<unknown> {
    return this.tab_index === 1 ? this.quick.correct(this.opener.customer) : this.customers.start();
  }

  selectTab(position: number): Promise<unknown> {
    this.opener.deleteCustomer();
    this.tab_index = position;
    if (position === 1) return this.quick.create();
    this.customers.search = '';
    return this.customers.restart();
  }

  add(): Promise<unknown> {
    return this.selectTab(1);
  }

  select(customer: Customer): void {
    this.opener.selectCustomer(withRecord(customer));
  }

  /** Corrects the chosen customer, who stays chosen. */
  edit(customer: Customer): Promise<void> {
    this.tab_index = 1;
    return this.quick.correct(customer);
  }
}
