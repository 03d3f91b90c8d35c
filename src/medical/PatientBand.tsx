/*
 * Centres its children in front of four circles that share one base size, chosen by device, while
 * the band cuts off what hangs over its edges.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { headerColor } from '../ui/HeaderBar';
import { Palette } from '../ui/palette';
import { useShape } from '../ui/shape';

/** Rings and a disc behind a patient's picture. */
export function PatientBand({ children }: { children: ReactNode }) {
  const { tablet, low } = useShape();
  const size = tablet ? 150 : 100;
  // The border is a fifth of the circle's own width: on a tablet ring(0.35) is 52.5 wide with a
  // border of 10.5. The radius stays at the full size, which is more than half the width for
  // scales up to 1, so the shape remains round.
  const ring = (scale: number) => ({
    width: size * scale,
    height: size * scale,
    borderRadius: size,
    borderWidth: size * scale * 0.2,
  });
  return (
    <View style={[styles.band, { paddingVertical: low ? 10 : 20 }]}>
      <View style={[styles.figure, ring(1), { left: -size * 0.3, top: -size * 0.3 }]} />
      <View style={[styles.figure, ring(0.35), { left: '18%', top: '55%' }]} />
      <View style={[styles.figure, ring(0.75), { right: '14%', bottom: -size * 0.3 }]} />
      <View style={[styles.figure, styles.disc, ring(0.7), { right: -size * 0.25, top: '15%' }]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  band: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden', backgroundColor: headerColor },
  figure: { position: 'absolute', borderColor: Palette.secondary, opacity: 0.45, pointerEvents: 'none' },
  disc: { backgroundColor: Palette.secondary },
});
