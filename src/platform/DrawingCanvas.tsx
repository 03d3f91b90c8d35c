import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { memo, useEffect, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  type NativeTouchEvent,
  PixelRatio,
  Platform,
  StyleSheet,
  View,
} from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { isIOS } from './device';
import type { Drawing } from './drawing';
import { type Order, orders } from './drawingPictures';
import type { Sheet, Size, Stroke } from './sheet';

/** Where a drawing is made and shown; it fills its parent. */
export const DrawingCanvas = observer(function DrawingCanvas({ drawing, label }: { drawing: Drawing; label: string }) {
  const [canvas, setCanvas] = useState<Size>({ width: 0, height: 0 });
  const finger = useFinger(drawing, canvas);
  const { left, top, width, height } = drawing.placeOn(canvas);
  const size = drawing.paper ?? canvas;
  const place = [styles.sheet, { left, top, width, height }];
  return (
    <View
      style={[StyleSheet.absoluteFill, CANVAS]}
      onLayout={({ nativeEvent }) => setCanvas(nativeEvent.layout)}
      accessibilityLabel={label}
      {...finger}
    >
      {canvas.width > 0 && (
        <>
          <View style={place} pointerEvents="none">
            <SheetPicture sheet={{ size, strokes: drawing.strokes, underlay: drawing.underlay }} />
          </View>
          <View style={place} pointerEvents="none">
            <RunningStroke drawing={drawing} size={size} />
          </View>
        </>
      )}
    </View>
  );
});

// The browser would scroll or select under the finger.
const CANVAS = { touchAction: 'none', userSelect: 'none', cursor: 'crosshair' } as object;

const styles = StyleSheet.create({ sheet: { position: 'absolute', overflow: 'hidden' } });

const frameOf = ({ width, height }: Size) => ({
  width: '100%',
  height: '100%',
  viewBox: `0 0 ${width} ${height}`,
  preserveAspectRatio: 'xMinYMin meet',
});

const ROUND = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

const SheetPicture = ({ sheet: { size, strokes, underlay }, svg }: { sheet: Sheet; svg?: React.Ref<Svg> }) => (
  <Svg ref={svg} {...frameOf(size)}>
    {underlay?.shapes}
    {strokes.map((stroke, position) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: strokes are only added and removed at the end
      <Line key={position} stroke={stroke} />
    ))}
  </Svg>
);

const Line = memo(function Line({ stroke: { path, color, width } }: { stroke: Stroke }) {
  return <Path d={path} stroke={color} strokeWidth={width} {...ROUND} />;
});

const NOTHING = 'M0 0';

/** A layer of its own, changed past React once a frame: a finger moves faster than a screen can be drawn anew. */
const RunningStroke = memo(function RunningStroke({ drawing, size }: { drawing: Drawing; size: Size }) {
  const line = useRef<Path>(null);
  useEffect(
    () =>
      autorun(
        () => {
          const { path = NOTHING, color = 'black', width = 1 } = drawing.running ?? {};
          const look = { d: path, stroke: color, strokeWidth: width };
          const change = Platform.OS === 'web' ? { style: look } : look;
          line.current?.setNativeProps(change as Parameters<Path['setNativeProps']>[0]);
        },
        { scheduler: requestAnimationFrame },
      ),
    [drawing],
  );
  return (
    <Svg {...frameOf(size)}>
      <Path ref={line} d={NOTHING} stroke="black" {...ROUND} />
    </Svg>
  );
});

/** Follows the finger that began the stroke; a hand that rests on the screen draws nothing. */
function useFinger(drawing: Drawing, canvas: Size) {
  const followed = useRef({ id: '', left: 0, top: 0 });
  const begin = ({ nativeEvent: touch }: GestureResponderEvent) => {
    const left = touch.pageX - touch.locationX;
    const top = touch.pageY - touch.locationY;
    followed.current = { id: touch.identifier, left, top };
    drawing.begin({ x: touch.locationX, y: touch.locationY }, canvas);
    // Keeps a list around the canvas from scrolling away with the stroke.
    return true;
  };
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    const { id, left, top } = followed.current;
    const touch = nativeEvent.touches.find(({ identifier }: NativeTouchEvent) => identifier === id);
    if (touch) drawing.extend({ x: touch.pageX - left, y: touch.pageY - top }, canvas);
  };
  // A page that closes under the finger keeps the stroke.
  useEffect(() => drawing.end, [drawing]);
  return {
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant: begin,
    onResponderMove: move,
    onResponderRelease: drawing.end,
    onResponderTerminate: drawing.end,
  };
}

/** Makes the pictures of drawings, also of those that are no longer on the screen. It lies below everything. */
export const DrawingHost = observer(function DrawingHost() {
  return orders.map((order) => <Making key={order.id} order={order} />);
});

/** Pixels of the picture for each point of the sheet, so that it prints sharp. */
const SHARPNESS = 2;

/** Width at which it is drawn meanwhile, out of sight: a phone would keep as many pixels as it has there. */
const THUMB = 100;

function Making({ order: { sheet, done } }: { order: Order }) {
  const svg = useRef<Svg>(null);
  const { width, height } = sheet.size;
  useEffect(() => {
    // An iPhone counts the picture in points, every other device in pixels.
    const scale = SHARPNESS / (isIOS ? PixelRatio.get() : 1);
    svg.current?.toDataURL(done, { width: Math.round(width * scale), height: Math.round(height * scale) });
  }, [done, width, height]);
  return (
    <View style={[styles.sheet, { width: THUMB, height: (THUMB * height) / width }]} pointerEvents="none" aria-hidden>
      <SheetPicture sheet={sheet} svg={svg} />
    </View>
  );
}
