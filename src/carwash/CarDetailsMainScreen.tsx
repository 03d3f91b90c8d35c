/*
 * Puts the reception's vehicle form on a screen of its own: PageScreen gets a factory that builds
 * VehicleDetails for the order, the view that draws it, and a record with the order and its
 * action.
 */
import { WorkshopConstants as Is } from '../api/workshop/constants';
import type { SceneInputs } from '../core/scenes';
import { DetailsStep } from '../workshop/reception/DetailsStep';
import { PageScreen } from '../workshop/reception/PageScreen';
import { VehicleDetails } from '../workshop/reception/VehicleDetails';

/** Plate, year, brand and model of a car that was received already. */
export default function CarDetailsMainScreen({ order }: SceneInputs['carDetailsMain']) {
  return (
    <PageScreen
      order={order}
      make={(own) => new VehicleDetails(own, true)}
      view={DetailsStep}
      record={{ refresh: 1, action: Is.ACTION_CAR_DETAILS, order }}
    />
  );
}
