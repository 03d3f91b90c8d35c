/*
 * Runs the reception of one vehicle as a sequence of pages. The pages are made from the order, one
 * Reception is built over them with the page to begin on, and the frame gets it together with the
 * table of views. When the reception hands back the received order, the route is replaced by its
 * summary.
 */
import { useState } from 'react';
import { router } from '../../core/router';
import type { SceneInputs } from '../../core/scenes';
import { ClientStep } from './ClientStep';
import { DamageStep } from './DamageStep';
import { DetailsStep } from './DetailsStep';
import { PartsChecklist } from './PartsChecklist';
import { PhotosStep } from './PhotosStep';
import { Reception } from './Reception';
import { ReceptionFrame } from './ReceptionFrame';
import { RepairStep } from './RepairStep';
import { receptionPages, startPage } from './receptionPages';
import { SignatureStep } from './SignatureStep';
import { StyleStep } from './StyleStep';

const VIEWS = {
  Cliente: ClientStep,
  Estilo: StyleStep,
  Detalles: DetailsStep,
  Partes: PartsChecklist,
  Fotos: PhotosStep,
  Daños: DamageStep,
  Reparar: RepairStep,
  Firma: SignatureStep,
};

/** The reception of a vehicle, from its client to his signature. */
export default function CarReceptionMainScreen({ order }: SceneInputs['carReceptionMain']) {
  // useState keeps the Reception of the first render, so what its pages hold outlives later
  // renders; another order in the props makes no new one.
  const [reception] = useState(() => {
    const pages = receptionPages(order);
    return new Reception(
      order,
      pages,
      (received) => router.replace('summary', { order: received }),
      startPage(pages, order),
    );
  });
  return <ReceptionFrame reception={reception} views={VIEWS} />;
}
