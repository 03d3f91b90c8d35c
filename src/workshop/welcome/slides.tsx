/*
 * Holds the texts and drawings of the welcome slides, built once as constant elements. Each slide
 * joins a small picture, drawn in a square of 250, with a `Ground` drawn in the size of `GROUND`.
 * Grounds and cars take their outlines from the same bodies that the reception uses, by index, so
 * reordering `BODIES` changes which vehicles appear here.
 */
import type { ReactNode } from 'react';
import { Circle, Defs, G, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { Palette } from '../../ui/palette';
import { BODIES } from '../reception/bodies';
import { Shapes } from '../reception/bodyOutline';
import { sideOf } from '../reception/bodyShapes';
import { GROUND, type Slide } from './WelcomeSlide';

/**
 * Besides outlining the pictures, this is the colour in which each ground ends.
 */
const INK = '#1B3459';
const BLUE = '#2196F3';
const AMBER = '#F0AD4E';
const RED = '#D9534F';

/** A night sky over the yard, with vehicles that come by: which ones, by their place among the bodies. */
function Ground({ name, color, vehicles }: { name: string; color: string; vehicles: number[] }) {
  // Rows begin at -40, 170, 380 and 590, shifted by turns 60 to the right and 70 to the left. The
  // middle column, the one a phone shows, has the vehicle asked for; its neighbours are 3 and 13
  // places further on, wrapped at the end of the bodies. The road lies at 190, the same height
  // that `sideOf` is given, and runs from -100 to 1300 so that neither shift bares an end. `name`
  // is the gradient's id and must differ between slides, as they are all mounted together.
  return (
    <>
      <Defs>
        <LinearGradient id={name} x1="0" y1="0" x2="0.4" y2="1">
          <Stop offset="0" stopColor={color} />
          <Stop offset="1" stopColor={INK} />
        </LinearGradient>
      </Defs>
      <Rect {...GROUND} fill={`url(#${name})`} />
      <G stroke="white" strokeWidth={2.5} strokeLinejoin="round" fill="none" opacity={0.28}>
        {vehicles.map((vehicle, row) => (
          <G key={vehicle} transform={`translate(${row % 2 ? -70 : 60} ${row * 210 - 40})`}>
            {[0, 1, 2].map((column) => (
              <G key={column} transform={`translate(${column * 400} 0)`}>
                {sideOf(BODIES[column === 1 ? vehicle : (vehicle + 5 * column + 3) % BODIES.length], 360, 190).map(
                  ({ path }) => (
                    <Path key={path} d={path} />
                  ),
                )}
              </G>
            ))}
            <Path d="M-100 190H1300" />
          </G>
        ))}
      </G>
    </>
  );
}

/**
 * Width and left go together to keep the car in the middle of 250: 40 + 170 / 2 is 125, and so are
 * 50 + 150 / 2 on the lift and 25 + 200 / 2 under the marks. Changing one means changing the
 * other.
 */
const Car = ({
  body = 0,
  width = 170,
  ground,
  left = 40,
}: {
  body?: number;
  width?: number;
  /**
   * The height on which the car stands. On the lift it is 132, the upper edge of a beam drawn at
   * 136 with a thickness of 8.
   */
  ground: number;
  left?: number;
}) => (
  <G transform={`translate(${left} 0)`}>
    <Shapes of={sideOf(BODIES[body], width, ground)} />
  </G>
);

/** A car on the lift, and what it is mended with. */
const LIFT: ReactNode = (
  <>
    <Path d="M44 212V62M206 212V62" stroke={INK} strokeWidth={12} strokeLinecap="round" />
    <Path d="M24 214H226" stroke={INK} strokeWidth={8} strokeLinecap="round" />
    <Path d="M50 136H200" stroke={AMBER} strokeWidth={8} strokeLinecap="round" />
    <Car ground={132} width={150} left={50} />
    <G transform="translate(125 176) rotate(-24)">
      <Path d="M-46 0H26" stroke={BLUE} strokeWidth={13} strokeLinecap="round" />
      <Circle cx={36} r={18} fill={BLUE} />
      <Path d="M38 0H58" stroke="white" strokeWidth={14} />
    </G>
  </>
);

/**
 * Laid out in two columns: tile 3 lands at x 127, y 88. The last row ends at 158, above the blue
 * line that peaks at 168, so a seventh tile, starting at 164, would run into it. The colours also
 * serve as keys and must differ.
 */
const TILES = [BLUE, AMBER, '#5CB85C', RED, '#749C9D', INK];

/** All work in one place: a telephone. */
const PHONE: ReactNode = (
  <>
    <Rect x={72} y={22} width={106} height={206} rx={18} fill={INK} />
    <Rect x={80} y={40} width={90} height={166} rx={6} fill="white" />
    <Circle cx={125} cy={217} r={5} fill="white" />
    {TILES.map((color, tile) => (
      <Rect
        key={color}
        x={89 + (tile % 2) * 38}
        y={50 + Math.floor(tile / 2) * 38}
        width={32}
        height={32}
        rx={8}
        fill={color}
      />
    ))}
    <Path d="M90 192l18-14 14 8 22-18 16 6" stroke={BLUE} strokeWidth={4} fill="none" strokeLinejoin="round" />
  </>
);

/** The marks that a pen leaves on a vehicle's outline. */
const MARKS: ReactNode = (
  <>
    <Car ground={150} width={200} left={25} />
    <G stroke={RED} strokeWidth={6} strokeLinecap="round" fill="none">
      <Path d="M50 112l16 16M66 112l-16 16" />
      <Path d="M172 108a14 12 0 1 0 20 10 14 12 0 0 0-20-10" />
    </G>
    <Path d="M184 142l36 44-4 16-16-3-36-44Z" fill={AMBER} stroke={INK} strokeWidth={2} strokeLinejoin="round" />
    <Path d="M164 155l4-17 16 4Z" fill="white" stroke={INK} strokeWidth={2} strokeLinejoin="round" />
  </>
);

/** A paid bill. */
const BILL: ReactNode = (
  <>
    <Path
      d="M70 34H180V206l-14-10-14 10-13-10-14 10-14-10-13 10-14-10-14 10Z"
      fill="white"
      stroke={INK}
      strokeWidth={5}
      strokeLinejoin="round"
    />
    <Path d="M90 66h44M90 90h70M90 112h70M90 134h40" stroke="#B1C9C1" strokeWidth={8} strokeLinecap="round" />
    <Path d="M90 164h70" stroke={INK} strokeWidth={10} strokeLinecap="round" />
    <Circle cx={182} cy={170} r={34} fill="#5CB85C" stroke="white" strokeWidth={6} />
    <Path
      d="M166 171l12 12 21-24"
      stroke="white"
      strokeWidth={8}
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </>
);

/**
 * Shown in this order, and the screen takes its last page from the length. Titles serve as keys
 * there, so no two may be equal. The vehicles are places in `BODIES`, one for each row; they are
 * used without wrapping in the middle column, so each must be below its length, and they must
 * differ within a slide, being keys too. A fifth would start its row at 800, the lower edge of the
 * ground.
 */
export const SLIDES: readonly Slide[] = [
  {
    title: 'BIENVENIDO A KORVESSA',
    body: 'APLICACIÓN PARA ADMINISTRACIÓN AVANZADA DE TALLERES MECÁNICOS',
    ground: <Ground name="lift" color={Palette.main} vehicles={[0, 10, 2, 6]} />,
    picture: LIFT,
  },
  {
    title: '¿En qué se diferencia de Korvessa, de los demás?',
    body: 'Hemos unido todos los entornos de trabajo en una misma Plataforma, para que no tengas que invertir en más herramientas y controles tu negocio desde casa',
    ground: <Ground name="phone" color="#00675b" vehicles={[12, 3, 17, 1]} />,
    picture: PHONE,
  },
  {
    title: 'Marcación de daños',
    body: 'En marcación de daños, contamos con una gama completa de estilos de vehículos, para escoger!',
    ground: <Ground name="marks" color="#74337c" vehicles={[4, 15, 11, 9]} />,
    picture: MARKS,
  },
  {
    title: 'Punto de Venta',
    body: 'Procese las ordenes de taller, lavacar cotizaciones, servicios de reparación, repuestos, de forma sencilla desde el punto de venta',
    ground: <Ground name="bill" color="#c76b00" vehicles={[7, 18, 5, 13]} />,
    picture: BILL,
  },
];
