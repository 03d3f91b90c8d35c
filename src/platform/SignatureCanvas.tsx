import { observer } from 'mobx-react-lite';
import { memo, useEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, type NativeTouchEvent, PixelRatio, StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { isIOS } from './device';
import type { Signature, Size, Stroke } from './signature';

/** Pixels of the picture for each point on the screen, so that it prints sharp. */
const SHARPNESS = 2;

/** Milliseconds that a phone may take to make the picture. */
const LIMIT = 5000;

/** Where a signature is drawn and shown; it fills its parent. */
export const SignatureCanvas = observer(function SignatureCanvas({ signature }: { signature: Signature }) {
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  const svg = useRef<Svg>(null);
  const finger = useFinger(signature, size);
  useEffect(() => signature.attach(() => pictureOf(svg.current, size)), [signature, size]);
  const paper = signature.paper ?? size;
  return (
    <View
      style={[StyleSheet.absoluteFill, CANVAS]}
      onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
      accessibilityLabel="Firma"
      {...finger}
    >
      <View style={StyleSheet.absoluteFill} pointerEvents="none">
        {size.width > 0 && (
          <Svg
            ref={svg}
            width={size.width}
            height={size.height}
            viewBox={`0 0 ${paper.width} ${paper.height}`}
            preserveAspectRatio="xMinYMin meet"
          >
            {signature.strokes.map((stroke, position) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: strokes are only added and removed at the end
              <Line key={position} stroke={stroke} />
            ))}
            <CurrentLine signature={signature} />
          </Svg>
        )}
      </View>
    </View>
  );
});

// The browser would scroll or select under the finger.
const CANVAS = { touchAction: 'none', userSelect: 'none', cursor: 'crosshair' } as object;

const Line = memo(function Line({ stroke: { path, color, width } }: { stroke: Stroke }) {
  return <Path d={path} stroke={color} strokeWidth={width} fill="none" strokeLinecap="round" strokeLinejoin="round" />;
});

const CurrentLine = observer(function CurrentLine({ signature }: { signature: Signature }) {
  return signature.current && <Line stroke={signature.current} />;
});

/** Follows the finger that began the stroke; a hand that rests on the screen draws nothing. */
function useFinger(signature: Signature, size: Size) {
  const followed = useRef({ id: '', left: 0, top: 0 });
  const begin = ({ nativeEvent: touch }: GestureResponderEvent) => {
    const left = touch.pageX - touch.locationX;
    const top = touch.pageY - touch.locationY;
    followed.current = { id: touch.identifier, left, top };
    signature.begin({ x: touch.locationX, y: touch.locationY }, size);
    // Keeps a list around the canvas from scrolling away with the stroke.
    return true;
  };
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    const { id, left, top } = followed.current;
    const touch = nativeEvent.touches.find(({ identifier }: NativeTouchEvent) => identifier === id);
    if (touch) signature.extend({ x: touch.pageX - left, y: touch.pageY - top }, size);
  };
  return {
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant: begin,
    onResponderMove: move,
    onResponderRelease: signature.end,
    onResponderTerminate: signature.end,
  };
}

function pictureOf(svg: Svg | null, { width, height }: Size): Promise<string | null> {
  // An iPhone counts the picture in points, every other device in pixels.
  const scale = SHARPNESS / (isIOS ? PixelRatio.get() : 1);
  return new Promise((resolve) => {
    if (!svg) return resolve(null);
    setTimeout(resolve, LIMIT, null);
    svg.toDataURL((picture?: string) => resolve(picture ?? null), {
      width: Math.round(width * scale),
      height: Math.round(height * scale),
    });
  });
}
