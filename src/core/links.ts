import { isIOS } from '../platform/device';
import { toast } from '../platform/dialogs';
import { openAddress } from '../platform/links';
import { AppConfig } from './config';
import { currentEdition } from './editions';

/** Opens the edition's page in the device's store. */
export async function getUpdate(): Promise<void> {
  const { android, ios } = currentEdition();
  if (!(await openAddress(isIOS ? ios : android))) {
    toast.danger('¡Opción no disponible para este dispositivo!', '', 2000);
  }
}

/** WhatsApp with a ready message. The phone is a dialling code, a blank and the number. */
export const sendWhatsappMessage = (phone: string, text: string): Promise<boolean> =>
  openAddress(`whatsapp://send?text=${encodeURIComponent(text)}&phone=${encodeURIComponent(phone)}`);

/** WhatsApp with the maker's support line. */
export const contact = (): Promise<boolean> => openAddress(`whatsapp://send?text=&phone=${AppConfig.QX_WHATSAPP}`);

export const openLink = (url: string): void => void openAddress(url);

/** Some devices take a sign only as it is, where it belongs into such a link. */
const encoded = (value: string, sign: string): string =>
  encodeURIComponent(value).replace(encodeURIComponent(sign), sign);

/** The telephone with a number in it. */
export const call = (phone: string): Promise<boolean> => openAddress(`tel:${encoded(phone, '+')}`);

/** The device's mail with a message begun. */
export const writeEmail = (email: string, subject: string, body = subject): Promise<boolean> =>
  openAddress(`mailto:${encoded(email, '@')}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`);
