/*
 * A box for signing, with a column of three tools beside the canvas. Tools and canvas work on the
 * one Signature that the parent passes in, and the pad keeps no state of its own.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { SignatureCanvas } from '../platform/SignatureCanvas';
import type { Signature } from '../platform/signature';
import { Icon, type IconName } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles } from './styles';

interface Props {
  /**
   * Its toggleEraser, undo and clear are handed to the buttons as bare functions, so they have to
   * work without being called on the object.
   */
  signature: Signature;
  /**
   * The three tools share it equally: 150 less the borders leaves 49 points for each.
   */
  height?: number;
}

/** Where a customer signs, with the pen or eraser, undo and clear at its left. */
export const SignaturePad = observer(function SignaturePad({ signature, height = 150 }: Props) {
  // Read during render, so that the observer can redraw the first tool when it changes. That tool
  // shows what a press switches to, not what is in hand.
  const { eraser } = signature;
  return (
    <View style={[styles.pad, { height }]}>
      <View style={styles.tools}>
        <Tool
          label={eraser ? 'Lápiz' : 'Borrador'}
          icon={eraser ? 'pencil' : 'eraser'}
          onPress={signature.toggleEraser}
        />
        <Tool label="Deshacer" icon="undo" onPress={signature.undo} />
        <Tool label="Borrar firma" icon="close" color={Palette.danger} onPress={signature.clear} />
      </View>
      <View style={CommonStyles.fill}>
        <Text style={styles.hint}>Firma del cliente</Text>
        <SignatureCanvas signature={signature} />
      </View>
    </View>
  );
});

interface ToolProps {
  label: string;
  icon: IconName;
  color?: string;
  onPress: () => void;
}

/**
 * The label is only spoken; on screen the icon stands alone.
 */
const Tool = ({ label, icon, color = Ink.soft, onPress }: ToolProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.tool, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={26} color={color} />
  </Pressable>
);

/**
 * The hint is placed absolutely and so takes no height from the canvas.
 */
const styles = StyleSheet.create({
  pad: {
    flexDirection: 'row',
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
    backgroundColor: 'white',
    overflow: 'hidden',
  },
  tools: { width: 52, borderRightWidth: 1, borderColor: Palette.divider },
  tool: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  hint: { position: 'absolute', top: 6, left: 10, fontSize: 15, color: Ink.faint },
});
