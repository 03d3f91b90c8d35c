import { isValidElement, type ReactNode } from 'react';

/** The words that stand in what is drawn. Of parts that draw themselves nobody knows them beforehand. */
function wordsOf(drawn: ReactNode): string {
  if (typeof drawn === 'string' || typeof drawn === 'number') return String(drawn);
  if (Array.isArray(drawn)) return drawn.map(wordsOf).join('');
  return isValidElement<{ children?: ReactNode }>(drawn) ? wordsOf(drawn.props.children) : '';
}

/** What a screen reader says of a button: its name first, then what else stands on it. */
export function spoken(name: string | null | undefined, ...others: ReactNode[]): string {
  const said = others
    .flat()
    .map((other) => wordsOf(other).trim())
    .filter(Boolean)
    .join(', ');
  return [name, said].filter(Boolean).join(': ');
}
