/*
 * Puts a client on a repair order, and opens a call, a WhatsApp message or an email to the one it
 * has. Attaching goes through the queue of the order and changes the order on the device only
 * after the back end has answered. The ways to reach him read the order at the moment of the press
 * and return quietly where there is no address.
 */
import { runInAction } from 'mobx';
import { whole } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { addCustomerOrder } from '../api/workshop/orders';
import type { RepairOrder, WorkshopClient } from '../api/workshop/records';
import { change } from '../core/change';
import { reportFailure } from '../core/failure';
import { pictureAddress } from '../core/installation';
import { call, sendWhatsappMessage, writeEmail } from '../core/links';
import { numbered, queueOfOrder, renewOrder } from './order';
import { orStored } from './orStored';

/** The order has its client only once the back end says so: it is he who gets the bill. */
export async function attachClient(order: RepairOrder, client: WorkshopClient): Promise<void> {
  // Only an answer of 1 counts as attached; with anything else the order keeps the client it had.
  const send = () =>
    queueOfOrder(order).add(async () => {
      if (whole(await addCustomerOrder(order.id, order.vehicle.id, client.id as number)) !== 1) return false;
      const { photo_url } = client;
      // The code after an `await` is no longer part of an action, so the change needs one of its
      // own. The client is copied, so the caller's record keeps its own `photo_url`.
      runInAction(() => {
        order.client = { ...client, photo_url: photo_url && pictureAddress(UploadPaths.CUSTOMER_URL, photo_url) };
      });
      return true;
    });
  const attached = await change({
    wait: 'Guardando Cliente',
    note: 'Espere por favor...',
    send: () =>
      orStored(send, async () => {
        // Renewed first, since the ids compared next must be those of the back end and not of this
        // device.
        await renewOrder(order);
        return whole(order.client.id) === whole(client.id);
      }),
  });
  // Strictly `false`, which is what `send` gives for an answer other than 1; other empty results
  // are not reported here.
  if (attached === false) reportFailure(undefined);
}

const about = (order: RepairOrder): string => numbered('Order #', order);
/**
 * `phone` steps in only for null or undefined. A blank number is trimmed to an empty text, and the
 * callers then do nothing.
 */
const phoneOf = ({ client }: RepairOrder) => (client.whatsapp_number ?? client.phone)?.trim();

export function writeWhatsapp(order: RepairOrder): void {
  const phone = phoneOf(order);
  if (phone) void sendWhatsappMessage(phone, about(order));
}

export function callClient(order: RepairOrder): void {
  const phone = phoneOf(order);
  if (phone) void call(phone);
}

export function writeClientEmail(order: RepairOrder): void {
  const email = order.client.email?.trim();
  if (email) void writeEmail(email, about(order));
}
