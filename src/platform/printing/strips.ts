import { makeAutoObservable, observableShallow } from 'mobx';
import type { Paper } from './paper';

interface Strip {
  id: number;
  /** Where a device would have sent it. */
  printer: string;
  paper: Paper;
  close: () => void;
}

/** What the browser has printed and nobody has put away yet. */
class Strips {
  papers: Strip[] = [];
  private last = 0;

  constructor() {
    makeAutoObservable<this, 'last'>(this, { papers: observableShallow, last: false }, { autoBind: true });
  }

  /** Ends when the person has looked at it. */
  show(paper: Paper, printer: string): Promise<void> {
    this.last += 1;
    const id = this.last;
    return new Promise((close) => this.papers.push({ id, printer, paper, close }));
  }

  putAway(): void {
    const shown = this.papers;
    this.papers = [];
    for (const { close } of shown) close();
  }
}

export const strips = new Strips();
