import { inkOnWhite } from '../../ui/contrast';
import { Palette } from '../../ui/palette';

const COLORS: Record<string, string> = { Pendiente: Palette.danger, Trabajando: Palette.warning };

/** Of the word for the state of a piece of work. */
export const stateColor = (state: string): string => inkOnWhite(COLORS[state] ?? Palette.success);
