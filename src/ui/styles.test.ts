/*
 * Checks the size that `fittingWords` picks at normal and at enlarged system letters.
 */
import { PixelRatio } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { fittingWords } from './styles';

afterEach(() => vi.restoreAllMocks());

test('letters shrink only as far as the longest word needs, and never out of sight', () => {
  const tabs = 'General Teléfonos Cuentas Correos Agentes';
  // "Teléfonos" needs 9 × 13 × 0.55 = 64.35, which fits into 70.
  expect(fittingWords(tabs, 70, 13, 1.3)).toBe(13);
  vi.spyOn(PixelRatio, 'getFontScale').mockReturnValue(1.5);
  // Drawn 1.3 times as large, nine letters of about half their height fit into 64.
  expect(fittingWords(tabs, 64, 13, 1.3) * 1.3 * 9 * 0.55).toBeCloseTo(64);
  expect(fittingWords('Cuentas', 64, 13, 1.3)).toBeGreaterThan(fittingWords(tabs, 64, 13, 1.3));
  // Twenty letters would ask for about 2.4; the floor gives 12 / 1.5 = 8, drawn as 12.
  expect(fittingWords('Otorrinolaringología', 40, 13) * 1.5).toBe(12);
});
