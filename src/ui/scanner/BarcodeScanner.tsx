/*
 * Draws the camera with its tools and lets a `BarcodeReader` decide what is seen. The camera
 * reports codes, readiness and troubles to the reader; the reader's observable state then chooses
 * between spinner, aiming window and trouble text, and lights the torch button. Codes reach the
 * host only through the reader, which drops repeats and those that come while the host doesn't
 * listen. A retry raises `attempt`, which is the camera's key, so React throws the old camera away
 * and mounts a new one.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { ScannerCamera } from '../../platform/scanner';
import { useNativeDriver } from '../animation';
import { Button } from '../Button';
import { Icon, type IconName } from '../Icon';
import { Palette } from '../palette';
import { CommonStyles } from '../styles';
import { BarcodeReader } from './BarcodeReader';

interface Props {
  /** Inside the sale screen, whose own edges frame it. */
  pos?: boolean;
  /**
   * Gets the code in its stored form, not always as printed: '0012345678905' arrives as
   * '012345678905'.
   */
  onBarCodeRead: (code: string) => void;
  /** Whether it takes codes now. */
  hears?: () => boolean;
  /** "Cerrar": the host takes the scanner away. */
  close: () => void;
}

/** Fills its parent with the camera and hands over each barcode that it reads. */
export const BarcodeScanner = observer(function BarcodeScanner({ pos = false, onBarCodeRead, hears, close }: Props) {
  // The reader is made once and keeps its first callback, so that callback looks here for the
  // host's newest one. Without this, codes would go to a function holding the state of the first
  // drawing.
  const deliver = useRef(onBarCodeRead);
  deliver.current = onBarCodeRead;
  // `hears` has no such detour: the function from the first drawing stays in use, so it must look
  // up the host's present state by itself when called.
  const [reader] = useState(() => new BarcodeReader((code) => deliver.current(code), hears));
  return (
    <View style={[styles.panel, !pos && styles.framed]}>
      <View style={styles.tools}>
        <Tool label="Cerrar" icon="close" color={Palette.danger} onPress={close} />
        <Tool
          label="Luz"
          icon={reader.flash ? 'flashlight' : 'flashlight-off'}
          color={Palette.success}
          pressed={reader.flash}
          disabled={!reader.light}
          onPress={reader.handleTourch}
        />
      </View>
      <View style={styles.camera}>
        <ScannerCamera
          key={reader.attempt}
          torch={reader.flash}
          onRead={reader.onBarCodeRead}
          onReady={reader.onReady}
          onTrouble={reader.onTrouble}
        />
        {reader.ready && <Mask />}
        {!reader.ready && !reader.trouble && <ActivityIndicator size="large" color="white" />}
        <Trouble reader={reader} />
      </View>
    </View>
  );
});

interface ToolProps {
  label: string;
  icon: IconName;
  color: string;
  /**
   * Left out for a plain button; true or false makes it a toggle for screen readers.
   */
  pressed?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/**
 * The prop `pressed` is renamed to `on`, because the style callback has a `pressed` of its own:
 * the finger being down, not the torch being lit.
 */
const Tool = ({ label, icon, color, pressed: on, disabled, onPress }: ToolProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    aria-pressed={on}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.tool, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
  >
    <View style={[styles.round, { backgroundColor: color }]}>
      <Icon name={icon} size={24} color="white" />
    </View>
    <Text style={styles.caption}>{label}</Text>
  </Pressable>
);

/**
 * Takes the whole reader and observes it itself, so a change of the text alone redraws just this
 * part. `retry` can be handed over bare because the reader binds its methods.
 */
const Trouble = observer(function Trouble({ reader }: { reader: BarcodeReader }) {
  const trouble = reader.troubleText;
  if (!trouble) return null;
  return (
    <View style={styles.trouble} role="alert">
      <Text style={styles.title}>{trouble.title}</Text>
      <Text style={styles.text}>{trouble.text}</Text>
      <Button label={trouble.action} onPress={reader.retry} />
    </View>
  );
});

/**
 * Both sizes, in the styles and in the line's path, must be the same numbers, or the line would
 * stop short of the frame or run under it.
 */
const LINE = 4;
const EDGE = 3;

/** Shows where to hold the code: a clear window in the darkened picture, with a line that runs across it. */
function Mask() {
  // Stays 0 until the first layout; the line waits at the left edge until then.
  const [width, setWidth] = useState(0);
  const run = useRef(new Animated.Value(0)).current;
  // 1.8 seconds each way, without end. The mask goes away when a trouble comes, and the clean-up
  // stops the loop that would otherwise run on.
  useEffect(() => {
    const there = Animated.timing(run, { toValue: 1, duration: 1800, useNativeDriver });
    const back = Animated.timing(run, { toValue: 0, duration: 1800, useNativeDriver });
    const loop = Animated.loop(Animated.sequence([there, back]));
    loop.start();
    return () => loop.stop();
  }, [run]);
  // The measured width includes the frame on both sides: 300 leaves 300 - 4 - 6 = 290 to travel.
  // The floor of 0 keeps the path from turning negative before the layout is known. A new width
  // changes only this mapping and doesn't start the loop again.
  const translateX = run.interpolate({ inputRange: [0, 1], outputRange: [0, Math.max(0, width - LINE - 2 * EDGE)] });
  return (
    <View style={styles.window} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} pointerEvents="none">
      <Animated.View style={[styles.line, { transform: [{ translateX }] }]} />
    </View>
  );
}

/**
 * `camera` must go on hiding its overflow: the window darkens its surroundings with a shadow 2000
 * pixels wide, which would otherwise cover the tools too.
 */
const styles = StyleSheet.create({
  panel: {
    flex: 1,
    flexDirection: 'row',
    backgroundColor: Palette.footer,
    borderColor: Palette.main,
    borderBottomWidth: 3,
  },
  framed: { borderWidth: 3 },
  tools: { width: 72, paddingTop: 8, gap: 8 },
  tool: { alignItems: 'center', justifyContent: 'center', minHeight: 66 },
  round: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  caption: { color: 'white', fontSize: 14, marginTop: 3 },
  camera: { flex: 1, overflow: 'hidden', alignItems: 'center', justifyContent: 'center', backgroundColor: 'black' },
  window: {
    width: '95%',
    height: '90%',
    borderRadius: 10,
    borderWidth: EDGE,
    borderColor: Palette.success,
    // Darkens everything around the window.
    boxShadow: '0 0 0 2000px rgba(51, 51, 51, 0.4)',
    overflow: 'hidden',
  },
  line: { width: LINE, height: '100%', backgroundColor: Palette.danger },
  trouble: { maxWidth: 340, padding: 12, gap: 8 },
  title: { color: 'white', fontSize: 18, fontWeight: 'bold', textAlign: 'center' },
  text: { color: 'white', fontSize: 16, textAlign: 'center', marginBottom: 4 },
});
