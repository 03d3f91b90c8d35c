import { makeAutoObservable } from 'mobx';
import type { Contact, Patient } from '../../api/medical';
import { call } from '../../core/links';
import { type Photo, shownPhoto } from '../../core/Photo';
import { textOf } from '../../core/shown';
import { ask } from '../../platform/dialogs';
import type { PickedPhoto } from '../../platform/photos';

/** Who the patient is, and whom to call. */
export class PatientDetails {
  constructor(
    readonly customer: Patient,
    readonly photo: Photo,
    private readonly pick: () => Promise<PickedPhoto | undefined>,
  ) {
    makeAutoObservable<this, 'pick'>(this, { customer: false, photo: false, pick: false }, { autoBind: true });
  }

  set<Key extends keyof Patient>(key: Key, value: Patient[Key]): void {
    this.customer[key] = value;
  }

  async pickPhoto(): Promise<void> {
    const photo = await this.pick();
    if (photo) this.takePhoto(photo);
  }

  /** However often another one is picked, the file to be replaced is the stored one. */
  takePhoto(photo: PickedPhoto): void {
    this.photo.take(photo);
    const { old_photo, quoted } = this.photo;
    Object.assign(this.customer, { old_photo, photo_url: quoted, new_photo: 1 });
  }

  /** One that an earlier run of the app has taken is known from what is sent of it. */
  showTaken(): void {
    const { new_photo, photo_url } = this.customer;
    if (!new_photo || !photo_url) return;
    const base64 = String(JSON.parse(photo_url));
    this.photo.take({ ...shownPhoto(base64), base64 });
  }

  addContact(): void {
    this.customer.contacts = [...(this.customer.contacts ?? []), { name: '', phone: '' }];
  }

  setContact(contact: Contact, change: Partial<Contact>): void {
    Object.assign(contact, change);
  }

  async callContact({ name, phone }: Contact): Promise<void> {
    if (await ask(`¿Desea llamar a ${textOf(name)}?`, '', 'Llamar')) await call(textOf(phone).trim());
  }

  async deleteContact(contact: Contact): Promise<void> {
    if (await ask('¿Desea borrar este contacto?', '', 'Borrar')) this.dropContact(contact);
  }

  private dropContact(contact: Contact): void {
    this.customer.contacts = (this.customer.contacts ?? []).filter((other) => other !== contact);
  }
}
