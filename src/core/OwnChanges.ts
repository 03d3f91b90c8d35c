import { type Joining, merged, settled } from './merged';

/** What somebody changes here of a record that others change too, for a screen that goes on showing it as it came. */
export class OwnChanges<Values extends object> {
  constructor(
    private before: Partial<Values>,
    private readonly joining: Joining = {},
    /** What went out last: without an answer it may be stored. */
    private doubt: Partial<Values> = {},
  ) {}

  /** With these another run of the app goes on. */
  get sides(): { before: Partial<Values>; sent: Partial<Values> } {
    return { before: this.before, sent: this.doubt };
  }

  /** What goes out now: the record as the back end has it, with the changes that make it `mine` laid over it. */
  over(now: Partial<Values>, mine: Values): Values {
    this.before = settled(this.before, this.doubt, now, this.joining);
    this.doubt = { ...mine };
    return merged(this.before, mine, now, this.joining);
  }
}
