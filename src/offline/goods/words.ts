import { AppConfig, Edition } from '../../core/config';
import { sold } from '../../sale/sold';
import type { IconName } from '../../ui/Icon';

const ICONS: Record<number, IconName> = {
  [Edition.ONLINE_INVOICING]: 'room-service-outline',
  [Edition.DOCTOR]: 'pill',
  [Edition.RESTAURANT]: 'silverware-fork-knife',
};

/** A single one of what this edition sells: a clinic's is a medicine, though its list says "Productos". */
export const itemWord = AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR ? 'medicamento' : sold();
export const itemIcon = ICONS[AppConfig.COMPANY_TYPE_ID] ?? 'package-variant-closed';

export const itemTitle = `Modificar ${itemWord[0].toUpperCase()}${itemWord.slice(1)}`;
