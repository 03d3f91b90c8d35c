import { AppConfig, Edition } from '../../core/config';
import type { IconName } from '../../ui/Icon';

interface Word {
  word: string;
  icon: IconName;
}

const WORDS: Record<number, Word> = {
  [Edition.ONLINE_INVOICING]: { word: 'servicio', icon: 'room-service-outline' },
  [Edition.DOCTOR]: { word: 'medicamento', icon: 'pill' },
  [Edition.RESTAURANT]: { word: 'producto', icon: 'silverware-fork-knife' },
};

/** What this edition sells. */
export const { word: itemWord, icon: itemIcon }: Word = WORDS[AppConfig.COMPANY_TYPE_ID] ?? {
  word: 'producto',
  icon: 'package-variant-closed',
};

export const itemTitle = `Modificar ${itemWord[0].toUpperCase()}${itemWord.slice(1)}`;
