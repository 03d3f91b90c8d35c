import { makeAutoObservable, observableRef } from 'mobx';
import { tell, toast } from '../platform/dialogs';
import { type Country, HOME_COUNTRY } from './countries';
import { sendWhatsappMessage } from './links';

/** The telephone of a record's customer, and whether they are told by WhatsApp that it was saved. */
export class PhoneNotice {
  phone = '';
  phone_error = false;
  send_whatsapp = false;
  country: Country = HOME_COUNTRY;
  show_country_picker = false;
  /** Without a customer there is nobody to write to. */
  private known = false;

  constructor() {
    makeAutoObservable(this, { country: observableRef }, { autoBind: true });
  }

  /** Whoever has a number is told, unless the person at the counter switches it off. */
  setCustomer(customer: { phone?: string | null } | null, send_whatsapp = true): void {
    this.known = customer !== null;
    this.phone = customer?.phone?.trim() ?? '';
    this.send_whatsapp = send_whatsapp && this.phone !== '';
    this.phone_error = false;
  }

  setCustomerPhone(text: string): void {
    this.phone_error = !this.known;
    if (this.known) this.phone = text.trim();
    else toast.warning('¡Advertencia!', 'Debe de seleccionar una cliente primero');
  }

  setSendWhatsapp(on: boolean): void {
    this.send_whatsapp = on;
    this.phone_error = false;
  }

  onPressFlag(): void {
    this.show_country_picker = true;
  }

  closeCountries(): void {
    this.show_country_picker = false;
  }

  selectCountry(country: Country): void {
    this.country = country;
    this.show_country_picker = false;
  }

  /** A notice is wanted, and there is no number for it. */
  get lacksPhone(): boolean {
    return this.send_whatsapp && !this.phone;
  }

  /** Tells when the number is missing. */
  passes(): boolean {
    this.phone_error = this.lacksPhone;
    if (this.phone_error) {
      toast.warning('¡Advertencia!', 'Para enviar por whatsapp debe de escribir un número de teléfono');
    }
    return !this.phone_error;
  }

  /** As WhatsApp dials it: some are written down with their code. */
  private get number(): string {
    const { phone, country } = this;
    const digits = phone.replace(/\D/g, '');
    const isWhole = /^\D*\+/.test(phone) || (digits.length > 10 && digits.startsWith(country.phone_code.slice(1)));
    return isWhole ? `+${digits}` : `${country.phone_code} ${phone}`;
  }

  /** Opens the message that was asked for, and tells how that went in place of the plain `saved`. */
  async finish(saved: string, text: string): Promise<void> {
    const opened = !this.send_whatsapp || (await sendWhatsappMessage(this.number, text));
    await tell(opened ? saved : '¡Opción de Whatsapp no disponible para este dispositivo!');
  }
}
