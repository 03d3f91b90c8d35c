/** A drawn picture for any uploaded file: the same name always gives the same colour and letters. */
export function picture(path: string): string {
  const name = decodeURIComponent(path.split('/').pop() ?? '').replace(/\.\w+$/, '');
  const letters = name
    .split(/[-_ ]/)
    .slice(0, 2)
    .map((word) => word.slice(0, 1).toUpperCase())
    .join('');
  let hue = 0;
  for (const letter of name) hue = (hue * 31 + letter.charCodeAt(0)) % 360;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><rect width="100" height="100" fill="hsl(${hue} 45% 82%)"/><text x="50" y="52" font-family="sans-serif" font-size="42" font-weight="600" fill="hsl(${hue} 55% 32%)" text-anchor="middle" dominant-baseline="middle">${letters.replace(/[<&]/g, '')}</text></svg>`;
}
