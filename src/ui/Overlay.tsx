import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useBackButton } from '../platform/backButton';
import { useCovering } from '../platform/covering';
import { toast } from '../platform/dialogs';
import { useWindow } from '../platform/useWindow';
import { useNativeDriver } from './animation';
import { Button } from './Button';
import { Guard } from './Guard';
import { KeyboardRoom } from './KeyboardRoom';
import { CommonStyles, notSelectable } from './styles';

type Side = 'center' | 'left' | 'right' | 'bottom';

interface Props {
  visible: boolean;
  /** Where the content comes from and stays; in the centre it keeps clear of the device's own bars. */
  side?: Side;
  /** The device's back button, and a tap outside when `closesOutside`. */
  onClose?: () => void;
  closesOutside?: boolean;
  /**
   * Milliseconds until it can be seen. It takes the taps from the first moment, and the shade of a window that it follows:
   * what lies below would flash up.
   */
  delay?: number;
  children: ReactNode;
}

const OPENING = 160;

/** When the latest window began to close. */
let closing = Number.NEGATIVE_INFINITY;

/**
 * Lays its content over everything drawn before it in the same parent: put it last in a screen.
 * While it fades out it keeps showing what it showed, so a caller may clear its data at once.
 */
export function Overlay({ visible, children, ...props }: Props) {
  const shown = useRef<ReactNode>(null);
  const [mounted, setMounted] = useState(visible);
  if (visible) shown.current = children;
  if (visible && !mounted) setMounted(true);
  if (!mounted) return null;
  return (
    <Layer {...props} open={visible} onGone={() => setMounted(false)}>
      {shown.current}
    </Layer>
  );
}

interface LayerProps extends Omit<Props, 'visible'> {
  open: boolean;
  onGone: () => void;
}

function Layer({ open, side = 'center', onClose, closesOutside = false, delay = 0, onGone, children }: LayerProps) {
  const { top, bottom } = useSafeAreaInsets();
  const centred = side === 'center';
  const shade = useRef(new Animated.Value(0)).current;
  const progress = useRef(new Animated.Value(0)).current;
  const follows = useRef(false);
  const [still, setStill] = useState(false);
  const layer = useRef<View>(null);
  // A waiting box has nothing to press.
  useCovering(layer, open, delay === 0);
  const [since] = useState(() => performance.now());
  const gone = useRef(onGone);
  gone.current = onGone;
  useBackButton(() => {
    if (open) onClose?.();
    return true;
  });
  useLayoutEffect(() => {
    if (!open || delay > 0) return;
    return () => {
      closing = performance.now();
    };
  }, [open, delay]);
  useEffect(() => {
    const now = performance.now();
    follows.current ||= now - closing < delay;
    // Of several short waits the later ones go on with the time of the first.
    const rest = open ? Math.max(0, since + delay - now) : 0;
    const fade = (value: Animated.Value, after: number) =>
      Animated.timing(value, { toValue: open ? 1 : 0, duration: OPENING, delay: after, useNativeDriver });
    const animation = Animated.parallel([fade(shade, follows.current ? 0 : rest), fade(progress, rest)]);
    setStill(false);
    animation.start(({ finished }) => {
      if (!finished) return;
      if (open) setStill(true);
      else gone.current();
    });
    return () => animation.stop();
  }, [open, shade, progress, since, delay]);
  // What was noted of the screen below would lie over the window, and ends with it.
  useEffect(() => {
    if (!open) return;
    toast.leave();
    return toast.leave;
  }, [open]);
  // Questions and waiting boxes, which nobody can close, are known to whoever put them there.
  useWindow(open && onClose !== undefined);
  return (
    <Animated.View
      ref={layer}
      style={[StyleSheet.absoluteFill, styles.shade, { opacity: shade }, !open && notSelectable]}
      // While it fades in or out it swallows taps: the second one of a double tap must neither choose something in it,
      // nor close it, nor reach what lies below.
      pointerEvents={open && still ? 'auto' : 'box-only'}
      accessibilityViewIsModal
      aria-modal
    >
      <Pressable
        style={[StyleSheet.absoluteFill, notSelectable]}
        onPress={closesOutside ? onClose : undefined}
        accessible={false}
        tabIndex={-1}
        aria-hidden
      />
      <KeyboardRoom style={[styles.frame, PLACES[side], centred && { paddingTop: top }]} foot={centred ? bottom : 0}>
        <Animated.View
          style={[
            styles.content,
            centred && styles.centred,
            (side === 'left' || side === 'right') && styles.tall,
            { transform: slide(progress, side) },
            delay > 0 && { opacity: progress },
          ]}
          // In a browser the parts of it would take taps again that the layer has swallowed.
          pointerEvents={open && still ? 'box-none' : 'none'}
        >
          <Guard frame={(message) => <Broken onClose={onClose}>{message}</Broken>}>{children}</Guard>
        </Animated.View>
      </KeyboardRoom>
    </Animated.View>
  );
}

/** What could not be drawn leaves the screen below as it was. */
export const Broken = ({ onClose, children }: Pick<Props, 'onClose' | 'children'>) => (
  <View style={[CommonStyles.card, styles.broken]} role="alertdialog">
    {children}
    {onClose && <Button label="Cerrar" onPress={onClose} />}
  </View>
);

function slide(progress: Animated.Value, side: Side) {
  const from = { center: 16, bottom: 60, left: -60, right: 60 }[side];
  const distance = progress.interpolate({ inputRange: [0, 1], outputRange: [from, 0] });
  return side === 'left' || side === 'right' ? [{ translateX: distance }] : [{ translateY: distance }];
}

const PLACES = StyleSheet.create({
  center: { alignItems: 'center', justifyContent: 'center' },
  left: { alignItems: 'flex-start', justifyContent: 'flex-start' },
  right: { alignItems: 'flex-end', justifyContent: 'flex-start' },
  bottom: { alignItems: 'stretch', justifyContent: 'flex-end' },
});

const styles = StyleSheet.create({
  shade: { backgroundColor: 'rgba(0, 0, 0, 0.5)', zIndex: 10 },
  frame: { flex: 1 },
  content: { maxWidth: '100%', maxHeight: '100%' },
  tall: { height: '100%' },
  broken: { marginVertical: 'auto', marginHorizontal: 16, padding: 16, alignSelf: 'center' },
  centred: { width: '100%', height: '100%', alignItems: 'center', justifyContent: 'center' },
});
