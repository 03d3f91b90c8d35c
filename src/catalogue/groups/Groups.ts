import { compareStructural, makeAutoObservable, observable } from 'mobx';
import { isDone } from '../../api/answers';
import { Attempt } from '../../core/Attempt';
import { askAndChange, change } from '../../core/change';
import { RecordGone } from '../../core/failure';
import { OwnChanges } from '../../core/OwnChanges';
import { PagedList } from '../../core/PagedList';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import type { Returned } from '../../core/scenes';
import { storedCompanies } from '../../core/session';
import { textOf } from '../../core/shown';
import { isSameText } from '../../core/text';
import { ask, tell, toast } from '../../platform/dialogs';

export interface Entry {
  id: number;
  name: string;
  photo_url?: string | null;
}

export type Level = 'group' | 'member';

/** What one level is called in every sentence about it. */
export interface Words {
  placeholder: string;
  add: string;
  edit: string;
  remove: string;
  saving: string;
  saved: string;
  notSaved: string;
  removing: string;
  removed: string;
  notRemoved: string;
  /** Asked before one is deleted. */
  sure: string;
  warning?: string;
  /** Said when a second new one is wanted while the first is not saved yet. */
  oneAtATime: string;
  pending: string;
}

/** What is sent of a row: `photo_url` is a new picture, or the stored one's name. */
export interface EntryForm {
  id: number;
  name: string;
  photo_url: string | null;
  old_photo: string | null;
}

interface Answer<Group> {
  state: unknown;
  list: Group[];
}

export interface Kind<Group extends Entry> {
  title: string;
  words: Record<Level, Words>;
  /** Said of a company without any, and of a group without members. */
  empty: string;
  emptyGroup: string;
  pictures: boolean;
  /** Permissions of the row menus; without them they are open to everybody here. */
  rights?: { add: string; edit: string; remove: string };
  /** The key that tells the screen below to load its own list again. */
  refresh: Returned;
  membersOf: (group: Group) => Entry[];
  load: (company_id: number, search: string) => Promise<Group[]>;
  save: (entry: EntryForm, company_id: number, parent: number | null) => Promise<Answer<Group>>;
  remove: (level: Level, entry: Entry, company_id: number) => Promise<Answer<Group>>;
}

/** A row while somebody writes in it. The list itself changes only with an answer. */
export class Draft {
  name: string;
  readonly photo: Photo;
  missing = false;
  /** The last save had no answer: it may be stored. */
  inDoubt = false;
  private tries = 0;
  readonly attempt = new Attempt();
  readonly changes: OwnChanges<{ name: string }>;

  constructor(
    readonly level: Level,
    readonly entry: Entry,
    /** The group of a member. */
    readonly parent: number | null,
  ) {
    this.name = textOf(entry.name);
    this.changes = new OwnChanges({ name: entry.name });
    this.photo = new Photo(entry.photo_url);
    makeAutoObservable(
      this,
      { level: false, entry: false, parent: false, photo: false, inDoubt: false, attempt: false, changes: false },
      { autoBind: true },
    );
  }

  /** Another one whenever somebody has gone on with it. */
  get state(): unknown[] {
    return [this.name, this.photo.picked, this.tries];
  }

  setName(name: string): void {
    this.name = name;
    this.missing = false;
  }

  mark(): void {
    this.missing = true;
  }

  try(): void {
    this.tries += 1;
  }
}

const NEW: Entry = { id: 0, name: '' };

/** Groups with their members, such as categories, each written in its own row and saved at once. */
export class Groups<Group extends Entry> {
  readonly list: PagedList<Group, { company_index: number }>;
  /** Ids of the groups whose members are shown. */
  readonly open = observable.set<number>();
  readonly drafts = observable.map<string, Draft>(undefined, { deep: false });

  constructor(
    readonly kind: Kind<Group>,
    company_index: number,
    /** Another screen opened it for its own company, and wants to hear of changes. */
    readonly bound: boolean,
  ) {
    this.list = new PagedList({
      filter: { company_index },
      load: async (search, _page, filter) => {
        const before = [...this.drafts].map(([key, draft]) => ({ key, draft, state: draft.state }));
        const groups = await kind.load(storedCompanies()[filter.company_index].id, search);
        // Not what was begun, or gone on with, while the list was on its way.
        for (const { key, draft, state } of before)
          if (this.drafts.get(key) === draft && compareStructural(draft.state, state)) this.drafts.delete(key);
        return groups;
      },
    });
    makeAutoObservable(
      this,
      { kind: false, list: false, open: false, drafts: false, bound: false },
      { autoBind: true },
    );
  }

  get company_id(): number {
    return storedCompanies()[this.list.filter.company_index].id;
  }

  draftOf(level: Level, id: number): Draft | undefined {
    return this.drafts.get(`${level} ${id}`);
  }

  get newMember(): Draft | undefined {
    return this.draftOf('member', 0);
  }

  toggle(id: number): void {
    if (!this.open.delete(id)) this.open.add(id);
  }

  /** The search key of the keyboard starts afresh. */
  searchAll(): void {
    this.open.clear();
    void this.list.restart();
  }

  async selectCompany(company_index: number): Promise<void> {
    const pending = this.draftOf('group', 0);
    const { pending: message } = this.kind.words.group;
    if (pending && !(await ask('¡Esta seguro de cambiar de compañía!', message, 'Cambiar'))) return pending.mark();
    this.list.search = '';
    if (await this.list.choose({ company_index })) this.open.clear();
  }

  async addGroup(): Promise<void> {
    if (!this.list.rows || this.list.changing) return;
    const pending = this.draftOf('group', 0);
    if (!pending) return this.write(new Draft('group', NEW, null));
    pending.mark();
    const { oneAtATime, pending: message } = this.kind.words.group;
    await tell(oneAtATime, message);
  }

  async addMember(group: Group): Promise<void> {
    const pending = this.newMember;
    if (!pending) {
      this.open.add(group.id);
      return this.write(new Draft('member', NEW, group.id));
    }
    const holder = this.list.rows?.find(({ id }) => id === pending.parent);
    const { oneAtATime, pending: message } = this.kind.words.member;
    await tell(oneAtATime, `${message} ${holder?.name ?? ''}`);
    pending.mark();
    this.open.replace(holder ? [holder.id] : []);
  }

  edit(level: Level, entry: Entry, parent: number | null): void {
    this.write(new Draft(level, entry, parent));
  }

  private write(draft: Draft): void {
    this.drafts.set(`${draft.level} ${draft.entry.id}`, draft);
  }

  cancel({ level, entry, inDoubt }: Draft): void {
    this.drafts.delete(`${level} ${entry.id}`);
    if (inDoubt) void this.renew();
  }

  /** Shows what is stored by now. Other rows that are being written stay open. */
  private async renew(): Promise<void> {
    const { company_id, list } = this;
    const { rows: before, shown } = list;
    const rows = await this.kind.load(company_id, shown).catch(() => null);
    if (rows && list.rows === before) list.rows = rows;
  }

  async save(draft: Draft): Promise<void> {
    // Whoever chose another company was asked whether it may go.
    if (this.list.changing) return;
    const { level, entry, parent, photo, name } = draft;
    if (!name.trim()) return draft.mark();
    draft.try();
    const { saving, saved, notSaved } = this.kind.words[level];
    const { company_id } = this;
    /** The rows beside which this one stands, as they are now. */
    const current = async (): Promise<Entry[]> => {
      const groups = await this.kind.load(company_id, '');
      return level === 'group' ? groups : groups.filter(({ id }) => id === parent).flatMap(this.kind.membersOf);
    };
    const sameNamed = async () => (await current()).filter((row) => isSameText(row.name, name)).map(({ id }) => id);
    const answer = await change({
      wait: saving,
      send: async () => {
        const stored = entry.id ? (await current()).find(({ id }) => id === entry.id) : entry;
        if (!stored) throw new RecordGone();
        const old_photo = stored.photo_url ?? '';
        const named = draft.changes.over({ name: stored.name }, { name });
        const form = { ...named, photo_url: photo.bare ?? old_photo, old_photo };
        return draft.attempt.save(entry.id, sameNamed, (id) => this.kind.save({ ...form, id }, company_id, parent));
      },
    });
    draft.inDoubt = !answer;
    if (answer) this.take(answer, saved, notSaved);
  }

  async remove(level: Level, entry: Entry): Promise<void> {
    const { sure, warning, removing, removed, notRemoved } = this.kind.words[level];
    const { company_id, kind } = this;
    const answer = await askAndChange(
      { title: sure, message: warning },
      {
        wait: removing,
        send: async () => {
          const answer = await kind.remove(level, entry, company_id);
          if (isDone(answer.state)) return answer;
          // Somebody else may have deleted it already.
          const list = await kind.load(company_id, '');
          const rows: Entry[] = level === 'group' ? list : list.flatMap(kind.membersOf);
          return { state: !rows.some(({ id }) => id === entry.id), list };
        },
      },
    );
    if (answer) this.take(answer, removed, notRemoved);
  }

  /** After a refusal what was typed stays in its row. */
  private take({ state, list }: Answer<Group>, done: string, refused: string): void {
    if (!isDone(state)) {
      toast.danger(refused, 'Intente nuevamente');
      return;
    }
    this.drafts.clear();
    this.list.replace(list);
    toast.success(done);
  }

  async leave(): Promise<void> {
    const message = 'Si aun no ha guardado perderá los cambios realizados';
    if (!(await ask('¿Está seguro de regresar?', message, 'Regresar'))) return;
    router.back(this.bound ? this.kind.refresh : undefined);
  }
}
