import { addDays, companyDate } from './calendar';
import { COSTA_RICA } from './config';
import { storedCompanies } from './session';

/** Today where one of the person's companies is, whatever zone the device is set to. */
export const dayAt = (company_index = 0): string =>
  companyDate(storedCompanies()[company_index] ?? { country_id: COSTA_RICA });

/** What lists and reports begin with: the last thirty days, and so many to come. */
export function usualPeriod(ahead = 0): { start_date: string; end_date: string } {
  const today = dayAt();
  return { start_date: addDays(today, -30), end_date: addDays(today, ahead) };
}
