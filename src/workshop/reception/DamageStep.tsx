import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import Svg from 'react-native-svg';
import type { Drawing } from '../../platform/drawing';
import { DrawingPad, DrawingTool } from '../../ui/DrawingPad';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { BODIES } from './bodies';
import { outlineOf } from './bodyOutline';
import { SHEET } from './bodyShapes';
import type { DrawnPicture } from './DrawnPicture';

const OUTLINES = BODIES.map((body, position) => ({ name: `${body.name} ${position + 1}`, underlay: outlineOf(body) }));

const NOTICE = 'Marque las partes dañadas';

/** The outline of a vehicle, on which its damages are marked with a finger. */
export const DamageStep = observer(function DamageStep({ page: { drawing } }: { page: DrawnPicture }) {
  const { wide, width } = useShape();
  const [room, setRoom] = useState(0);
  const [choosing, setChoosing] = useState(false);
  useEffect(() => {
    if (!drawing.underlay) drawing.setUnderlay(OUTLINES[0].underlay);
  }, [drawing]);
  const across = SHEET.width / SHEET.height;
  const fits = wide ? room - 2 * MARGIN : Math.min(room - BARS - 2 * MARGIN, (width - 2 * MARGIN) / across);
  const height = Math.max(LEAST, fits);
  const strip = choosing && <Outlines drawing={drawing} onChosen={() => setChoosing(false)} />;
  return (
    <ScrollView contentContainerStyle={styles.page} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}>
      {wide ? strip : <Text style={styles.notice}>{NOTICE}</Text>}
      {room > 0 && (
        // Beside the outline there is nothing to draw on.
        <View style={wide && { width: height * across + TOOLS, alignSelf: 'center' }}>
          <DrawingPad drawing={drawing} hint={NOTICE} height={height} tools={wide ? 'left' : 'top'}>
            <DrawingTool label="Seleccione un estilo" icon="image-multiple" onPress={() => setChoosing(!choosing)} />
          </DrawingPad>
        </View>
      )}
      {!wide && strip}
    </ScrollView>
  );
});

const Outlines = observer(function Outlines({ drawing, onChosen }: { drawing: Drawing; onChosen: () => void }) {
  return (
    <View style={[CommonStyles.card, styles.strip]}>
      <Text style={CommonStyles.textBold}>Seleccione un estilo</Text>
      <ScrollView horizontal contentContainerStyle={styles.tiles}>
        {OUTLINES.map(({ name, underlay }) => (
          <Pressable
            key={name}
            accessibilityRole="button"
            accessibilityLabel={name}
            onPress={() => {
              drawing.setUnderlay(underlay);
              onChosen();
            }}
            style={({ pressed }) => [
              styles.tile,
              underlay === drawing.underlay && { borderColor: Palette.main },
              pressed && CommonStyles.pressed,
            ]}
          >
            <Svg width={92} height={92} viewBox={`0 0 ${SHEET.width} ${SHEET.height}`}>
              {underlay.shapes}
            </Svg>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
});

const MARGIN = 12;
/** The notice above the canvas with its tools, or the tools beside it. */
const BARS = 100;
const TOOLS = 56;
/** On a phone held sideways the page scrolls beside the canvas. */
const LEAST = 240;

const styles = StyleSheet.create({
  page: { padding: MARGIN, gap: MARGIN },
  notice: {
    padding: 8,
    borderRadius: 10,
    fontSize: 16,
    textAlign: 'center',
    color: Ink.soft,
    backgroundColor: Palette.alert_warning,
  },
  strip: { padding: 12, gap: 10 },
  tiles: { gap: 10 },
  tile: {
    width: 100,
    height: 100,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: Palette.divider,
    borderRadius: 10,
  },
});
