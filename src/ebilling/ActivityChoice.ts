import { makeAutoObservable, observableRef } from 'mobx';
import { asList } from '../api/answers';
import { getEconomicActivityCompany } from '../api/electronicBilling';
import type { EconomicActivity } from '../api/pos';
import { Load } from '../core/Load';

interface Subject {
  title: string;
  /** Which document it is, where it is known. */
  about: string;
}

interface Question extends Subject {
  activities: Load<EconomicActivity[]>;
  answer: (code?: string) => void;
}

/** Asks under which of a company's registered activities a document is accepted or rejected. */
export class ActivityChoice {
  question: Question | null = null;
  /** Position of the chosen activity. */
  index = 0;

  constructor() {
    makeAutoObservable(this, { question: observableRef }, { autoBind: true });
  }

  get activities(): EconomicActivity[] | null {
    return this.question?.activities.value ?? null;
  }

  /** The activity's code; nothing when the person went back. */
  ask(subject: Subject, company_id: number): Promise<string | undefined> {
    this.close();
    this.index = 0;
    const activities = new Load(async () => asList<EconomicActivity>(await getEconomicActivityCompany(company_id)));
    void activities.start();
    return new Promise((answer) => this.open({ ...subject, activities, answer }));
  }

  private open(question: Question): void {
    this.question = question;
  }

  select(index: number): void {
    this.index = index;
  }

  apply(): void {
    const activity = this.activities?.[this.index];
    if (activity) this.close(activity.code ?? '');
  }

  close(code?: string): void {
    this.question?.answer(code);
    this.question = null;
  }
}
