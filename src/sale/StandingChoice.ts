import { makeAutoObservable } from 'mobx';

/** A position that the cashier has chosen for every customer, and that a document may change for its cart alone. */
export class StandingChoice<Position extends number | null> {
  /** What the document in the cart has brought; undefined without one. */
  private brought: Position | undefined = undefined;
  /** What was chosen before that. */
  private before: Position;

  constructor(public now: Position) {
    this.before = now;
    makeAutoObservable<this, 'brought' | 'before'>(this, { brought: false, before: false });
  }

  select(position: Position): void {
    this.now = position;
  }

  selectForCart(position: Position): void {
    if (this.now !== this.brought) this.before = this.now;
    this.brought = position;
    this.now = position;
  }

  /** Whatever the cashier has chosen last stays. Back at the document's own, he has chosen nothing. */
  cartIsOver(): void {
    if (this.now === this.brought) this.now = this.before;
    this.brought = undefined;
  }

  /** There is a new list: `stays` finds the place that a position has in it. */
  follow(stays: (position: Position) => Position): void {
    this.now = stays(this.now);
    this.before = stays(this.before);
    if (this.brought !== undefined) this.brought = stays(this.brought);
  }
}
