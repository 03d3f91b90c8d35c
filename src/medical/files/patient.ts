import { isSet } from '../../api/answers';
import type { HistoryItem, MedicalFile } from '../../api/medical';
import { AppConfig } from '../../core/config';
import { positionOf } from '../../core/positions';

/** "05 de Marzo del 1980"; empty unless all of it is known. */
export function birthDate({ birth_day, birth_month, birth_year }: MedicalFile): string {
  const { days, months } = AppConfig;
  const day = positionOf(days, birth_day);
  const month = positionOf(months, birth_month);
  return day === null || month === null || !birth_year
    ? ''
    : `${days[day].name} de ${months[month].name} del ${birth_year}`;
}

/** What of a history applies to the patient. */
export const applying = (history: HistoryItem[] | null): HistoryItem[] =>
  (history ?? []).filter(({ is_selected }) => isSet(is_selected));
