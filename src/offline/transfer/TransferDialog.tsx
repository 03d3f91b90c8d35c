/*
 * Shows a running transfer as a card above the screen. The exported part only opens the portal;
 * the observers inside it read the transfer, so opening, closing and progress reach the screen
 * without new props from the parent.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Overlay } from '../../ui/Overlay';
import { Portal } from '../../ui/Portal';
import { ProgressRing } from '../../ui/ProgressRing';
import { Palette } from '../../ui/palette';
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
  const { title, note } = transfer;
  return (
    <Overlay visible={transfer.running}>
      <View style={[CommonStyles.card, styles.box, wide && styles.wide]} role="alert" aria-label={title}>
        <Text style={styles.title}>{title}</Text>
        <Progress transfer={transfer} />
        <Text style={CommonStyles.text}>{note}</Text>
      </View>
    </Overlay>
  );
});

/**
 * Reads the share in an observer of its own: a step that tells its progress often then redraws the
 * ring and not the card with its texts.
 */
const Progress = observer(function Progress({ transfer }: { transfer: Transfer }) {
  return <ProgressRing share={transfer.share} />;
});

/**
 * In a parent 360 wide the box takes 92%, about 331; `wide` comes later in the style list and sets
 * 400 instead.
 */
const styles = StyleSheet.create({
  box: { width: '92%', maxWidth: 440, padding: 20, gap: 16, alignItems: 'center' },
  wide: { width: 400 },
  title: { fontSize: 20, fontWeight: 'bold', textAlign: 'center', color: Palette.primary_text },
});
