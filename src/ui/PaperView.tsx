/*
 * Draws a printed paper as one SVG measured in printer dots, which then scales to whatever width
 * it is given. The lines are stacked by adding up their heights, and each one is told where its
 * lower edge lies; text, QR codes and badges are all placed from that edge. The same height rule
 * also tells how far down a choice appears, so both answers agree as long as they share it. The
 * logo stands above the SVG and counts in neither.
 */
import { memo, type ReactNode } from 'react';
import { Image, Platform, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { G, Path, Rect, Text } from 'react-native-svg';
import type { Paper, PaperChoice, PaperLine } from '../platform/printing/paper';
import { qrSquares } from '../platform/printing/qr';
import { filled } from './contrast';
import { Palette } from './palette';
import { shadow } from './styles';

// In a printer's dots.
const LETTER = 12;
/**
 * Height of an ordinary line.
 */
const LINE = 30;
const TALL_LINE = 48;
/**
 * Side of one QR module.
 */
const SQUARE = 8;
/** Beside the text. */
const MARGIN = 24;
const BADGE = { width: 36, height: 26 };
/**
 * 36 + 8 = 44 dots on either side, used in place of the margin when there are badges.
 */
const ROOM_FOR_BADGES = BADGE.width + 8;

interface Props {
  paper: Paper;
  /** In place of the paper's own logo. */
  logo?: ReactNode;
  /** The number of a choice, shown beside what it puts on the paper. */
  badgeOf?: (choice: string) => number | undefined;
  style?: StyleProp<ViewStyle>;
}

/** A paper as it comes out of the printer, drawn letter by letter so that nothing hangs on the device's fonts. */
export const PaperView = memo(function PaperView({ paper, logo, badgeOf, style }: Props) {
  const { columns, lines, logo: address } = paper;
  // The margins lie outside the columns, so x = 0 stays the first letter's edge: 48 columns are
  // 576 dots wide, and with a margin of 24 the viewBox begins at -24 and is 624 wide.
  const margin = badgeOf ? ROOM_FOR_BADGES : MARGIN;
  const width = columns * LETTER;
  let height = 0;
  const rows = lines.map((line) => {
    // Added before the line is drawn, since a line needs its lower edge: heights 30, 48 and 30
    // give 30, 78 and 108. As the sum grows with each line, it serves as the key too.
    height += heightOf(line);
    return <Line key={height} line={line} bottom={height} width={width} badgeOf={badgeOf} />;
  });
  return (
    <View style={[styles.paper, style]}>
      {logo ?? (address && <Image source={{ uri: address }} style={styles.logo} resizeMode="contain" />)}
      <Svg
        viewBox={`${-margin} 0 ${width + 2 * margin} ${height}`}
        style={{ width: '100%', aspectRatio: (width + 2 * margin) / height }}
        accessibilityRole="image"
        accessibilityLabel={lines.map(({ text }) => text).join('\n')}
      >
        {rows}
      </Svg>
    </View>
  );
});

/** How far down the paper a choice shows, from 0 to 1; nothing when it doesn't. */
export function depthOf({ lines }: Paper, choice: string): number | undefined {
  const position = lines.findIndex(({ choices }) => choices?.some(({ name }) => name === choice));
  const height = (part: PaperLine[]) => part.reduce((sum, line) => sum + heightOf(line), 0);
  return position < 0 ? undefined : height(lines.slice(0, position)) / height(lines);
}

/**
 * A QR code outranks `tall`: one with 25 modules a side takes 25 * 8 = 200 dots.
 */
const heightOf = ({ qr, tall }: PaperLine): number => (qr ? qrSquares(qr).side * SQUARE : tall ? TALL_LINE : LINE);

interface LineProps {
  line: PaperLine;
  bottom: number;
  width: number;
  badgeOf: Props['badgeOf'];
}

function Line({ line, bottom, width, badgeOf }: LineProps) {
  // The baseline lies 8 dots above the lower edge. A tall line is stretched upwards from there to
  // twice its height, while its letters keep their width and columns. Spaces become non-breaking
  // ones, so that runs of them don't collapse and every letter keeps its own x.
  const { text, bold, tall, qr, choices = [] } = line;
  return (
    <>
      {qr ? (
        <Code text={qr} bottom={bottom} width={width} />
      ) : (
        text.trim() !== '' && (
          <Text
            x={placesOf(text)}
            transform={`translate(0 ${bottom - 8}) scale(1 ${tall ? 2 : 1})`}
            fontFamily={FONT}
            fontSize={20}
            fontWeight={bold ? 'bold' : 'normal'}
            fill="#222222"
          >
            {text.replaceAll(' ', '\u00a0')}
          </Text>
        )
      )}
      {badgeOf &&
        choices.map((choice, position) => (
          <Badge
            key={choice.name}
            number={badgeOf(choice.name)}
            {...placeOf(choice, position, width)}
            bottom={bottom}
          />
        ))}
    </>
  );
}

const FONT = Platform.select({
  ios: 'Menlo',
  android: 'monospace',
  default: "Menlo, 'DejaVu Sans Mono', Consolas, monospace",
});

/** Where each letter begins; a Chinese one takes two places. */
function placesOf(text: string): string {
  // 'A中B' gives "0 12 36": the wide letter moves the next one on by two columns.
  let column = 0;
  return Array.from(text, (letter) => {
    const left = column * LETTER;
    column += letter < '\u2e80' ? 1 : 2;
    return left;
  }).join(' ');
}

function Code({ text, bottom, width }: { text: string; bottom: number; width: number }) {
  // The path is drawn with modules one unit wide; the group enlarges it and centres it on the
  // paper.
  const { side, dark } = qrSquares(text);
  const size = side * SQUARE;
  return (
    <G transform={`translate(${(width - size) / 2} ${bottom - size}) scale(${SQUARE})`}>
      <Path d={dark.map(([x, y]) => `M${x} ${y}h1v1h-1z`).join('')} fill="#222222" />
    </G>
  );
}

/** The first choice of a line stands at its left edge and the next at its right, or each above its own letters. */
function placeOf({ at }: PaperChoice, position: number, width: number): { left: number; above: boolean } {
  // Compared with undefined, as column 0 is a valid place.
  if (at !== undefined) return { left: at * LETTER, above: true };
  return { left: position === 0 ? -ROOM_FOR_BADGES + 2 : width + 6, above: false };
}

const { surface, ink } = filled(Palette.main);

function Badge({ number, left, above, bottom }: { number?: number; left: number; above: boolean; bottom: number }) {
  if (number === undefined) return null;
  // With a lower edge at 78, a badge above the letters begins at 28 and one beside the line at 50.
  const top = above ? bottom - LINE - BADGE.height + 6 : bottom - BADGE.height - 2;
  return (
    <G transform={`translate(${left} ${top})`}>
      <Rect width={BADGE.width} height={BADGE.height} rx={BADGE.height / 2} fill={surface} />
      <Text
        x={BADGE.width / 2}
        y={19}
        textAnchor="middle"
        fontFamily="sans-serif"
        fontSize={18}
        fontWeight="bold"
        fill={ink}
      >
        {String(number)}
      </Text>
    </G>
  );
}

const styles = StyleSheet.create({
  paper: { backgroundColor: 'white', paddingVertical: 16, maxWidth: '100%', ...shadow },
  logo: { alignSelf: 'center', width: '60%', height: 120, marginBottom: 12, filter: 'grayscale(1)' },
});
