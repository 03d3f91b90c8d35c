/*
 * Keeps the paged customer list of the chosen company and carries out what the screen asks for.
 * The company is kept as a position in storedCompanies(), inside the list's filter, and both
 * loading and deleting turn it into an id when they run. Adding and editing only open the
 * addCustomer scene, while a deletion ends by updating the list.
 */
import { makeAutoObservable } from 'mobx';
import { asList } from '../api/answers';
import { type Client, deleteCustomer, getCustomers } from '../api/customer';
import { askAndChange, deletion, showChange } from '../core/change';
import { PagedList } from '../core/PagedList';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { toast } from '../platform/dialogs';
import { currentCustomer } from './findCustomers';
import { Person, person } from './person';

/** The customers of one of the person's companies. */
export class Customers {
  readonly list = new PagedList<Client, { company_index: number }>({
    items: 50,
    filter: { company_index: 0 },
    // The index must be a valid position: 0 asks for the customers of the first stored company.
    load: async (search, page, { company_index }) =>
      asList<Client>(await getCustomers(search, storedCompanies()[company_index].id, page)),
    onLastPage: () => toast.note(`¡No hay mas ${person()}s que mostrar!`),
  });

  constructor() {
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  selectCompany(company_index: number): void {
    // Emptied before choosing, so that the next company isn't searched for a word typed for the
    // last one.
    this.list.search = '';
    void this.list.choose({ company_index });
  }

  add(): void {
    router.open('addCustomer', { customer: null });
  }

  edit(customer: Client): void {
    router.open('addCustomer', { customer });
  }

  /** Whoever was just saved is among the first: what was searched for is over. */
  refresh(): void {
    this.list.search = '';
    void this.list.restart();
  }

  async remove(customer: Client): Promise<void> {
    const { id, photo_url = null } = customer;
    // Taken before the question is asked, so the check and the deletion both concern the same
    // company, whatever the filter holds by then.
    const company = storedCompanies()[this.list.filter.company_index];
    // Tells whether the customer still exists in that company, by looking his record up anew.
    const has = async () => !!(await currentCustomer(customer, company.id));
    const answer = await askAndChange(
      { title: `¿Esta seguro de eliminar el ${person()}?` },
      {
        wait: `Eliminado el ${person()}`,
        send: () => deletion({ has }, customer, () => deleteCustomer(id, photo_url, '', company.id, 0)),
      },
    );
    showChange(this.list, answer, answer?.customers, {
      done: `${Person()} eliminado correctamente!`,
      refused: `¡Error al eliminar el ${person()}!`,
    });
  }
}
