import { makeAutoObservable, observableRef } from 'mobx';
import type { Company } from '../api/session';
import { storedCompanies } from './session';

/** Which company the person wants to work for: asked only of those who have several. */
export class CompanyChoice {
  private answer?: (company?: Company) => void = undefined;

  constructor() {
    makeAutoObservable<this, 'answer'>(this, { answer: observableRef }, { autoBind: true });
  }

  get asking(): boolean {
    return this.answer !== undefined;
  }

  /** Nothing when the person went back. */
  ask(): Promise<Company | undefined> {
    const companies = storedCompanies();
    if (companies.length < 2) return Promise.resolve(companies[0]);
    this.choose(undefined);
    return new Promise((resolve) => {
      this.answer = resolve;
    });
  }

  choose(company: Company | undefined): void {
    this.answer?.(company);
    this.answer = undefined;
  }

  cancel(): void {
    this.choose(undefined);
  }
}
