import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { notSelectable } from './styles';

/** The second tap of a double tap comes within this time. */
const DOUBLE_TAP = 250;

let raise = (_time: number): void => undefined;

/** Called at every change of scene. Where a wrong tap costs money, it stays for a slow double tap too. */
export const raiseShield = (time = DOUBLE_TAP): void => raise(time);

/** Takes the second tap of a double tap, which would hit whatever the new scene has under the finger. */
export function TapShield() {
  const [raised, setRaised] = useState<{ time: number }>();
  useEffect(() => {
    raise = (time) => setRaised({ time });
  }, []);
  useEffect(() => {
    if (!raised) return;
    let end: ReturnType<typeof setTimeout>;
    // Counted from when the new scene is painted: a slow device hands over the taps of the meantime only then.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => {
        end = setTimeout(() => setRaised(undefined), raised.time);
      });
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(end);
    };
  }, [raised]);
  return raised && <View style={[StyleSheet.absoluteFill, notSelectable]} aria-hidden />;
}
