import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { updateOrderClientSignature, updateOrderStraighteningPainting } from '../../api/workshop/orders';
import type { RepairOrder } from '../../api/workshop/records';
import { Drawing } from '../../platform/drawing';
import { CarParts } from './CarParts';
import { ClientChoice } from './ClientChoice';
import { DrawnPicture } from './DrawnPicture';
import { OrderPhotos } from './OrderPhotos';
import type { Page, Place } from './Reception';
import { StyleChoice } from './StyleChoice';
import { VehicleDetails } from './VehicleDetails';

const at = <Own extends Page>(step: number, page: Own) => ({ step, page });

export const signatureOf = (order: RepairOrder) =>
  new DrawnPicture(order, {
    drawing: new Drawing({ eraser: 10 }),
    field: 'client_signature_photo',
    upload: updateOrderClientSignature,
    startsAnew: true,
  });

/**
 * The pages of a vehicle's reception, in their order. What a page must do is told at `Page`; its component, named in
 * `CarReceptionMainScreen`, gets `{ order, page }` and draws them. A page that only changes fields of the order needs no
 * class: `{}`.
 */
export const receptionPages = (order: RepairOrder) =>
  ({
    Cliente: at(Is.STEP_SELECT_CLIENT, new ClientChoice(order)),
    Estilo: at(Is.STEP_CHOOSE_STYLE, new StyleChoice(order)),
    Detalles: at(Is.STEP_CAR_DETAILS, new VehicleDetails(order)),
    Partes: at(Is.STEP_CHOOSE_ASSETS, new CarParts(order)),
    Fotos: at(Is.STEP_CHOOSE_PHOTOS, new OrderPhotos(order)),
    Daños: at(
      Is.STEP_PART_CAR_PAINT,
      new DrawnPicture(order, {
        drawing: new Drawing({ pen: { color: 'black', width: 2 }, eraser: 10 }),
        field: 'straightening_painting_url',
        upload: updateOrderStraighteningPainting,
        question: '¿Marcar los daños de nuevo?',
      }),
    ),
    Reparar: at(Is.STEP_DAMAGES, {}),
    Firma: at(Is.STEP_CLIENT_SIGNATURE, signatureOf(order)),
  }) satisfies Record<string, Place>;

export type ReceptionPages = ReturnType<typeof receptionPages>;

/** The page that was left open last; for an order that was received, or is anywhere else, its details. */
export function startPage(pages: ReceptionPages, { current_step }: RepairOrder): keyof ReceptionPages {
  const names = Object.keys(pages) as (keyof ReceptionPages)[];
  return names.find((name) => pages[name].step === current_step) ?? 'Detalles';
}
