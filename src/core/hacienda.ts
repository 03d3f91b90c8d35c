import { isSet, whole } from '../api/answers';
import { COSTA_RICA } from './config';

/**
 * Whether a company's sales go to the tax authority of Costa Rica as electronic documents. These name a CABYS code on
 * every line, and the activity that the company sells under.
 */
export const reportsToHacienda = (
  company: { country_id: unknown } | undefined,
  setting: { is_electronic_billing_enabled: unknown } | null | undefined,
): boolean => isSet(setting?.is_electronic_billing_enabled) && whole(company?.country_id) === COSTA_RICA;
