import { decimal, whole } from '../../api/answers';
import { currentUser } from '../../core/session';
import type { Sale } from '../../sale/Sale';

interface Row {
  id: number;
  client_name: string | null;
  total: unknown;
}

/**
 * Saves a cart as a document once. When the answer to a try was lost, the next one looks for it first: the same cart
 * would wait twice, and goods of a consignment would leave the shelf twice.
 */
export class SavedOnce<Listed extends Row> {
  /** The documents that there were before; nothing as long as nobody knows. */
  private before: Set<number> | undefined;
  private doubtful = false;

  constructor(
    private readonly list: () => Promise<Listed[]>,
    private readonly authorOf: (row: Listed) => string | null,
  ) {
    list().then(
      (rows) => {
        this.before ??= new Set(rows.map(({ id }) => id));
      },
      () => undefined,
    );
  }

  async save(sale: Sale, name: string, send: () => Promise<unknown>): Promise<unknown> {
    if (this.doubtful) {
      const found = await this.find(sale.charged.total, name);
      if (found) return found.id;
    }
    this.doubtful = true;
    const answer = await send();
    // A number leaves no doubt, whatever it says.
    this.doubtful = Number.isNaN(whole(answer));
    return answer;
  }

  private async find(total: number, name: string): Promise<Listed | undefined> {
    const { before } = this;
    if (!before) return undefined;
    return (await this.list()).findLast(
      (row) =>
        !before.has(row.id) &&
        (row.client_name ?? '').trim() === name.trim() &&
        this.authorOf(row) === currentUser()?.name &&
        Math.abs(decimal(row.total) - total) < 0.011,
    );
  }
}
