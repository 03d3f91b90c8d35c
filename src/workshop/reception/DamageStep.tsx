/*
 * Shows the picture of the damages that the order already has, or a canvas to mark them on.
 * DrawnPicture decides which: its earlier address is empty as soon as a new drawing may take the
 * place of the old one. The canvas draws on the page's Drawing, over the outline of a body chosen
 * from a strip of tiles. Its size is worked out from the room that the layout reports.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { FlatList, Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import Svg from 'react-native-svg';
import { UploadPaths } from '../../api/paths';
import { pictureAddress } from '../../core/installation';
import type { Drawing } from '../../platform/drawing';
import { Button } from '../../ui/Button';
import { DrawingPad, DrawingTool } from '../../ui/DrawingPad';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { BODIES } from './bodies';
import { outlineOf, Shapes } from './bodyOutline';
import { SHEET, sideOf } from './bodyShapes';
import type { DrawnPicture } from './DrawnPicture';

/** Of an outline to choose: its side alone is told apart at a glance. */
const TILE = { width: 150, height: 100, ground: 92 };

/**
 * Built once when the module loads, so each underlay stays the same value for the === that marks
 * the chosen tile. The position makes the names unique, as the list uses them for keys: two bodies
 * called alike at the start become "… 1" and "… 2".
 */
const OUTLINES = BODIES.map((body, position) => ({
  name: `${body.name} ${position + 1}`,
  side: sideOf(body, TILE.width, TILE.ground),
  underlay: outlineOf(body),
}));

const NOTICE = 'Marque las partes dañadas';

/** What was marked before, or the outline of a vehicle, on which its damages are marked with a finger. */
export const DamageStep = observer(function DamageStep({ page }: { page: DrawnPicture }) {
  // drawAnew can be taken off the page because DrawnPicture binds its methods. Its answer is not
  // needed here: a yes empties earlier, which brings the canvas, and a no leaves the picture in
  // sight.
  const { earlier, drawing, drawAnew } = page;
  return earlier ? <Marked picture={earlier} onAnew={() => void drawAnew()} /> : <Canvas drawing={drawing} />;
});

const Marked = ({ picture, onAnew }: { picture: string; onAnew: () => void }) => (
  <ScrollView contentContainerStyle={styles.page}>
    <View style={[CommonStyles.card, styles.marked]}>
      <View style={styles.head}>
        <Text style={CommonStyles.textBold}>Partes Dañadas</Text>
        <Button label="Marcar de nuevo" icon="pencil" kind="outline" onPress={onAnew} style={styles.anew} />
      </View>
      <Image
        source={{ uri: pictureAddress(UploadPaths.KORVESSA_STRAIGHTENING_PAINTING, picture) }}
        resizeMode="contain"
        accessibilityLabel="Partes Dañadas"
        style={styles.picture}
      />
    </View>
  </ScrollView>
);

const Canvas = observer(function Canvas({ drawing }: { drawing: Drawing }) {
  const { wide, width } = useShape();
  // Zero until the first layout. The pad waits for that, since its height cannot be worked out
  // before.
  const [room, setRoom] = useState(0);
  const [choosing, setChoosing] = useState(false);
  // Only a drawing without an outline gets the first one. The Drawing belongs to the page and
  // outlives this component, so an outline chosen earlier is kept on return.
  useEffect(() => {
    if (!drawing.underlay) drawing.setUnderlay(OUTLINES[0].underlay);
  }, [drawing]);
  const across = SHEET.width / SHEET.height;
  const fits = room - 2 * MARGIN - (wide ? 0 : BARS);
  // The height that fits, but at least LEAST, and never more than the width allows; the width has
  // the last word, so the result can be below LEAST. Were the sheet twice as wide as high, a wide
  // screen of 1000 with a room of 700 would give 676 by height and (1000 - 24 - 56) / 2 = 460 by
  // width, so 460.
  const height = Math.min(Math.max(LEAST, fits), (width - 2 * MARGIN - (wide ? TOOLS : 0)) / across);
  // Scrolls to the strip from its onLayout, when its height already counts in the content.
  const page = useRef<ScrollView>(null);
  // It opens above or below what is in sight.
  const strip = choosing && (
    <View onLayout={() => (wide ? page.current?.scrollTo({ y: 0 }) : page.current?.scrollToEnd())}>
      <Outlines drawing={drawing} onChosen={() => setChoosing(false)} />
    </View>
  );
  return (
    <ScrollView
      ref={page}
      contentContainerStyle={styles.page}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
    >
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

/**
 * The list renders its tiles anew only when its props change. extraData passes the chosen underlay
 * on, and reading it here makes this observer follow it; without it the border would stay on the
 * old tile.
 */
const Outlines = observer(function Outlines({ drawing, onChosen }: { drawing: Drawing; onChosen: () => void }) {
  return (
    <View style={[CommonStyles.card, styles.strip]}>
      <Text style={CommonStyles.textBold}>Seleccione un estilo</Text>
      <FlatList
        horizontal
        data={OUTLINES}
        extraData={drawing.underlay}
        keyExtractor={({ name }) => name}
        contentContainerStyle={styles.tiles}
        renderItem={({ item: { name, side, underlay } }) => (
          <Pressable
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
            <Svg width="100%" height="100%" viewBox={`0 0 ${TILE.width} ${TILE.height}`}>
              <Shapes of={side} />
            </Svg>
          </Pressable>
        )}
      />
    </View>
  );
});

/**
 * Used for the page's padding and in the height of the canvas, which takes it off twice. It must
 * stand above the styles, which read it while the module loads.
 */
const MARGIN = 12;
/** The notice above the canvas with its tools, or the tools beside it. */
const BARS = 100;
/**
 * Taken off the width before the height is worked out, and added again to the width of the box
 * around the pad.
 */
const TOOLS = 56;
/** On a phone held sideways the page scrolls beside the canvas. */
const LEAST = 300;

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
  // All of it is in sight on a tablet.
  marked: { width: '100%', maxWidth: 430, alignSelf: 'center', padding: 12, gap: 12 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  anew: { flexGrow: 1 },
  picture: { width: '100%', aspectRatio: SHEET.width / SHEET.height },
  strip: { padding: 10, gap: 8 },
  tiles: { gap: 10 },
  tile: {
    width: 108,
    height: 74,
    borderWidth: 2,
    borderColor: Palette.divider,
    borderRadius: 10,
  },
});
