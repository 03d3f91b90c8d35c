/*
 * Computes the SVG paths of a vehicle from its measures in centimetres. The views are described in
 * vehicle coordinates and handed point by point to a Place, which scales, mirrors and moves them
 * onto the sheet; radii do not pass through it, so those that should follow the size are
 * multiplied by the scale. shapesOf lays five views on one sheet at a common scale, and sideOf
 * fits a single side into a given room. The order of the shapes matters: a filled one covers what
 * was drawn before it.
 */
import type { Body } from './bodies';

/** Every outline has this size, so that strokes stay where they are when another one is chosen. */
export const SHEET = { width: 500, height: 640 };

type Point = readonly [x: number, y: number];
/** From centimetres of the vehicle to the sheet. */
type Place = (x: number, y: number) => Point;

export interface Shape {
  /**
   * Also the React key of the drawn path, so two shapes of one body should not be identical.
   */
  path: string;
  glass?: boolean;
}

/**
 * One decimal is kept: 12.345 becomes 12.3.
 */
const round = (value: number) => Math.round(value * 10) / 10;
const text = ([x, y]: Point) => `${round(x)} ${round(y)}`;

/** Part of the way from one point to another, at most half of it. */
function towards([x, y]: Point, [toX, toY]: Point, way: number): Point {
  // The cap keeps two roundings on a short edge from overlapping: on an edge of 10, a way of 3
  // gives 0.3, a way of 14 gives 0.5. For two equal points the distance 0 becomes 1, which avoids
  // a division by zero.
  const share = Math.min(0.5, way / (Math.hypot(toX - x, toY - y) || 1));
  return [x + (toX - x) * share, y + (toY - y) * share];
}

/** A closed shape with rounded corners. */
function closed(points: Point[], radius: number): string {
  // Each corner becomes a curve that starts and ends on its two edges and has the corner itself as
  // control point.
  const corners = points.map((corner, position) => {
    // at(-1) gives the last point, so the first corner is joined to it; the modulo below does the
    // same for the last corner.
    const before = points.at(position - 1) ?? corner;
    const after = points[(position + 1) % points.length];
    return `${text(towards(corner, before, radius))}Q${text(corner)} ${text(towards(corner, after, radius))}`;
  });
  return `M${corners.join('L')}Z`;
}

const box = (place: Place, [x, y]: Point, [toX, toY]: Point, radius = 3): string =>
  closed([place(x, y), place(toX, y), place(toX, toY), place(x, toY)], radius);

const line = (...points: Point[]): string => `M${points.map(text).join('L')}`;

/**
 * Two half arcs, since an SVG arc that ends where it starts draws nothing. The radius is rounded
 * first, so that the way there and the way back are equally long.
 */
function circle([x, y]: Point, radius: number): string {
  const r = round(radius);
  return `M${text([x - r, y])}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`;
}

/**
 * Height of the underside of the body above the ground, in centimetres; wheels reach below it.
 */
const FLOOR = 28;

function side(body: Body, place: Place, scale: number): Shape[] {
  const { length, height, hood, deck, cabin, pillars, wheels, wheel, open, cargo } = body;
  const [foot, top, back, end] = cabin;
  // Lower edge of the windows, 4 above the higher of hood and deck: 98 + 4 = 102 for the first
  // car. With cargo or without a roof the deck has no say.
  const belt = Math.max(hood, open || cargo ? 0 : deck) + 4;
  const roof = height - 10;
  // Where the sloping windows are at a height.
  const front = (y: number) => foot + ((top - foot) * (y - hood)) / (height - hood) + 10;
  // Mirrors front: at deck height it gives end - 10, at full height back - 10, so the glass keeps
  // its distance from the sloping contour.
  const rear = (y: number) => end - ((end - back) * (y - deck)) / (height - deck) - 10;
  const above: Point[] = open
    ? []
    : [
        [top, height],
        [back, height],
      ];
  // Runs from the foot of the nose over the roof to the tail; closed() adds the underside. Without
  // a roof it goes straight from foot to end.
  const contour: Point[] = [
    [0, FLOOR],
    [0, hood * 0.82],
    [foot, hood],
    ...above,
    [end, deck],
    [length, deck * 0.96],
    [length, FLOOR],
  ];
  // undefined stands for the sloping ends of the cabin. One pillar at 245 gives two windows, the
  // first ending at 241 and the second starting at 249; no pillars give one window.
  const edges = [undefined, ...pillars, undefined];
  const windows = edges.slice(1).map((to, position) => {
    const from = edges[position];
    const left = (y: number) => (from === undefined ? front(y) : from + 4);
    const right = (y: number) => (to === undefined ? rear(y) : to - 4);
    return closed(
      [place(left(belt), belt), place(left(roof), roof), place(right(roof), roof), place(right(belt), belt)],
      5,
    );
  });
  // The contour comes first because its fill would hide the rest; wheels come last and cover its
  // lower edge.
  return [
    {
      path: closed(
        contour.map(([x, y]) => place(x, y)),
        14 * scale,
      ),
    },
    ...(open
      ? [{ path: line(place(foot, hood), place(top, height)) }, { path: circle(place(end + 20, deck + 8), 9) }]
      : []),
    ...(open ? [] : windows.map((path) => ({ path, glass: true }))),
    ...(open ? [end + 10] : pillars).map((x) => ({ path: line(place(x, belt), place(x, FLOOR + 8)) })),
    ...(cargo ? [{ path: box(place, [cargo.from, deck], [cargo.to, cargo.top], cargo.round * scale) }] : []),
    { path: circle(place(16, hood * 0.66), 4) },
    ...wheels.flatMap((x) => [1, 0.5].map((share) => ({ path: circle(place(x, wheel), wheel * share * scale) }))),
  ];
}

function above({ length, width, cabin, open, cargo }: Body, place: Place, scale: number): Shape[] {
  const [foot, top, back, end] = cabin;
  const half = width / 2;
  const wide = half * 0.86;
  const narrow = half * 0.7;
  // A long deck without cargo counts as a bed: 520 - 290 = 230 does, 450 - 375 = 75 does not.
  const bed = !cargo && !open && length - end > 120;
  const pane = (x: number, reach: number, toX: number, toReach: number) =>
    closed([place(x, -reach), place(toX, -toReach), place(toX, toReach), place(x, reach)], 4);
  return [
    ...[-1, 1].map((way) => ({ path: circle(place(foot + 22, way * (half + 5)), 5) })),
    { path: box(place, [0, -half], [length, half], 30 * scale) },
    { path: pane(foot, wide, top, narrow), glass: true },
    ...(open
      ? [{ path: box(place, [top + 15, -wide], [length * 0.75, wide], 8) }]
      : [{ path: pane(top, narrow, back, narrow) }, { path: pane(back, narrow, end, wide), glass: true }]),
    ...(bed ? [{ path: box(place, [end + 12, 10 - half], [length - 10, half - 10], 6) }] : []),
    ...(cargo ? [{ path: box(place, [cargo.from, -half], [cargo.to, half], Math.min(cargo.round, 20) * scale) }] : []),
  ];
}

function end({ width, height, hood, wheel, cargo }: Body, place: Place, scale: number, behind: boolean): Shape[] {
  const half = width / 2;
  // Vehicles under 200 narrow more towards the roof.
  const narrow = half * (height < 200 ? 0.7 : 0.88);
  const pane = (inset: number) =>
    closed(
      [
        place(-half * 0.94 + inset, hood + inset / 2),
        place(-narrow + inset, height - inset),
        place(narrow - inset, height - inset),
        place(half * 0.94 - inset, hood + inset / 2),
      ],
      10 * scale,
    );
  // Drawn before the cabin in the front view, which then hides its lower part, and after it in the
  // rear view, where the load stands in front.
  const load = cargo
    ? [{ path: box(place, [-half, FLOOR + 40], [half, cargo.top], Math.min(cargo.round, 60) * scale) }]
    : [];
  const lamp = (way: number) =>
    behind
      ? box(place, [way * half * 0.92, hood * 0.6], [way * half * 0.72, hood * 0.85])
      : circle(place(way * half * 0.74, hood * 0.68), 7);
  return [
    ...[-1, 1].map((way) => ({ path: box(place, [way * half * 0.95, 0], [way * half * 0.68, wheel]) })),
    ...(behind ? [] : load),
    { path: pane(0) },
    { path: pane(10), glass: true },
    { path: box(place, [-half, FLOOR - 6], [half, hood + 4], 14 * scale) },
    ...(behind ? load : []),
    ...(behind && cargo ? [{ path: line(place(0, cargo.top), place(0, FLOOR + 40)) }] : []),
    ...[-1, 1].map((way) => ({ path: lamp(way) })),
    { path: box(place, [-24, FLOOR + 2], [24, FLOOR + 16]) },
  ];
}

/** Both sides, the top, the front and the back of a vehicle. */
export function shapesOf(body: Body): Shape[] {
  // Cargo may be higher than the cabin, and the scale has to leave room for it.
  const highest = Math.max(body.height, body.cargo?.top ?? 0);
  // The tightest limit wins: 450 x 175 x 145 gives 1.07, 1.02 and 0.91, so 0.91. The limits also
  // keep the views apart: the top view stays within 80 of y = 242, and views standing on a ground
  // line rise at most 148 above it.
  const scale = Math.min(480 / body.length, 148 / highest, 160 / body.width);
  const middle = SHEET.width / 2;
  // way -1 mirrors the vehicle, so the nose points right instead of left.
  const along = (x: number, way: number) => middle + way * (x - body.length / 2) * scale;
  // Subtracting turns heights, which grow upwards, into sheet coordinates, which grow downwards.
  const standing =
    (x: number, ground: number): Place =>
    (across, y) => [x + across * scale, ground - y * scale];
  return [
    ...side(body, (x, y) => [along(x, 1), 152 - y * scale], scale),
    ...above(body, (x, y) => [along(x, 1), 242 + y * scale], scale),
    ...side(body, (x, y) => [along(x, -1), 482 - y * scale], scale),
    ...end(body, standing(middle - 120, 635), scale, false),
    ...end(body, standing(middle + 120, 635), scale, true),
  ];
}

/** One side alone, in the middle of a room of this width, standing on a ground. */
export function sideOf(body: Body, width: number, ground: number): Shape[] {
  // For a length of 450 and a height of 145 in a room 300 wide with the ground at 100, the width
  // decides: 276 / 450 = 0.613 against 90 / 145 = 0.621. That leaves 12 free on either side.
  const scale = Math.min((width * 0.92) / body.length, (ground * 0.9) / Math.max(body.height, body.cargo?.top ?? 0));
  const left = (width - body.length * scale) / 2;
  return side(body, (x, y) => [left + x * scale, ground - y * scale], scale);
}
