import { WorkshopConstants as Is } from '../api/workshop/constants';
import type { SceneInputs } from '../core/scenes';
import { PageScreen } from '../workshop/reception/PageScreen';
import { StyleChoice } from '../workshop/reception/StyleChoice';
import { StyleRows } from '../workshop/reception/StyleStep';

/** Another body for a car that was received already. */
export default function CarStyleMainScreen({ order }: SceneInputs['carStyleMain']) {
  return (
    <PageScreen
      order={order}
      make={(own) => new StyleChoice(own)}
      view={StyleRows}
      record={{ refresh: 1, action: Is.ACTION_STYLE, order }}
    />
  );
}
