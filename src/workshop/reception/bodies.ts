/** What the outline of a vehicle is drawn from: centimetres, from the nose and from the ground. */
export interface Body {
  name: string;
  length: number;
  width: number;
  height: number;
  /** Heights of what lies before and behind the cabin. */
  hood: number;
  deck: number;
  /** Foot and top of the windscreen, then top and foot of the rear window. */
  cabin: [foot: number, top: number, back: number, end: number];
  /** Pillars between the side windows. */
  pillars: number[];
  wheels: number[];
  /** Radius of a wheel. */
  wheel: number;
  /** No roof. */
  open?: boolean;
  /** Stands behind the cabin, on the deck. */
  cargo?: { from: number; to: number; top: number; round: number };
}

type Sizes = Omit<Body, 'name' | 'wheel' | 'cargo' | 'open'>;

/** The list reads as a table: length, width, height, hood, deck | cabin | pillars | wheels. */
function sizes(text: string): Sizes {
  const [[length, width, height, hood, deck], cabin, pillars, wheels] = text
    .split('|')
    .map((part) => part.trim().split(/\s+/).filter(Boolean).map(Number));
  return { length, width, height, hood, deck, cabin: cabin as Body['cabin'], pillars, wheels };
}

const car = (text: string): Body => ({ name: 'Carro', ...sizes(text), wheel: 32 });
const pickup = (text: string): Body => ({ name: 'Pick-up', ...sizes(text), wheel: 38 });
const minibus = (text: string): Body => ({ name: 'Microbús', ...sizes(text), wheel: 35 });
const bus = (text: string): Body => ({ name: 'Bus', ...sizes(text), wheel: 48 });
const truck = (text: string, cargo: Body['cargo']): Body => ({ name: 'Camión', ...sizes(text), wheel: 48, cargo });

/** The first one lies on the page when it opens. */
export const BODIES: readonly Body[] = [
  car('450 175 145  92  98 | 125 195 305 375 | 245     |  82 355'),
  car('400 170 148  92  96 | 105 175 325 388 | 225     |  75 325'),
  car('470 185 172 110 112 | 125 185 405 455 | 235 330 |  88 368'),
  car('475 175 148  92  98 | 128 195 420 462 | 240 335 |  85 365'),
  car('440 178 130  85  92 | 135 215 285 395 |         |  85 350'),
  car('350 160 150  95  98 |  70 135 300 338 | 195     |  62 288'),
  car('430 180 188 120 120 | 125 150 412 422 | 225 320 |  82 340'),
  car('485 188 175 100 108 |  80 185 435 472 | 225 335 |  88 385'),
  car('520 185 146  92  98 | 140 215 365 440 | 285     |  90 415'),
  { ...car('430 175 130 88 94 | 130 195 200 215 |  |  82 340'), name: 'Convertible', open: true },
  pickup('520 180 175 110 110 | 130 185 275 290 |     |  95 405'),
  pickup('535 185 180 112 112 | 130 185 345 362 | 265 |  95 425'),
  minibus('480 175 200 105 108 |  20  95 462 474 | 160 260 360         |  75 375'),
  minibus('540 190 225 115 118 |  60 130 525 535 | 185                 |  90 415'),
  minibus('690 200 270 120 122 |  65 140 675 685 | 200 295 390 485 580 |  95 530'),
  bus('1150 250 310 125 130 |   5  25 1138 1146 | 130 270 410 550 690 830 970 | 240 850'),
  bus(' 900 240 300 145 130 | 120 150  885  893 | 250 370 490 610 730         | 110 650'),
  truck('800 240 260 125 85 | 6 35 165 175 |  | 100 620', { from: 190, to: 800, top: 330, round: 6 }),
  truck('800 240 260 125 85 | 6 35 165 175 |  | 100 620', { from: 190, to: 800, top: 135, round: 4 }),
  truck('850 240 260 125 85 | 6 35 165 175 |  | 100 600 705', { from: 190, to: 850, top: 260, round: 70 }),
  truck('720 240 265 150 90 | 110 145 240 250 | | 85 480 585', { from: 262, to: 720, top: 215, round: 20 }),
  truck('1400 250 300 135 85 | 6 40 205 215 | | 110 330 435 1090 1195 1300', {
    from: 260,
    to: 1400,
    top: 385,
    round: 6,
  }),
];
