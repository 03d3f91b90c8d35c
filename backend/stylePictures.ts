/*
 * Draws side views of vehicles as SVG text. Shapes from the reception's list of bodies, or one of
 * two sets drawn here, are found by name, turned into path elements and laid over a ground line.
 * They share one square canvas and one ground height, so the wheels drawn here stand on that line.
 */
import { BODIES } from '../src/workshop/reception/bodies';
import { type Shape, sideOf } from '../src/workshop/reception/bodyShapes';

const SIZE = 200;
const GROUND = 148;

const side = (body: number): Shape[] => sideOf(BODIES[body], SIZE, GROUND);
/**
 * Two circles around one centre, the inner half as wide. The outer one touches the ground: radius
 * 28 puts the centre at 120, and 120 + 28 is 148. Two half arcs make a circle, since an SVG arc
 * that ends where it starts draws nothing.
 */
const wheel = (x: number, radius: number): Shape[] =>
  [radius, radius / 2].map((r) => ({
    path: `M${x - r} ${GROUND - radius}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`,
  }));

const MOTORCYCLE: Shape[] = [
  ...wheel(46, 28),
  ...wheel(154, 28),
  { path: 'M46 120L92 112 88 96M154 120L134 64 118 58M134 64l14-4' },
  { path: 'M82 100h34l4 32H88Z' },
  { path: 'M40 84q24-2 50 4l12-14q20-6 32 6l-10 22q-22 6-44 0-26 0-40-18Z' },
  { path: 'M138 78a8 8 0 1 0 16 0a8 8 0 1 0-16 0Z', glass: true },
  { path: 'M98 134L30 138' },
];

const QUAD: Shape[] = [
  { path: 'M40 120V96q50-12 110 0v24Z' },
  { path: 'M50 92q4-16 24-16h34l14 14q-30 10-72 2Z' },
  { path: 'M136 90L122 54l-14-2M122 54l12-4' },
  { path: 'M10 104q8-26 38-26t36 26M116 104q8-26 36-26t38 26' },
  ...wheel(48, 32),
  ...wheel(152, 32),
  { path: 'M152 84h22l6 12h-24Z', glass: true },
];

/** The bodies of vehicles, seen from their side, by the names of their pictures. */
const STYLES: Record<string, Shape[]> = {
  sedán: side(0),
  hatchback: side(1),
  todoterreno: side(6),
  suv: side(2),
  'pick-up': side(11),
  microbús: side(12),
  camión: side(17),
  motocicleta: MOTORCYCLE,
  cuadraciclo: QUAD,
  deportivo: side(4),
  convertible: side(9),
};

/** A vehicle's body as a drawing; nothing for a name that is none. */
export function stylePicture(name: string): string | undefined {
  // Later shapes cover earlier ones, so their order in the list matters.
  const shapes = STYLES[name]?.map(({ path, glass }) => `<path d="${path}" fill="${glass ? '#c5d9ea' : '#fff'}"/>`);
  if (!shapes) return undefined;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIZE} ${SIZE}"><rect width="${SIZE}" height="${SIZE}" fill="#eef2f6"/><path d="M0 ${GROUND}h${SIZE}" stroke="#9aa5b1" stroke-width="3"/><g stroke="#37474f" stroke-width="3" stroke-linejoin="round" stroke-linecap="round">${shapes.join('')}</g></svg>`;
}
