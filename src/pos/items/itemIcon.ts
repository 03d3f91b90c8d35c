/*
 * Picks one icon at load time by company type; a type without an entry gets the package.
 */
import { AppConfig } from '../../core/config';
import type { IconName } from '../../core/Icon';

const ICONS: Record<number, IconName> = { 3: 'pill', 7: 'silverware-fork-knife', 11: 'briefcase-outline' };

/** What the edition sells. */
export const itemIcon = ICONS[AppConfig.COMPANY_TYPE_ID] ?? 'package-variant-closed';
