/*
 * Shows one picture of a list over the whole screen and lets fingers, wheel and buttons zoom it,
 * drag it and step to its neighbours. `Viewer` keeps the chosen index and keys the zoom surface by
 * position and address, so another picture starts with fresh zoom and loading state. Touches and
 * wheel turns change mutable refs, go through `scaled` and `moved`, and reach the screen as
 * animated values without a render. A sideways drag of an unzoomed picture ends in `onStep`, which
 * moves the index.
 */
import { useRef, useState } from 'react';
import {
  ActivityIndicator,
  Animated,
  type GestureResponderEvent,
  Pressable,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWheel } from '../platform/wheel';
import { Icon, type IconName } from './Icon';
import { Overlay } from './Overlay';
import { Portal } from './Portal';
import { CommonStyles, notSelectable } from './styles';
import { moved, type Point, scaled, WHOLE } from './zoom';

export interface ViewedPhoto {
  uri: string;
  title?: string;
}

interface Props {
  photos: readonly ViewedPhoto[];
  /** The picture that it opens at; nothing while it is closed. */
  at: number | null;
  onClose: () => void;
}

/** Pictures over the whole screen, one at a time: two fingers, a double tap or the wheel bring them nearer. */
export const PhotoViewer = ({ photos, at, onClose }: Props) => (
  <Portal>
    <Overlay visible={at !== null && at < photos.length} onClose={onClose}>
      <Viewer photos={photos} at={at ?? 0} onClose={onClose} />
    </Overlay>
  </Portal>
);

function Viewer({ photos, at, onClose }: Omit<Props, 'at'> & { at: number }) {
  const { top, bottom } = useSafeAreaInsets();
  // `at` only sets the starting picture; a later change of it is not followed while this stays
  // mounted.
  const [chosen, setChosen] = useState(at);
  // The list may get shorter while it is open: with 4 chosen and 3 photos left, position 2 is
  // shown.
  const position = Math.min(chosen, photos.length - 1);
  const photo = photos[position];
  // Counts from the shown position, not from `chosen`, which may lie beyond a shortened list. A
  // step past either end stays where it is.
  const step = (by: number) => setChosen(Math.min(photos.length - 1, Math.max(0, position + by)));
  return (
    <View style={[styles.viewer, { top: -top, bottom: -bottom }]} role="dialog" aria-label="Foto">
      <Zoomable key={`${position} ${photo.uri}`} photo={photo} onStep={step} />
      <View style={[styles.bar, { top }]} pointerEvents="box-none">
        <Text style={styles.title} numberOfLines={2}>
          {photo.title}
        </Text>
        <Control label="Cerrar" icon="close" onPress={onClose} />
      </View>
      {photos.length > 1 && (
        <View style={[styles.steps, { bottom: bottom + 8 }]} pointerEvents="box-none">
          <Control label="Foto anterior" icon="chevron-left" disabled={position === 0} onPress={() => step(-1)} />
          <Text style={styles.count}>{`${position + 1} / ${photos.length}`}</Text>
          <Control
            label="Foto siguiente"
            icon="chevron-right"
            disabled={position === photos.length - 1}
            onPress={() => step(1)}
          />
        </View>
      )}
    </View>
  );
}

interface ZoomableProps {
  photo: ViewedPhoto;
  onStep: (by: number) => void;
}

/**
 * The spinner and the failure sign lie outside the transformed layer, so they keep their place and
 * size while fingers move. Both layers let touches through to the frame, which alone answers them.
 */
function Zoomable({ photo, onStep }: ZoomableProps) {
  // A failure takes the image away, so this picture is not tried again until the component is
  // mounted anew.
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const { frame, transform, fingers } = useZoom(onStep);
  return (
    <View ref={frame} style={[StyleSheet.absoluteFill, FRAME]} {...fingers}>
      <Animated.View style={[StyleSheet.absoluteFill, { transform }]} pointerEvents="none">
        {state !== 'failed' && (
          <Animated.Image
            source={{ uri: photo.uri }}
            accessibilityLabel={photo.title || 'Foto'}
            resizeMode="contain"
            onLoad={() => setState('shown')}
            onError={() => setState('failed')}
            style={StyleSheet.absoluteFill}
          />
        )}
      </Animated.View>
      {state !== 'shown' && (
        <View style={[StyleSheet.absoluteFill, styles.middle]} pointerEvents="none">
          {state === 'loading' ? (
            <ActivityIndicator size="large" color="white" />
          ) : (
            <>
              <Icon name="image-broken-variant" size={72} color="white" />
              <Text style={styles.count}>No se pudo mostrar la foto</Text>
            </>
          )}
        </View>
      )}
    </View>
  );
}

/** Milliseconds between the two taps of a double one, and points that a finger moves in a tap. */
const DOUBLE = 300;
/**
 * Compared with the whole path, not the distance from the start: 6 points out and 6 back make 12,
 * which is no tap.
 */
const TAP = 10;
/** Points that a finger draws a whole picture aside for the next one. */
const STEP = 60;

/** Where the fingers are on the whole, and how far apart. */
function grip({ nativeEvent: { touches } }: GestureResponderEvent) {
  // A single finger stands in for the second too, which puts the middle on it and makes the spread
  // 0. At least one touch is needed, so `move` turns back before this when there is none.
  const [first, second = first] = touches;
  return {
    count: touches.length,
    x: (first.pageX + second.pageX) / 2,
    y: (first.pageY + second.pageY) / 2,
    spread: Math.hypot(first.pageX - second.pageX, first.pageY - second.pageY),
  };
}

/** Follows fingers and wheel without drawing the component again. */
function useZoom(onStep: (by: number) => void) {
  const frame = useRef<View>(null);
  const scale = useRef(new Animated.Value(1)).current;
  const shift = useRef(new Animated.ValueXY()).current;
  // The last zoom and the frame's place in the window, changed in place so that handlers read
  // current values without a render.
  const now = useRef({ zoom: WHOLE, size: { width: 1, height: 1 }, left: 0, top: 0 }).current;
  // The gesture under way: the last grip, the path so far, and how far an unzoomed picture is
  // drawn aside. A new gesture resets all of it but `lastTap`, which has to outlive one tap to
  // recognise the second.
  const hand = useRef({ count: 0, x: 0, y: 0, spread: 0, way: 0, aside: 0, lastTap: 0 }).current;

  // `aside` is added only to what is drawn and not kept in the zoom, so clearing it and showing
  // the same zoom again puts the picture back.
  const show = (zoom: typeof WHOLE) => {
    now.zoom = zoom;
    scale.setValue(zoom.scale);
    shift.setValue({ x: zoom.x + hand.aside, y: zoom.y });
  };
  // Repeated at the start of each gesture: if the frame had moved without a new layout, zooming
  // would centre on the wrong point.
  const measure = () =>
    frame.current?.measureInWindow((left, top, width, height) =>
      Object.assign(now, { left, top, size: { width, height } }),
    );
  // Turns a page point into one counted from the frame's middle: in a frame 400 wide at left 0, a
  // pageX of 300 becomes 100.
  const fromMiddle = ({ x, y }: Point): Point => ({
    x: x - now.left - now.size.width / 2,
    y: y - now.top - now.size.height / 2,
  });

  // The exponential makes equal turns cancel out: `by` of 100 gives a factor of about 1.28 and
  // -100 about 0.78, whose product is 1.
  useWheel(frame, ({ by, pageX, pageY }) =>
    show(scaled(now.zoom, Math.exp(by / 400), fromMiddle({ x: pageX, y: pageY }), now.size)),
  );

  const move = (event: GestureResponderEvent) => {
    if (!event.nativeEvent.touches.length) return;
    const { count, x, y, spread } = grip(event);
    const by = { x: x - hand.x, y: y - hand.y };
    // The change since the last event, not since the start: a spread of 200 after 160 gives 1.25.
    // Both events need two fingers, and the fallbacks keep the divisor from being 0.
    const pinched = count > 1 && hand.count > 1 ? spread / (hand.spread || spread || 1) : 1;
    // A finger that joins or leaves moves the middle, not the picture.
    if (count === hand.count) {
      // The spread counts as well, or a pinch around a resting middle would pass for a tap.
      hand.way += Math.abs(by.x) + Math.abs(by.y) + Math.abs(spread - hand.spread);
      if (count === 1 && now.zoom.scale === 1) hand.aside += by.x;
      show(moved(scaled(now.zoom, pinched, fromMiddle({ x, y }), now.size), by, now.size));
    }
    Object.assign(hand, { count, x, y, spread });
  };
  const release = ({ nativeEvent: { pageX, pageY, timestamp } }: GestureResponderEvent) => {
    // Read before the reset below, which has to come first because `show` draws with `hand.aside`.
    const { aside, way, lastTap } = hand;
    hand.aside = 0;
    hand.count = 0;
    if (way > TAP) {
      show(now.zoom);
      // Drawn to the left brings the next picture: -80 steps by 1 and 80 by -1, while 50 only
      // falls back.
      if (Math.abs(aside) > STEP) onStep(aside < 0 ? 1 : -1);
    } else if (timestamp - lastTap < DOUBLE) {
      // Forgotten, so that a third quick tap begins a new pair instead of counting as another
      // double one.
      hand.lastTap = 0;
      const factor = now.zoom.scale > 1 ? 0 : 2.5;
      show(scaled(now.zoom, factor, fromMiddle({ x: pageX, y: pageY }), now.size));
    } else hand.lastTap = timestamp;
  };
  // The translation stands before the scale, so the shift is in screen points and is not
  // multiplied by the zoom.
  return {
    frame,
    transform: [...shift.getTranslateTransform(), { scale }],
    fingers: {
      onLayout: measure,
      onStartShouldSetResponder: () => true,
      onMoveShouldSetResponder: () => true,
      // Refuses to hand the gesture over, so that a parent asking for it can't end a drag or pinch
      // midway.
      onResponderTerminationRequest: () => false,
      onResponderGrant: (event: GestureResponderEvent) => {
        measure();
        Object.assign(hand, grip(event), { way: 0, aside: 0 });
      },
      onResponderMove: move,
      onResponderRelease: release,
      onResponderTerminate: release,
    },
  };
}

interface ControlProps {
  label: string;
  icon: IconName;
  disabled?: boolean;
  onPress: () => void;
}

const Control = ({ label, icon, disabled, onPress }: ControlProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.control, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={30} color="white" />
  </Pressable>
);

// The browser would scroll, select or enlarge the page under the fingers.
const FRAME = { touchAction: 'none', cursor: 'zoom-in', ...notSelectable } as object;

const DARK = 'rgba(0, 0, 0, 0.55)';

/**
 * `viewer`, `bar` and `steps` lack a vertical position here, because it depends on the safe area
 * insets known only in `Viewer`.
 */
const styles = StyleSheet.create({
  viewer: { position: 'absolute', left: 0, right: 0, backgroundColor: 'black', overflow: 'hidden' },
  middle: { alignItems: 'center', justifyContent: 'center', gap: 8 },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 8,
    paddingLeft: 16,
  },
  title: {
    flex: 1,
    fontSize: 18,
    fontWeight: 'bold',
    color: 'white',
    textShadowColor: 'black',
    textShadowRadius: 4,
  },
  steps: {
    position: 'absolute',
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderRadius: 26,
    backgroundColor: DARK,
  },
  count: { fontSize: 17, color: 'white' },
  control: {
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: DARK,
  },
});
