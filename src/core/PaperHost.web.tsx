/*
 * Shows receipts on the screen as strips of paper in an overlay. `strips` holds the papers and is
 * observed, so the overlay opens when one is added and closes when `putAway` empties the list.
 * `PaperHost` works out the room for a strip, `Strip` turns that into one letter size for the
 * whole paper, and `Line` draws each line at that size.
 */
import { observer } from 'mobx-react-lite';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import type { Paper, PaperLine } from '../platform/printing/paper';
import { strips } from '../platform/printing/strips';
import { Button } from './Button';
import { Overlay } from './Overlay';
import { useShape } from './shape';
import { shadow } from './styles';

/** What a letter of the font takes at most, for a size of 1. */
const LETTER = 0.625;
/**
 * Letters grow no further than this, however much room there is.
 */
const LARGEST = 15;
/**
 * Used twice: as the paper's side padding, and in the room that is left for its letters. The two
 * have to agree.
 */
const MARGIN = 20;

/** In a browser every receipt printer is this: the paper as it would come out, until it is put away. */
export const PaperHost = observer(function PaperHost() {
  const { width } = useShape();
  return (
    <Overlay visible={strips.papers.length > 0} onClose={strips.putAway}>
      <View style={styles.desk} role="dialog" aria-label="Impresión">
        <ScrollView contentContainerStyle={styles.papers}>
          {strips.papers.map(({ id, paper, printer }) => (
            <View key={id}>
              <Text style={styles.printer}>Impresora {printer}</Text>
              <Strip paper={paper} room={Math.min(width, 600) - 2 * MARGIN - 16} />
            </View>
          ))}
        </ScrollView>
        <Button label="Cerrar" icon="close" onPress={strips.putAway} style={styles.button} />
      </View>
    </Overlay>
  );
});

function Strip({ paper: { columns, lines, logo }, room }: { paper: Paper; room: number }) {
  // The size at which a full line of `columns` letters just fits. On a window 360 wide the room is
  // 360 - 40 - 16 = 304: 48 columns give 304 / 30, about 10.1, while 32 would give 15.2 and are
  // held at 15.
  const size = Math.min(LARGEST, room / (columns * LETTER));
  return (
    <View style={styles.paper}>
      {logo && <Image source={{ uri: logo }} style={styles.logo} resizeMode="contain" />}
      {lines.map((line, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: printed lines never move
        <Line key={position} line={line} size={size} />
      ))}
    </View>
  );
}

function Line({ line: { text, bold, tall }, size }: { line: PaperLine; size: number }) {
  // At size 15 a line is 20 high, and a tall one 40. `scaleY` stretches the letters without taking
  // more room in the layout, so the box around them is doubled as well, or they would run into the
  // neighbouring lines.
  const height = Math.round(size * 1.3);
  const letters = { fontSize: size, lineHeight: height, transform: [{ scaleY: tall ? 2 : 1 }] };
  // No-break spaces keep their full width and offer no place to wrap, so columns set with spaces
  // stay in line.
  return (
    <View style={[styles.line, { height: tall ? height * 2 : height }]}>
      <Text style={[styles.text, letters, bold && styles.bold]}>{text.replaceAll(' ', '\u00a0')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  desk: { maxWidth: '100%', maxHeight: '100%', paddingVertical: 12, gap: 12 },
  papers: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 16, paddingHorizontal: 8 },
  printer: {
    alignSelf: 'center',
    marginBottom: 8,
    paddingVertical: 4,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: '#333',
    color: 'white',
    fontSize: 14,
  },
  paper: { backgroundColor: '#fffef8', paddingHorizontal: MARGIN, paddingVertical: 24, ...shadow },
  logo: { height: 90, marginBottom: 10, filter: 'grayscale(1)' },
  line: { justifyContent: 'center' },
  text: { fontFamily: "'DejaVu Sans Mono', Menlo, Consolas, monospace", color: '#222' },
  bold: { fontWeight: 'bold' },
  button: { alignSelf: 'center', minWidth: 200 },
});
