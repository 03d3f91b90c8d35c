/*
 * Lists the three conditions that a part of the vehicle can be given, each with the id of its
 * state, its name, icon and colour. The order of the list is part of its meaning.
 */
import { WorkshopConstants as Is } from '../api/workshop/constants';
import type { IconName } from '../ui/Icon';
import { Ink } from '../ui/palette';

export interface Condition {
  status_id: number;
  name: string;
  icon: IconName;
  color: string;
}

/** Of a part of the vehicle, from good to bad. */
export const CONDITIONS: Condition[] = [
  { status_id: Is.REVIEW_SERVICE_ITEM_GOOD, name: 'Bueno', icon: 'emoticon-happy-outline', color: Ink.go },
  { status_id: Is.REVIEW_SERVICE_ITEM_REGULAR, name: 'Regular', icon: 'emoticon-neutral-outline', color: '#b26a00' },
  { status_id: Is.REVIEW_SERVICE_ITEM_BAD, name: 'Malo', icon: 'emoticon-sad-outline', color: Ink.stop },
];
