const channels = (color: string): number[] =>
  (/^#(..)(..)(..)$/.exec(color)?.slice(1) ?? []).map((pair) => Number.parseInt(pair, 16));

function luminance(rgb: number[]): number {
  const [red, green, blue] = rgb.map((value) => {
    const part = value / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

const written = (rgb: number[]): string =>
  `#${rgb.map((value) => Math.floor(value).toString(16).padStart(2, '0')).join('')}`;

/** White or black, whichever is easier to read on the colour. */
export const strongestInk = (color: string): string => (luminance(channels(color)) > 0.179 ? 'black' : 'white');

const READABLE = 4.5;

/** The colour itself, or as much darker as it needs for letters on white, and for white letters on it. */
export function inkOnWhite(color: string): string {
  let rgb = channels(color);
  if (!rgb.length) return color;
  while (1.05 / (luminance(rgb) + 0.05) < READABLE) rgb = rgb.map((value) => value * 0.95);
  return written(rgb);
}

/** The colour itself, or as much lighter as it needs to stand out from a dark ground. */
export function lightOn(color: string, ground: string): string {
  let rgb = channels(color);
  if (!rgb.length) return color;
  while ((luminance(rgb) + 0.05) / (luminance(channels(ground)) + 0.05) < READABLE) {
    rgb = rgb.map((value) => value + (255 - value) * 0.05);
  }
  return written(rgb);
}

/** How a filled control or a bar of this colour is drawn: white letters, but black ones on a light colour. */
export const filled = (color: string): { surface: string; ink: string } =>
  luminance(channels(color)) > 0.45 ? { surface: color, ink: 'black' } : { surface: inkOnWhite(color), ink: 'white' };
