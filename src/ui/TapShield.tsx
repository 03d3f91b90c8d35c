import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { notSelectable } from './styles';

/** The second tap of a double tap comes within this time. */
const DOUBLE_TAP = 250;

let raise = (): void => undefined;

/** Called at every change of scene. */
export const raiseShield = (): void => raise();

/** Takes the second tap of a double tap, which would hit whatever the new scene has under the finger. */
export function TapShield() {
  const [raised, setRaised] = useState(0);
  useEffect(() => {
    raise = () => setRaised((times) => times + 1);
  }, []);
  useEffect(() => {
    if (!raised) return;
    const end = setTimeout(() => setRaised(0), DOUBLE_TAP);
    return () => clearTimeout(end);
  }, [raised]);
  return raised > 0 && <View style={[StyleSheet.absoluteFill, notSelectable]} aria-hidden />;
}
