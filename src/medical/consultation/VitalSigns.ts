import { makeAutoObservable } from 'mobx';
import type { VitalSigns as Signs } from '../../api/medical';
import { getQuantity } from '../../core/money';
import { amountIn, isAmount, numericValue, sameAmount } from '../../core/typed';
import { noonOf } from './calendarDay';
import type { DateField, Sign } from './signTable';

/** A measurement as it is read: numbers in their usual form, anything else that somebody wrote as it stands. */
export const readable = (value: unknown): string => {
  const text = String(value ?? '').trim();
  return isAmount(text) ? String(sameAmount(amountIn(text))) : text;
};

/** Empty unless both were measured. */
export function bodyMass({ height, weight }: Pick<Signs, 'height' | 'weight'>): number | string {
  const metres = amountIn(height ?? '') / 100;
  const kilos = amountIn(weight ?? '');
  return metres > 0 && kilos > 0 ? getQuantity(kilos / metres ** 2) : '';
}

export type Mark = 'ok' | 'warning' | 'alarm';

/** The first band that the value lies in. */
const within = (value: number, bands: [mark: Mark, holds: (value: number) => boolean][]): Mark | undefined =>
  bands.find(([, holds]) => holds(value))?.[0];

const units = (value: unknown): number => Math.trunc(amountIn(String(value ?? '')));

/** How a measurement compares with the usual figures; most have none, and so has what is no number. */
export function markOf(sign: Sign, signs: Signs): Mark | undefined {
  const value = amountIn(String(signs[sign] ?? ''));
  switch (sign) {
    case 'body_mass':
      return within(value, [
        ['ok', (mass) => mass >= 18.5 && mass < 25],
        ['warning', (mass) => mass > 0 && mass < 30],
        ['alarm', (mass) => mass >= 30],
      ]);
    case 'temperature':
      return within(value, [
        ['ok', (degrees) => degrees >= 36.3 && degrees <= 37.1],
        ['warning', (degrees) => degrees >= 1 && degrees < 40],
        ['alarm', (degrees) => degrees >= 40],
      ]);
    case 'systolic': {
      const diastolic = units(signs.diastolic);
      return within(units(value), [
        ['ok', (systolic) => systolic > 0 && systolic <= 120 && diastolic > 0 && diastolic <= 80],
        ['warning', (systolic) => systolic > 120 && systolic < 130],
        ['alarm', (systolic) => systolic >= 130 && diastolic >= 80],
      ]);
    }
    case 'heart_rate':
      return within(value, [
        ['ok', (beats) => beats >= 60 && beats <= 100],
        ['warning', (beats) => beats >= 40 && beats < 60],
        ['alarm', (beats) => beats >= 0],
      ]);
  }
}

/** The measurements of a consultation, with what follows from them. */
export class VitalSigns {
  /** Shown as they were typed; the others as they are read. */
  private readonly typed = new Set<Sign>();

  constructor(readonly signs: Signs) {
    makeAutoObservable(this, { signs: false }, { autoBind: true });
  }

  text(sign: Sign): string {
    return this.typed.has(sign) ? String(this.signs[sign]) : readable(this.signs[sign]);
  }

  set(sign: Sign, text: string): void {
    this.typed.add(sign);
    this.signs[sign] = numericValue(text);
    if (sign === 'height' || sign === 'weight') this.signs.body_mass = bodyMass(this.signs);
  }

  setDate(field: DateField, day: Date): void {
    this.signs[field] = noonOf(day);
  }

  setSymptom(text: string): void {
    this.signs.symptom = text;
  }
}
