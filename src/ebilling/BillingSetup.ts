import { makeAutoObservable, observableRef, observableShallow } from 'mobx';
import { asList, asRecord, isSet, verdict, whole } from '../api/answers';
import {
  addCryptedKey,
  addElectronicBillingSetting,
  type ElectronicBilling,
  electronicBilling,
  electronicBillingTesting,
  type StoredSetup,
} from '../api/electronicBilling';
import type { EconomicActivity } from '../api/pos';
import type { Choice } from '../api/reference';
import { ConnectionError } from '../api/request';
import { COSTA_RICA } from '../core/config';
import { Form } from '../core/Form';
import { PagedList } from '../core/PagedList';
import { positionOf } from '../core/positions';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { validateEmail } from '../core/text';
import type { Level } from '../customers/LocationPicker';
import { tell, toast } from '../platform/dialogs';
import { type PickedFile, pickFile } from '../platform/pickFile';

interface Key {
  name: string;
  /** Only of a key that was picked on the device: it is still to be sent. */
  file?: PickedFile;
}

const HOME: Choice = { id: COSTA_RICA, name: 'Costa Rica' };

const EMPTY = {
  is_active: false,
  name: '',
  /** Position in the identification types. */
  rfc_index: null as number | null,
  rfc: '',
  email: '',
  phone: '',
  fax: '',
  country: HOME as Choice,
  province: null as Choice | null,
  canton: null as Choice | null,
  district: null as Choice | null,
  address: '',
  user_name: '',
  password: '',
  certified_password: '',
  key: null as Key | null,
  activities: [] as EconomicActivity[],
  /** Its place in the list says nothing any more once others have added and removed theirs. */
  main_activity: null as EconomicActivity | null,
};

export type SetupValues = typeof EMPTY;

/** What was typed or chosen here: a stored e-mail or PIN holds as it is, and a new one is checked. */
type Typed = Partial<SetupValues>;

/** A stored PIN holds as it is; a new one needs its 4 digits. */
const hasPin = ({ certified_password: pin }: SetupValues, { certified_password: typed }: Typed): boolean =>
  pin !== '' && (typed === undefined || typed.length >= 4);

const missing = (values: SetupValues, typed: Typed) => ({
  name: !values.name && 'Escriba el nombre del emisor',
  rfc_index: values.rfc_index === null && 'Seleccione el tipo de identificación',
  rfc: !values.rfc && 'Escriba el número de identificación',
  email:
    !(typed.email === values.email ? validateEmail(values.email) : values.email) &&
    'Escriba un correo electrónico válido',
  phone: values.phone.length < 8 && 'Escriba un teléfono de 8 dígitos o más',
  activities: values.activities.length === 0 && 'Seleccione la actividad principal',
  province: !values.province && 'Seleccione una provincia',
  canton: !values.canton && 'Seleccione un cantón',
  district: !values.district && 'Seleccione un distrito',
  address: !values.address && 'Escriba la dirección',
  user_name: !values.user_name && 'Escriba el usuario generado por Hacienda',
  password: !values.password && 'Escriba la contraseña generada por Hacienda',
  certified_password: !hasPin(values, typed) && 'Escriba el PIN de 4 dígitos',
  key: !values.key && 'Suba la llave criptográfica',
});

const idOf = (activity: EconomicActivity | undefined): number => whole(activity?.id) || 0;

const setupOf = async (company_index: number): Promise<ElectronicBilling> =>
  asRecord<ElectronicBilling>(
    await electronicBilling(storedCompanies()[company_index].id),
    'data',
    'identification_type',
  );

function valuesOf({ identification_type, province, canton, district, file, ...record }: ElectronicBilling) {
  const data = asRecord<StoredSetup>(record.data);
  return {
    is_active: isSet(data.is_active),
    name: data.emisor_name ?? '',
    rfc_index: positionOf(asList<Choice>(identification_type), data.emisor_identification_type),
    rfc: String(data.emisor_identification ?? ''),
    email: data.email ?? '',
    phone: String(data.phone ?? ''),
    fax: String(data.fax ?? ''),
    province: province ?? null,
    canton: canton ?? null,
    district: district ?? null,
    address: data.emisor_address ?? '',
    user_name: data.user_name ?? '',
    password: String(data.password ?? ''),
    certified_password: String(data.p12_password ?? ''),
    key: file ? { name: file } : null,
    activities: data.economic_activities_selected ?? [],
    main_activity: data.economic_activities_selected?.[0] ?? null,
  };
}

type Outcome = 'saved' | 'refused' | 'without key';

/** A company's set-up with the tax authority. The device keeps none of it. */
export class BillingSetup {
  /** One record, which changes hands only when another company's has arrived. */
  readonly records: PagedList<ElectronicBilling, { company_index: number }>;
  readonly form: Form<SetupValues>;
  /** What the form was filled with. Nothing else can be saved over it. */
  private loaded: ElectronicBilling | null = null;
  /** The set-up's own number; somebody else may have made it meanwhile. */
  private id?: StoredSetup['id'] = undefined;
  private typed: Typed = {};
  /** Sent incomplete, it is stored as switched off: once it is completed the switch says again. */
  private held_off = false;
  private touched = false;
  /** Since the last success an answer was lost, or nobody could read it. */
  private inDoubt = false;
  testing = false;
  /** Which part of the address is being chosen. */
  picking: Level | null = null;
  /** Which activity is being chosen. */
  activity: 'main' | 'secondary' | null = null;

  constructor() {
    this.records = new PagedList({
      filter: { company_index: 0 },
      load: async (_search, _page, { company_index }) => {
        return [await setupOf(company_index)];
      },
    });
    this.form = new Form<SetupValues>({ ...EMPTY }, () => this.missing, {
      fresh: true,
      read: () => this.read(),
      together: [
        ['user_name', 'password'],
        ['key', 'certified_password'],
        ['rfc_index', 'rfc'],
        ['province', 'canton', 'district'],
      ],
    });
    makeAutoObservable<this, 'id' | 'typed' | 'held_off' | 'loaded' | 'touched' | 'inDoubt'>(
      this,
      {
        records: false,
        form: false,
        id: false,
        typed: observableShallow,
        held_off: false,
        loaded: observableRef,
        touched: false,
        inDoubt: false,
        picking: observableRef,
      },
      { autoBind: true },
    );
  }

  async start(): Promise<void> {
    if (await this.records.start()) this.fill();
  }

  async selectCompany(company_index: number): Promise<void> {
    if (this.touched && !(await this.form.mayLeave('¿Está seguro de cambiar de compañía?', 'Cambiar'))) return;
    const { secretsInDoubt } = this;
    if (!(await this.records.choose({ company_index }))) return;
    this.fill();
    if (secretsInDoubt) tellDoubt();
  }

  get types(): Choice[] {
    return this.loaded?.identification_type ?? [];
  }

  /** The form holds the set-up of the company that is shown. */
  get ready(): boolean {
    return this.loaded !== null && this.loaded === this.records.rows?.[0] && !this.records.changing;
  }

  private fill(): void {
    const record = this.records.rows?.[0];
    if (!record) return;
    this.typed = {};
    this.touched = false;
    this.inDoubt = false;
    this.loaded = record;
    this.id = record.data.id;
    this.held_off = false;
    this.form.fill({ ...EMPTY, ...valuesOf(record) });
  }

  private async read(): Promise<Partial<SetupValues>> {
    const record = await setupOf(this.records.filter.company_index);
    this.id = record.data.id;
    const { is_active, ...values } = valuesOf(record);
    return this.held_off ? values : { is_active, ...values };
  }

  /** The main one first. It stays, also where somebody has taken it from the secondary ones meanwhile. */
  get activities(): EconomicActivity[] {
    const { activities, main_activity: main } = this.form.values;
    if (!main || idOf(activities[0]) === idOf(main)) return activities;
    return [main, ...activities.filter((other) => idOf(other) !== idOf(main))];
  }

  /** A stored secret may arrive as so many stars: what is written after them, or left of them, is no part of a new one. */
  setSecret(name: 'password' | 'certified_password', text: string): void {
    const stored = this.form.values[name];
    const stars = this.typed[name] !== stored && /^\*+$/.test(stored) ? stored : '';
    this.set(name, stars.startsWith(text) ? '' : text.startsWith(stars) ? text.slice(stars.length) : text);
  }

  set<Name extends keyof SetupValues>(name: Name, value: SetupValues[Name]): void {
    this.typed[name] = value;
    this.touched = true;
    this.form.set(name, value);
    if (name === 'activities') this.form.set('main_activity', this.form.values.activities[0] ?? null);
  }

  /** What each field still lacks, as it stands. */
  get missing() {
    return missing({ ...this.form.values, activities: this.activities }, this.typed);
  }

  pick(level: Level | null): void {
    this.picking = level;
  }

  /** A place takes everything below it away, because it lay in another one. */
  selectPlace(level: Level, place: Choice): void {
    this.set(level, place);
    if (level === 'province') this.set('canton', null);
    if (level !== 'district') this.set('district', null);
  }

  chooseActivity(which: 'main' | 'secondary' | null): void {
    this.activity = which;
  }

  selectActivity(activity: EconomicActivity): void {
    const { activities } = this;
    const main = this.activity === 'main';
    const isChosen = (other: EconomicActivity) => idOf(other) === idOf(activity);
    this.activity = null;
    if (main) this.set('activities', [activity, ...activities.slice(1).filter((other) => !isChosen(other))]);
    else if (activities.length === 0) {
      toast.warning('¡Debe de seleccionar primero la actividad principal!', '', 2000);
    } else if (activities.some(isChosen)) {
      toast.warning('¡Esta actividad ya ha sido seleccionada!');
    } else this.set('activities', [...activities, activity]);
  }

  removeActivity(position: number): void {
    this.set(
      'activities',
      this.activities.filter((_activity, index) => index !== position),
    );
  }

  /** It is sent when the set-up is saved. */
  async pickKey(): Promise<void> {
    const file = await pickFile();
    if (file) this.set('key', { name: file.name, file });
  }

  async test(): Promise<void> {
    if (this.testing) return;
    this.setTesting(true);
    const { user_name, password } = this.form.values;
    try {
      if (isSet(await electronicBillingTesting(user_name, password))) {
        toast.success('¡El acceso se ha efectuado correctamente!', '', 2000);
      } else {
        const advice = 'Porfavor verificar que usuario y contraseña esten correctos.';
        toast.danger('¡Error al obtener acceso!', advice, 2000);
      }
    } catch (error) {
      tellFailure(error, '¡Ha sucesido a un error inesperado!');
    }
    this.setTesting(false);
  }

  private setTesting(testing: boolean): void {
    this.testing = testing;
  }

  async save(): Promise<void> {
    const { form } = this;
    if (!this.ready || form.locked) return;
    const complete = form.passes();
    if (!complete && !(await form.sure('¡Informacion incompleta!', this.incompleteText, 'Solo guardar'))) return;
    const outcome = await form.save<Outcome>({
      title: 'Guardando datos',
      send: () => this.send(complete),
      saved: (answer) => answer === 'saved',
      refused: (answer) => {
        if (answer === 'refused') toast.danger('¡Error al guardar la información!', 'Intente nuevamente', 2000);
        else {
          const text = 'Intente guardar nuevamente la llave criptográfica';
          void tell('¡Error al guardar la llave criptográfica!', text);
        }
      },
      failed: (error) => tellFailure(error, '¡Ha sucedido a un error inesperado!'),
    });
    if (!outcome) return;
    this.touched = false;
    this.inDoubt = false;
    form.unlock();
    toast.success('¡Información guardada con éxito!', '', 2000);
  }

  private get incompleteText(): string {
    const text = 'Debe completar la información para poder habilitar facturación electrónica';
    return isSet(this.loaded?.data.is_active) ? `${text}. Si guarda ahora, quedará deshabilitada.` : text;
  }

  /** Whoever gives up new secrets without an answer can't see whether they hold: they never come back in clear. */
  private get secretsInDoubt(): boolean {
    const { typed, inDoubt } = this;
    const { values } = this.form;
    return (
      inDoubt &&
      (!!values.key?.file ||
        (['password', 'certified_password'] as const).some((name) => values[name] && typed[name] === values[name]))
    );
  }

  /** The key follows a set-up that was saved; one that is stored already is never sent. */
  private async send(complete: boolean): Promise<Outcome> {
    const { values } = this.form;
    values.activities = this.activities;
    this.held_off = !complete && values.is_active;
    const company_id = storedCompanies()[this.records.filter.company_index].id;
    const request = addElectronicBillingSetting({
      id: this.id ?? 0,
      company_id,
      is_active: complete && values.is_active ? 1 : 0,
      name: values.name,
      rfc_id: values.rfc_index === null ? 0 : this.types[values.rfc_index].id,
      rfc: values.rfc,
      email: values.email,
      phone: values.phone,
      fax: values.fax,
      province_id: values.province?.id ?? 0,
      canton_id: values.canton?.id ?? 0,
      district_id: values.district?.id ?? 0,
      address: values.address,
      username: values.user_name,
      password: values.password,
      certified_password: values.certified_password,
      economic_activities_selected: values.activities,
    });
    if (!(whole(await this.answerTo(request)) > 0)) return 'refused';
    const file = values.key?.file;
    if (!file) return 'saved';
    const stored = await this.answerTo(addCryptedKey(company_id, file)).then(isSet, () => false);
    return stored ? 'saved' : 'without key';
  }

  private async answerTo(request: Promise<unknown>): Promise<unknown> {
    const { inDoubt } = this;
    this.inDoubt = true;
    const answer = await request;
    this.inDoubt = inDoubt || Number.isNaN(verdict(answer));
    return answer;
  }

  async back(): Promise<void> {
    if (!(await this.form.mayLeave('¿Está seguro de salir de la configuración?', 'Salir'))) return;
    if (this.secretsInDoubt) tellDoubt();
    router.replace('home');
  }
}

const tellDoubt = (): void =>
  toast.warning(
    '¡Advertencia!',
    'Una respuesta se perdió: la contraseña o la llave nuevas pueden estar guardadas',
    6000,
  );

const tellFailure = (error: unknown, unexpected: string): void =>
  toast.danger(error instanceof ConnectionError ? '¡Error de conexión!' : unexpected, 'Intente nuevamente', 2000);
