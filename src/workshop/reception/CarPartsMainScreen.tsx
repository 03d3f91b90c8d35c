import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { SceneInputs } from '../../core/scenes';
import { CarParts } from './CarParts';
import { PageScreen } from './PageScreen';
import { PartsChecklist } from './PartsChecklist';

/** The parts of a vehicle that was received before, from its order's summary. */
export default function CarPartsMainScreen({ order }: SceneInputs['carPartsMain']) {
  return (
    <PageScreen
      order={order}
      make={(own) => new CarParts(own)}
      view={PartsChecklist}
      record={{ refresh: 1, action: Is.ACTION_PART_CAR }}
    />
  );
}
