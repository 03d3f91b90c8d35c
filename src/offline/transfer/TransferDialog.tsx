import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Overlay } from '../../ui/Overlay';
import { Portal } from '../../ui/Portal';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { Transfer } from './Transfer';

/** Covers the screen while data is on its way, and tells how far it is. Put it anywhere in the screen. */
export const TransferDialog = ({ transfer }: { transfer: Transfer }) => (
  <Portal>
    <Covering transfer={transfer} />
  </Portal>
);

const Covering = observer(function Covering({ transfer }: { transfer: Transfer }) {
  const { wide } = useShape();
  return (
    <Overlay visible={transfer.running}>
      <View style={[CommonStyles.card, styles.box, wide && styles.wide]} role="alert" aria-label={transfer.title}>
        <Text style={styles.title}>{transfer.title}</Text>
        <Progress transfer={transfer} />
        <Text style={CommonStyles.text}>Espera por favor...</Text>
      </View>
    </Overlay>
  );
});

const SIDE = 120;
const WIDTH = 10;
const RADIUS = (SIDE - WIDTH) / 2;
const ROUND = 2 * Math.PI * RADIUS;

const Progress = observer(function Progress({ transfer }: { transfer: Transfer }) {
  const percent = Math.min(100, Math.floor(transfer.share * 100));
  const ring = { cx: SIDE / 2, cy: SIDE / 2, r: RADIUS, fill: 'none', strokeWidth: WIDTH };
  return (
    <View style={styles.progress} role="progressbar" aria-valuenow={percent} aria-valuemin={0} aria-valuemax={100}>
      <Svg width={SIDE} height={SIDE} aria-hidden>
        <Circle {...ring} stroke="#e3e6e8" />
        <Circle
          {...ring}
          stroke={Palette.main}
          strokeLinecap="round"
          strokeDasharray={`${(ROUND * Math.max(1, percent)) / 100} ${ROUND}`}
          transform={`rotate(-90 ${SIDE / 2} ${SIDE / 2})`}
        />
      </Svg>
      <Text style={styles.percent}>{percent}%</Text>
    </View>
  );
});

const styles = StyleSheet.create({
  box: { width: '92%', maxWidth: 440, padding: 20, gap: 16, alignItems: 'center' },
  wide: { width: 400 },
  title: { fontSize: 20, fontWeight: 'bold', textAlign: 'center', color: Palette.primary_text },
  progress: { alignItems: 'center', justifyContent: 'center' },
  percent: { position: 'absolute', fontSize: 24, fontWeight: 'bold', color: Ink.soft },
});
