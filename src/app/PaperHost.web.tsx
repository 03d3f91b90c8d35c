import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { Paper, PaperLine } from '../platform/printing/paper';
import { strips } from '../platform/printing/strips';
import { Button } from '../ui/Button';
import { Overlay } from '../ui/Overlay';
import { shadow } from '../ui/styles';

// In a printer's dots.
const LETTER = 12;
const LINE = 30;
const TALL_LINE = 48;
const LOGO = 200;

/** In a browser every receipt printer is this: the paper as it would come out, until it is put away. */
export const PaperHost = observer(function PaperHost() {
  return (
    <Overlay visible={strips.papers.length > 0} onClose={strips.putAway}>
      <View style={styles.desk} role="dialog" aria-label="Impresión">
        <ScrollView contentContainerStyle={styles.papers}>
          {strips.papers.map(({ id, paper, printer }) => (
            <View key={id} style={styles.strip}>
              <Text style={styles.printer}>Impresora {printer}</Text>
              <Strip paper={paper} />
            </View>
          ))}
        </ScrollView>
        <Button label="Cerrar" icon="close" onPress={strips.putAway} style={styles.button} />
      </View>
    </Overlay>
  );
});

/** Drawn letter by letter as the printer does it, so that nothing hangs on the browser's fonts. */
function Strip({ paper: { columns, lines, logo } }: { paper: Paper }) {
  const width = columns * LETTER;
  let height = logo ? LOGO + LINE : 0;
  const rows = lines.map((line) => {
    height += line.tall ? TALL_LINE : LINE;
    return <Line key={height} line={line} bottom={height} />;
  });
  return (
    <View style={styles.paper}>
      <svg
        viewBox={`0 0 ${width} ${height}`}
        style={{ ...PRINT, width: width * 0.75 }}
        role="img"
        aria-label={lines.map(({ text }) => text).join('\n')}
      >
        {logo && <image href={logo} x={width * 0.2} width={width * 0.6} height={LOGO} />}
        {rows}
      </svg>
    </View>
  );
}

function Line({ line: { text, bold, tall }, bottom }: { line: PaperLine; bottom: number }) {
  let column = 0;
  const place = (letter: string) => {
    const left = column * LETTER;
    column += letter < '\u2e80' ? 1 : 2;
    return left;
  };
  return (
    <g fontWeight={bold ? 'bold' : 'normal'}>
      {text.match(/₡|[^₡]+/g)?.map((piece) => (
        <text
          key={column}
          x={Array.from(piece, place).join(' ')}
          // The colón sign is a picture, which has one height.
          transform={`translate(0 ${bottom - 8}) scale(1 ${tall && piece !== '₡' ? 2 : 1})`}
        >
          {piece.replaceAll(' ', '\u00a0')}
        </text>
      ))}
    </g>
  );
}

const PRINT = {
  maxWidth: '100%',
  font: "20px 'DejaVu Sans Mono', Menlo, Consolas, monospace",
  fill: '#222',
  filter: 'grayscale(1)',
};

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
  strip: { maxWidth: '100%' },
  paper: { backgroundColor: '#fffef8', paddingHorizontal: 18, paddingVertical: 24, ...shadow },
  button: { alignSelf: 'center', minWidth: 200 },
});
