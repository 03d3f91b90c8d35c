/*
 * Frames a drawing canvas with a strip of tools, either at its left or above it. The strip and the
 * canvas work on the same drawing object: the buttons call its methods, and the canvas gets the
 * object itself. The pad keeps no state of its own and redraws when observed parts of the drawing,
 * such as its eraser mode, change.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { DrawingCanvas } from '../platform/DrawingCanvas';
import type { Drawing } from '../platform/drawing';
import { Icon, type IconName } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles } from './styles';

interface Props {
  drawing: Drawing;
  /** Tells what the canvas is for; it stands in its corner, unless a picture lies there. */
  hint: string;
  /**
   * The room for the canvas, without the tools: with them on top the default of 150 makes a pad
   * 200 high, at the left it stays 150.
   */
  height?: number;
  /** Where the tools stand. */
  tools?: 'left' | 'top';
  /** More tools. */
  children?: ReactNode;
}

/** A canvas for the finger, with pen or eraser, undo and clear beside it. */
export const DrawingPad = observer(function DrawingPad({
  drawing,
  hint,
  height = 150,
  tools = 'left',
  children,
}: Props) {
  // The first tool shows what a tap switches to, not what is in hand: while erasing it offers the
  // pencil. The methods are passed as bare functions, so they must not depend on being called on
  // `drawing`.
  const { eraser } = drawing;
  const beside = tools === 'left';
  return (
    <View style={[styles.pad, beside ? { height, flexDirection: 'row' } : { height: height + BAR }]}>
      <View style={[styles.tools, beside ? styles.beside : styles.above]}>
        <DrawingTool
          label={eraser ? 'Lápiz' : 'Borrador'}
          icon={eraser ? 'pencil' : 'eraser'}
          onPress={drawing.toggleEraser}
        />
        <DrawingTool label="Deshacer" icon="undo" onPress={drawing.undo} />
        <DrawingTool label="Borrar todo" icon="close" color={Palette.danger} onPress={drawing.clear} />
        {children}
      </View>
      <View style={CommonStyles.fill}>
        {!drawing.underlay && <Text style={styles.hint}>{hint}</Text>}
        <DrawingCanvas drawing={drawing} label={hint} />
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
 * Exported so that callers can add matching tools as the pad's children. Each one has `flex: 1`
 * and takes an equal share of the strip, so more tools make every button smaller.
 */
export const DrawingTool = ({ label, icon, color = Ink.soft, onPress }: ToolProps) => (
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
 * Used both for the strip's height and for what is added to the pad, so that tools on top take
 * nothing from the canvas. It must stand before the styles, which read it as soon as the module
 * loads.
 */
const BAR = 50;

const styles = StyleSheet.create({
  pad: {
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
    backgroundColor: 'white',
    overflow: 'hidden',
  },
  tools: { borderColor: Palette.divider },
  beside: { width: 52, borderRightWidth: 1 },
  above: { height: BAR, flexDirection: 'row', borderBottomWidth: 1 },
  tool: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  hint: { position: 'absolute', top: 6, left: 10, fontSize: 15, color: Ink.faint },
});
