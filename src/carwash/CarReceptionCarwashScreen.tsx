/*
 * Runs the reception of a car for a wash, from the body through the packages to the signature, and
 * puts the order's summary in its place once the car is received.
 */
import { useState } from 'react';
import { router } from '../core/router';
import type { SceneInputs } from '../core/scenes';
import { ReceptionFrame } from '../workshop/reception/ReceptionFrame';
import { SignatureStep } from '../workshop/reception/SignatureStep';
import { StyleRows } from '../workshop/reception/StyleStep';
import { carwashReception } from './carwashReception';
import { PackagesStep } from './PackagesStep';

/**
 * The keys must be the page names that carwashReception uses.
 */
const VIEWS = { Estilo: StyleRows, Paquetes: PackagesStep, Firma: SignatureStep };

export default function CarReceptionCarwashScreen({ order, company }: SceneInputs['carReceptionCarwash']) {
  // The initializer runs on the first render only, so a redraw keeps the same reception.
  const [reception] = useState(() =>
    carwashReception(order, company, (received) => router.replace('summaryCarwash', { order: received })),
  );
  return <ReceptionFrame reception={reception} views={VIEWS} />;
}
