/*
 * Draws a column of bars for each named total, with a money axis on the left and shortened names
 * below. The outer component measures its own width through onLayout and draws nothing until that
 * is known; the inner one derives every coordinate from that width, the values and the lengths of
 * the texts. The list must not be empty, since the width is divided by its length; Dashboard shows
 * a placeholder instead.
 */
import { useState } from 'react';
import { View } from 'react-native';
import Svg, { G, Line, Rect, Text } from 'react-native-svg';
import type { NamedTotal } from '../../api/home';
import { currencyFormat } from '../../core/money';
import { textOf } from '../../core/shown';
import { Ink } from '../../ui/palette';
import { axisTicks, EDGE, paint, sizes } from './chartShapes';

interface Props {
  data: readonly NamedTotal[];
  /** Letters of a name that fit under a bar. */
  letters: number;
}

export const BAR_CHART_HEIGHT = 300;

const INSET = 10;
const SPACING = 0.2;
/** Width of a letter and height of a line of the small texts. */
const LETTER = 6.8;
const LINE = 16;

export function BarChart({ data, letters }: Props) {
  const [width, setWidth] = useState(0);
  return (
    <View style={{ height: BAR_CHART_HEIGHT }} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {width > 0 && <Bars data={data} letters={letters} width={width} />}
    </View>
  );
}

function Bars({ data, letters, width }: Props & { width: number }) {
  const values = sizes(data);
  const ticks = axisTicks(values).map((value) => ({ value, text: currencyFormat(value).slice(0, -3) }));
  const left = Math.max(...ticks.map(({ text }) => text.length)) * LETTER + 8;
  // With a width of 362.4 and labels of 8 characters, left is 62.4; ten bars then get bands of 30,
  // of which each bar fills 24.
  const band = (width - left) / data.length;
  const bar = band * (1 - SPACING);
  const names = data.map(({ name }) => textOf(name).trim().slice(0, letters));
  // Where a name is wider than its band, neighbours stand on different lines.
  const lines = Math.ceil((Math.max(...names.map((name) => name.length)) * LETTER + 4) / band);
  // In bands of 30, names of 5 letters need 5 * 6.8 + 4 = 38, hence 2 lines, and bottom is 300 -
  // 10 - 32 = 258.
  const bottom = BAR_CHART_HEIGHT - INSET - lines * LINE;
  const low = ticks[0].value;
  const high = ticks[ticks.length - 1].value;
  // Svg counts y downwards, so the lowest tick lands on bottom and the highest on INSET. A
  // negative value gets a bar that hangs from the zero line.
  const y = (value: number) => bottom - ((value - low) / (high - low)) * (bottom - INSET);
  return (
    <Svg width={width} height={BAR_CHART_HEIGHT} aria-hidden>
      {ticks.map(({ value, text }) => (
        <G key={value}>
          <Line x1={left} x2={width} y1={y(value)} y2={y(value)} stroke={value === 0 ? '#9e9e9e' : '#e0e0e0'} />
          <Text x={left - 6} y={y(value) + 3.5} fontSize={10} fill={Ink.faint} textAnchor="end">
            {text}
          </Text>
        </G>
      ))}
      {values.map((value, position) => {
        // The name is centred here too, but moves left where half its estimated width would pass
        // the right edge.
        const middle = left + band * (position + 0.5);
        const { color, opacity } = paint(position);
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the list
          <G key={position}>
            <Rect
              x={middle - bar / 2}
              y={y(Math.max(0, value))}
              width={bar}
              height={Math.abs(y(value) - y(0))}
              fill={color}
              fillOpacity={opacity}
              stroke={EDGE}
              strokeWidth={value === 0 ? 0 : 1}
            />
            <Text
              x={Math.min(middle, width - (names[position].length * LETTER) / 2)}
              y={bottom + INSET + LINE * ((position % lines) + 0.6)}
              fontSize={12}
              fill={Ink.soft}
              textAnchor="middle"
            >
              {names[position]}
            </Text>
          </G>
        );
      })}
    </Svg>
  );
}
