/*
 * Holds the state behind the page that makes or edits a product or a service of one company.
 * Opening it loads the company's setting, its lists and the present record, and fills the form
 * before the lists become available, which is what the resuming of a draft waits for. Changes made
 * on the page go into the form, whose validation and saving are given callbacks from here. A save
 * passes through an attempt that can look for a record whose answer was lost, and a draft keeps
 * what was entered and sent. Changing the company replaces the lists, the record, the attempt and
 * the draft together, since they belong to one company.
 */
import { makeAutoObservable, when } from 'mobx';
import { asList, asRecord, isSet, whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { CompanySetting, SubCategory } from '../../api/pos';
import {
  addProduct,
  getProduct,
  getProductInfo,
  getProducts,
  type ProductPhoto,
  type ProductRow,
} from '../../api/product';
import { getSetting } from '../../api/setting';
import { Attempt } from '../../core/Attempt';
import { change } from '../../core/change';
import { Form } from '../../core/Form';
import { FormDraft } from '../../core/FormDraft';
import { reportsToHacienda } from '../../core/hacienda';
import { Load } from '../../core/Load';
import { settledPhotos } from '../../core/listedPhotos';
import { positionOf } from '../../core/positions';
import { router } from '../../core/router';
import type { SceneReturns } from '../../core/scenes';
import { companyPosition, storedCompanies } from '../../core/session';
import { tell, toast } from '../../platform/dialogs';
import type { PickedPhoto } from '../../platform/photos';
import { PriceListChoice } from './PriceListChoice';
import { joinedPhotos, toggled, withMain, withPhoto } from './photos';
import { applyFragment, applyIva, type PriceChange, type Prices } from './pricing';
import {
  bodyOf,
  CABYS_MISSING,
  companyLists,
  exactOf,
  isSame,
  JOINING,
  type Lists,
  modifierEntries,
  NO_VALUES,
  type ProductValues,
  priceListEntries,
  renewedLists,
  subCategories,
  TAXES_MISSING,
  valuesOf,
  wrong,
  wrongFractions,
} from './record';
import { TaxChoice } from './TaxChoice';

export const TABS = { GENERAL: 0, PHOTOS: 1, ADVANCED: 2 };

interface Inputs {
  /**
   * A position in the stored companies, not an id. It gives way to the position of the product's
   * own company when that one is found.
   */
  company_index: number;
  /** Null for a new one. */
  product: ProductRow | null;
  /**
   * Read through isSet: a set value makes the page one for services.
   */
  service: number;
}

/**
 * As it is now, with what the company offers: the list that it was chosen from may be from this morning. Without a
 * product when it was deleted since.
 */
async function currentRecord(id: number | null, company_id: number) {
  // The answer counts as the record when it carries the id that was asked for. Asked for 12 and
  // answered with another id, product comes back undefined while the lists are still handed over.
  const answer = asRecord<Awaited<ReturnType<typeof getProduct>>>(await getProduct(id ?? 0, company_id), 'product');
  return { lists: answer, product: whole(answer.product.id) === whole(id) ? answer.product : undefined };
}

/**
 * Looks for the products that say the same as a new one that is sent. The latest stand first: one page has it, however
 * many share a short name.
 */
const findProducts = (sent: ProductValues, lists: Lists, company_id: number, service: 0 | 1) => async () =>
  asList<ProductRow>(await getProducts(sent.product_name.trim(), company_id, 0, service))
    .filter((row) => isSame(row, sent, lists))
    .map(({ id }) => id);

/** Makes a product or a service, or changes one. */
export class AddProduct {
  /**
   * The callbacks look up service and needsCabys when they run, not here: field initialisers run
   * before the constructor body, so service has no value yet at this point.
   */
  readonly form = new Form<ProductValues>(
    { ...NO_VALUES },
    (values) => wrong(values, { service: this.service, needsCabys: this.needsCabys }),
    { ...JOINING, fresh: true, read: (sent) => this.read(sent) },
  );
  readonly lists: Load<Lists>;
  /**
   * Gets this object while it is still being built: lists and service are not set until the
   * constructor body runs.
   */
  readonly taxes = new TaxChoice(this);
  readonly priceLists = new PriceListChoice(this);
  readonly service: boolean;
  tab_index = TABS.GENERAL;
  setting: CompanySetting | null = null;
  /** The dialog in which the fractions are priced is open. */
  fragmented_modal = false;
  /** "Lista de precios" and "Aditivos" take new entries. */
  apply_price_list = false;
  apply_modifier = false;
  modifier_modal = false;
  /** The record that is edited, as it was read last: each company has its own of a product, or none yet. */
  private record: ProductRow | null = null;
  /**
   * Covers the saves of one record in one company, and take replaces it. For a new record its
   * made() gives the id of one that was stored though the answer never came.
   */
  private attempt = new Attempt();
  /** A new one of another company may have been made without an answer. */
  private leftInDoubt = false;
  /**
   * Undefined until resume or a change of company has started one. Calls on it use ?. for that
   * reason.
   */
  private draft?: FormDraft<ProductValues> = undefined;

  constructor(readonly inputs: Inputs) {
    this.service = isSet(inputs.service);
    this.lists = new Load(() => this.open());
    // The entries set to false are left out of observation, so a view does not react when record,
    // attempt or draft is replaced. The private ones have to be named in the type argument for
    // TypeScript to accept them. With autoBind the methods can be handed over as plain callbacks.
    makeAutoObservable<this, 'record' | 'attempt' | 'leftInDoubt' | 'draft'>(
      this,
      {
        form: false,
        lists: false,
        taxes: false,
        priceLists: false,
        service: false,
        inputs: false,
        record: false,
        attempt: false,
        leftInDoubt: false,
        draft: false,
      },
      { autoBind: true },
    );
  }

  /** What is chosen belongs to the lists of one company: so does the draft. */
  private newDraft(): FormDraft<ProductValues> {
    const fields = Object.keys(NO_VALUES) as (keyof ProductValues)[];
    // The company comes from the form, so the form has to be filled for that company first.
    // Product 12 of company 7 gets "producto of 7" with 12, and a new one gets 0.
    return new FormDraft(this.form, `${this.noun} of ${this.company_id}`, whole(this.inputs.product?.id) || 0, fields);
  }

  /** Goes on where an earlier run of the app was ended, as a phone may do behind its camera. */
  async resume(): Promise<void> {
    // The form is filled before open returns the lists, so once they are there company_id can be
    // read and record is known.
    await when(() => this.lists.value !== null);
    this.draft = this.newDraft();
    this.draft.start();
    const kept = await this.draft.kept();
    if (!kept) return;
    const { fields, photo, sent } = kept;
    this.form.restore(fields, sent?.values, !this.record?.id);
    // A record that exists only needs its photos matched with what was sent. For a new one the
    // attempt takes over the sent values and a way to find them, so that a product which was
    // stored after all is not made a second time.
    if (sent && this.record?.id) await this.settlePhotos(sent.values.photos);
    else if (sent) this.attempt.resume(sent, this.find(sent.values));
    // Added last, because it builds on the photos as they were restored and settled.
    if (photo) this.putPhoto(photo.photo);
    toast.note('Se recuperó lo que no se había guardado');
  }

  /**
   * Needs a chosen company: with company_index still null the lookup throws.
   */
  private get company_id(): number {
    return storedCompanies()[this.form.values.company_index as number].id;
  }

  /**
   * Binds the lists and the company as they stand at this call. The function that comes back keeps
   * searching there, even after the page has moved to another company.
   */
  private find(sent: ProductValues) {
    return findProducts(sent, this.lists.value as Lists, this.company_id, this.service ? 1 : 0);
  }

  /** After a save without an answer. */
  private async settlePhotos(sent: readonly ProductPhoto[]): Promise<void> {
    // Takes the names from record, so a caller that has just read the record again must store it
    // first.
    const names = (this.record?.photos ?? []).map(({ name }) => name);
    const photos = await settledPhotos(this.form.values.photos, sent, names, UploadPaths.PRODUCT_URL);
    this.form.set('photos', photos);
  }

  async leave(): Promise<void> {
    if (!(await this.form.mayLeave())) return;
    this.draft?.end();
    // The list is asked to refresh when a save may have gone through unnoticed, in this company or
    // in one chosen earlier.
    router.back(this.leftInDoubt || this.form.inDoubt ? { refresh_product: 1 } : undefined);
  }

  get noun(): 'servicio' | 'producto' {
    return this.service ? 'servicio' : 'producto';
  }

  get title(): string {
    return `${this.inputs.product ? 'Editar' : 'Agregar'} ${this.noun}`;
  }

  /** The company bills electronically, for which everything it sells needs a code. */
  get needsCabys(): boolean {
    const { company_index } = this.form.values;
    const company = company_index === null ? undefined : storedCompanies()[company_index];
    return reportsToHacienda(company, this.setting);
  }

  private async open(): Promise<Lists> {
    const { product } = this.inputs;
    // For a new product the bracket gives null and the position passed in is used, as it is when
    // the product's company has no position.
    const company_index = (product && companyPosition(product.company_id)) ?? this.inputs.company_index;
    const company_id = product?.company_id ?? storedCompanies()[company_index].id;
    // The three requests run side by side, and one failure fails the whole opening. Without a
    // product the third place holds null.
    const answers = await Promise.all([
      getSetting(storedCompanies()[company_index].id),
      getProductInfo(company_id),
      product && currentRecord(product.id, company_id),
    ]);
    const setting = asRecord<CompanySetting>(answers[0]);
    const info = asRecord<(typeof answers)[1]>(answers[1], 'unit_type');
    const lists = {
      ...companyLists(info),
      unit_type: info.unit_type,
      currency: info.currencies?.findLast(({ is_selected }) => isSet(is_selected))?.symbol ?? '',
    };
    // The record just read goes before the one passed in, which fills the form when the answer had
    // no record of that id.
    this.take(setting, company_index, lists, answers[2]?.product ?? product);
    return lists;
  }

  /** Fills the form with a record, or for a new one with the company's choices. */
  private take(setting: CompanySetting, company_index: number, lists: Lists, record: ProductRow | null): void {
    this.setting = setting;
    this.record = record;
    this.attempt = new Attempt();
    // Once true it stays true. It is taken over before the form is filled for another record, so
    // that leave can still ask for a refresh.
    this.leftInDoubt ||= this.form.inDoubt;
    this.form.fill({
      ...NO_VALUES,
      company_index,
      ...(record
        ? valuesOf(record, lists)
        : { price_list: priceListEntries(lists.price_list), modifiers: modifierEntries(lists.modifiers) }),
    });
  }

  selectTab(index: number): void {
    this.tab_index = index;
  }

  change(values: Partial<ProductValues>): void {
    // Runs as one MobX action, so observers see linked values such as the prices change together.
    // The cast to never is there because TypeScript cannot pair a key with the type of its value.
    for (const [key, value] of Object.entries(values) as [keyof ProductValues, never][]) this.form.set(key, value);
  }

  /** What somebody else has changed meanwhile, and what was sold, is not undone. */
  private async read(sent: Partial<ProductValues>): Promise<Partial<ProductValues> | undefined> {
    // A new one whose answer was lost is corrected.
    const id = this.record?.id || (await this.attempt.made());
    // An empty object says that there is no stored record to compare with, whereas undefined says
    // that the record of this id is gone.
    if (!id) return {};
    const { product, lists } = await currentRecord(id, this.company_id);
    if (!product) return undefined;
    const renewed = renewedLists(this.lists.value as Lists, lists);
    this.lists.set(renewed);
    // Stored before the photos are settled, which reads their names from it. For a new one that
    // turned out to exist, it also gives the next save an id, so that save changes the record and
    // does not add another.
    this.record = product;
    if (sent.photos) await this.settlePhotos(sent.photos);
    return valuesOf(product, renewed, sent);
  }

  /** Types into one of the linked prices: the others follow. */
  price(rule: (prices: Prices, text: string) => PriceChange, text: string): void {
    this.change(rule(this.form.values, text));
  }

  applyFragment(on: boolean): void {
    // The bare name is the imported rule, not this method. Without a result the form and the
    // dialog stay as they are.
    const changed = applyFragment(this.form.values, on);
    if (!changed) {
      toast.warning('¡Advertencia!', 'Debes de digitar el costo para poder fraccionar el producto');
      return;
    }
    this.change(changed);
    // Loose pieces stay in stock when only their price is to be another.
    const pieces = this.form.changeOf('fractions_quantity')?.before;
    // Has to follow the change, since changeOf tells how the form differs now. If the quantity was
    // 5 before and the switch altered it, 5 is put back. With 0 before, or no difference, nothing
    // is set.
    if (on && pieces) this.change({ fractions_quantity: pieces });
    this.fragmented_modal = on;
  }

  /** "Aplicar" in the dialog of the fractions. */
  applyFragmented(): void {
    const marks = wrongFractions(this.form.values);
    Object.assign(this.form.marks, marks);
    // One mark is enough to keep the dialog open; with none it closes.
    this.fragmented_modal = Object.keys(marks).length > 0;
  }

  applyIva(on: boolean): void {
    this.change(applyIva(this.form.values, on, this.form.values.selected_taxes));
  }

  /**
   * Takes a position, not an id: removing 1 from three taxes leaves the first and the third. The
   * prices are then worked out again with those.
   */
  removeTaxesList(position: number): void {
    const { values } = this.form;
    this.change(
      applyIva(
        values,
        true,
        values.selected_taxes.filter((_, index) => index !== position),
      ),
    );
  }

  applyPriceList(on: boolean): void {
    const { price_list } = this.form.values;
    // Switching off unselects the entries, so none stays chosen in a hidden section. Switching on
    // leaves them as they are.
    if (!on)
      this.form.set(
        'price_list',
        price_list.map((entry) => ({ ...entry, is_selected: 0 })),
      );
    this.apply_price_list = on;
  }

  applyModifier(on: boolean): void {
    const { modifiers } = this.form.values;
    if (!on)
      this.form.set(
        'modifiers',
        modifiers.map((entry) => ({ ...entry, check: 0 })),
      );
    this.apply_modifier = on;
  }

  showModifiers(open: boolean): void {
    this.modifier_modal = open;
  }

  changeCheckModifier(id: number): void {
    this.checkModifier(id, 1);
    this.modifier_modal = false;
  }

  removeModifier(id: number): void {
    this.checkModifier(id, 0);
  }

  /**
   * An id that is not in the list changes nothing. The entries are copied, not altered in place.
   */
  private checkModifier(id: number, check: 0 | 1): void {
    const { modifiers } = this.form.values;
    this.form.set(
      'modifiers',
      modifiers.map((entry) => (entry.modifier.id === id ? { ...entry, check } : entry)),
    );
  }

  get category_index(): number | null {
    return positionOf(this.lists.value?.categories ?? [], this.form.values.category_id);
  }

  get sub_categories(): SubCategory[] {
    return this.lists.value ? subCategories(this.lists.value, this.form.values.category_id) : [];
  }

  get sub_category_index(): number | null {
    return positionOf(this.sub_categories, this.form.values.sub_category_id);
  }

  selectCategory(position: number): void {
    const category = this.lists.value?.categories[position];
    // The subcategory is cleared because it belongs to the list of the previous category. A
    // position outside the list is ignored.
    if (category) this.change({ category_id: whole(category.id), sub_category_id: null });
  }

  selectSubCategory(position: number): void {
    // The position counts within the subcategories of the category chosen now, and must exist
    // there.
    this.change({ sub_category_id: whole(this.sub_categories[position].id) });
  }

  private get changed(): boolean {
    const { form } = this;
    return Object.keys(form.values).some((key) => form.changeOf(key as keyof ProductValues));
  }

  /** The record as the other company has it: nothing of this one goes before that has come. */
  async onSelectCompany(position: number): Promise<void> {
    const lists = this.lists.value;
    // Choosing the same company again must not fill the form anew, as that would drop what was
    // typed.
    if (!lists || position === this.form.values.company_index) return;
    if (this.changed && !(await this.form.mayLeave('¿Está seguro de cambiar de compañía?', 'Cambiar'))) return;
    const { id } = storedCompanies()[position];
    const answer = await change({
      wait: 'Obteniendo datos',
      send: async () => {
        // Reads everything before anything is replaced: without an answer the page stays with the
        // former company. The attempt is asked here because take puts a new one in its place.
        const setting = asRecord<CompanySetting>(await getSetting(id));
        const info = await getProduct(this.inputs.product?.id ?? 0, id);
        return { setting, info: asRecord<typeof info>(info, 'product'), made: await this.attempt.made() };
      },
    });
    if (!answer) return;
    const { setting, info, made } = answer;
    // Filled in again for the next company, it would stand in both.
    if (made) {
      // The form still points at the former company here, the one in which the record was stored.
      const { name } = storedCompanies()[this.form.values.company_index as number];
      toast.warning(`¡El ${this.noun} ya está guardado en ${name}!`, 'Se había perdido la conexión al guardarlo', 6000);
    }
    // What companyLists does not return is carried over from the lists so far.
    const next = { ...lists, ...companyLists(info) };
    this.lists.set(next);
    // The old draft ends before the switch, and the new one is made after take, because its key is
    // built from the company in the form.
    this.draft?.end();
    this.take(setting, position, next, info.product);
    this.draft = this.newDraft();
    this.draft.start();
    this.closeSections();
  }

  private closeSections(): void {
    this.apply_price_list = false;
    this.apply_modifier = false;
  }

  /** What the categories or the catalogue of codes hand back when they close. */
  returned({ refresh_category, cabys }: SceneReturns['addProduct']): void {
    // Not waited for: the code below is put into the form while the categories are still loading.
    if (isSet(refresh_category)) void this.refreshCategories();
    if (cabys) this.form.set('cabys', cabys);
  }

  private async refreshCategories(): Promise<void> {
    const { company_index } = this.form.values;
    const lists = this.lists.value;
    if (!lists || company_index === null) return;
    const { id } = storedCompanies()[company_index];
    const info = await change({
      wait: 'Obteniendo datos',
      send: async () => asRecord<Pick<Lists, 'categories'>>(await getProductInfo(id), 'categories'),
    });
    // What was chosen stays chosen, wherever it stands now.
    if (info) this.lists.set({ ...lists, categories: info.categories });
  }

  openCategories(): void {
    const { company_index } = this.form.values;
    if (company_index !== null) router.open('category', { from: 1, company_index });
  }

  openCabys(): void {
    router.open('cabys', { cabys: this.form.values.cabys });
  }

  async selectPhoto(): Promise<void> {
    // The photo is picked through the draft, so that one taken while the app was ended can come
    // back in resume. Before a draft exists, nothing happens.
    const photo = await this.draft?.pickPhoto({});
    if (photo) this.putPhoto(photo);
  }

  private putPhoto(photo: PickedPhoto): void {
    this.form.set('photos', withPhoto(this.form.values.photos, photo));
  }

  changeCheckImage(position: number): void {
    this.form.set('photos', withMain(this.form.values.photos, position));
  }

  activeImage(position: number): void {
    this.form.set('photos', toggled(this.form.values.photos, position));
  }

  async addProduct(): Promise<void> {
    const { form } = this;
    if (!this.lists.value || form.locked) return;
    if (!form.passes()) return this.tellWhatIsWrong();
    const service = this.service ? 1 : 0;
    const saved = await form.save({
      title: `Guardando ${this.noun}`,
      send: () => {
        // Taken when the sending starts, not when the save is asked for, because read can replace
        // the record and the lists.
        const { company_id, attempt, record } = this;
        const lists = this.lists.value as Lists;
        // Done before the values are copied, so that the copy holds the joined photos. Untouched
        // photos are left alone.
        if (form.changeOf('photos')) form.set('photos', joinedPhotos(form.values.photos, record?.photos ?? []));
        // A copy, so that the search, the draft and the request work from the same values even if
        // the form changes.
        const values = { ...form.values };
        const exact = record ? exactOf(record, values) : {};
        return attempt.save(record?.id ?? 0, this.find(values), (product_id) => {
          // Noted before the request starts, without waiting for it: resume uses this to settle a
          // save whose answer never came.
          void this.draft?.keepSent({ id: product_id, there: attempt.there, values });
          return addProduct(bodyOf(values, lists, exact, { service, product_id, company_id }));
        });
      },
      // The answer has to be a number above zero: 15 counts as saved, 0 as refused.
      saved: (answer) => whole(answer) > 0,
      refused: () => toast.danger(`¡Error al guardar el ${this.noun}!`, 'Intente nuevamente'),
    });
    // Nothing was saved, so the page stays open and the draft goes on.
    if (saved === undefined) return;
    this.draft?.end();
    await tell(`¡${this.service ? 'Servicio' : 'Producto'} guardado correctamente!`);
    router.back({ refresh_product: 1 });
  }

  /** Goes to the tab with the first mark. */
  private tellWhatIsWrong(): void {
    const marks = Object.keys(this.form.marks);
    const only = (name: keyof ProductValues) => marks.length === 1 && marks[0] === name;
    // The general tab wins over the others. Marks on cabys and photos lead there, photos with
    // max_discount lead to the photos, and max_discount alone leads to the advanced tab.
    const general = marks.some((name) => name !== 'photos' && name !== 'max_discount');
    this.tab_index = general ? TABS.GENERAL : marks.includes('photos') ? TABS.PHOTOS : TABS.ADVANCED;
    // The specific texts are for a single mark. With two or more, the general one about required
    // fields is shown.
    if (only('selected_taxes')) toast.warning('¡Advertencia!', TAXES_MISSING);
    else if (only('cabys')) toast.warning('¡Advertencia!', CABYS_MISSING);
    else toast.warning('¡Advertencia!', 'Debe de llenar los campos requeridos');
  }
}
