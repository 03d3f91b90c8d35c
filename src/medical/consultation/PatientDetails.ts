import { makeAutoObservable } from 'mobx';
import type { Contact, Patient } from '../../api/medical';
import { call } from '../../core/links';
import type { Photo } from '../../core/Photo';
import { textOf } from '../../core/shown';
import { ask } from '../../platform/dialogs';
import { type PickedPhoto, pickPhoto } from '../../platform/photos';

/** Who the patient is, and whom to call. */
export class PatientDetails {
  constructor(
    readonly customer: Patient,
    readonly photo: Photo,
  ) {
    makeAutoObservable(this, { customer: false, photo: false }, { autoBind: true });
  }

  set<Key extends keyof Patient>(key: Key, value: Patient[Key]): void {
    this.customer[key] = value;
  }

  async pickPhoto(): Promise<void> {
    const photo = await pickPhoto();
    if (photo) this.takePhoto(photo);
  }

  /** However often another one is picked, the file to be replaced is the stored one. */
  takePhoto(photo: PickedPhoto): void {
    this.photo.take(photo);
    const { old_photo, quoted } = this.photo;
    Object.assign(this.customer, { old_photo, photo_url: quoted, new_photo: 1 });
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
