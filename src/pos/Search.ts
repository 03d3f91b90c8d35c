import { makeAutoObservable } from 'mobx';
import { storedCode } from '../core/barcodes';
import { REST } from '../core/PagedList';
import type { Catalogue } from './Catalogue';
import type { Documents } from './Documents';
import type { ItemEntry } from './ItemEntry';
import { PRODUCTS } from './tabs';

const BARCODE = /^\d{8,14}$/;

/** The search box over the tabs. */
export class Search {
  private resting: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly catalogue: Catalogue,
    private readonly documents: Documents,
    private readonly entry: ItemEntry,
  ) {
    makeAutoObservable<this, 'catalogue' | 'documents' | 'entry' | 'resting'>(
      this,
      { catalogue: false, documents: false, entry: false, resting: false },
      { autoBind: true },
    );
  }

  private get inCatalogue(): boolean {
    return this.documents.tab === PRODUCTS;
  }

  /** Each side keeps its own text: what is asked for next, a category or the five-second refresh, goes by it. */
  get text(): string {
    return this.inCatalogue ? this.catalogue.items.search : this.documents.search;
  }

  set(text: string): void {
    if (this.inCatalogue) this.catalogue.items.search = text;
    else this.documents.search = text;
  }

  /** Whoever types sees what was found as soon as he rests. A code is sold by the Enter that ends it. */
  type(text: string): void {
    const { tab } = this.documents;
    this.set(text);
    clearTimeout(this.resting);
    if (this.inCatalogue && BARCODE.test(text.trim())) return;
    this.resting = setTimeout(() => {
      if (this.documents.tab !== tab || this.text !== text) return;
      if (text.trim()) this.submit();
      else this.end();
    }, REST);
  }

  /** The screen closes. */
  close(): void {
    clearTimeout(this.resting);
  }

  /** The cross in the box: what was searched for is over, and the whole list is back. */
  end(): void {
    clearTimeout(this.resting);
    if (this.inCatalogue) this.catalogue.endSearch();
    else {
      this.set('');
      this.documents.reload();
    }
  }

  submit(): void {
    clearTimeout(this.resting);
    if (!this.inCatalogue) this.documents.reload();
    else if (BARCODE.test(this.text.trim())) void this.sellCode(this.text);
    else this.catalogue.submitSearch();
  }

  /** On a phone or tablet a hand scanner types into the search box: what it reads is sold, not only shown. */
  private async sellCode(typed: string): Promise<void> {
    // The next code may be on its way into the box already.
    const isThere = () => this.text === typed;
    let known = true;
    await this.entry.scanByHand(storedCode(typed.trim()), () => {
      known = false;
      if (isThere()) this.catalogue.submitSearch();
    });
    if (known && isThere()) this.set('');
  }
}
