/*
 * Changes the body of a car on an existing order: laterStyle builds the page, which warns after
 * another body is chosen that services already on the order keep their price.
 */
import { WorkshopConstants as Is } from '../api/workshop/constants';
import type { SceneInputs } from '../core/scenes';
import { PageScreen } from '../workshop/reception/PageScreen';
import { StyleRows } from '../workshop/reception/StyleStep';
import { laterStyle } from './carwashReception';

export default function CarStyleMainScreen({ order }: SceneInputs['carStyleMain']) {
  return (
    <PageScreen
      order={order}
      make={laterStyle}
      view={StyleRows}
      record={{ refresh: 1, action: Is.ACTION_STYLE, order }}
    />
  );
}
