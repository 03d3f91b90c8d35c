/*
 * Lays a dialog over the app for the papers held in `strips.papers`, each under the name of its
 * printer. It keeps no open flag of its own: the overlay shows while that list has entries, and
 * both ways of closing it call `strips.putAway`.
 */
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { strips } from '../platform/printing/strips';
import { Button } from '../ui/Button';
import { Overlay } from '../ui/Overlay';
import { PaperView } from '../ui/PaperView';

/** Of a letter, on the screen. */
const LETTER = 9;
/**
 * Added once to the width, whatever the number of columns: a paper of 42 columns is drawn 42 * 9 +
 * 36 = 414 wide.
 */
const MARGINS = 36;

/** In a browser every receipt printer is this: the paper as it would come out, until it is put away. */
export const PaperHost = observer(function PaperHost() {
  return (
    <Overlay visible={strips.papers.length > 0} onClose={strips.putAway}>
      <View style={styles.desk} role="dialog" aria-label="Impresión">
        <ScrollView contentContainerStyle={styles.papers}>
          {strips.papers.map(({ id, paper, printer }) => (
            <View key={id} style={styles.strip}>
              <Text style={styles.printer}>Impresora {printer}</Text>
              <PaperView paper={paper} style={{ width: paper.columns * LETTER + MARGINS }} />
            </View>
          ))}
        </ScrollView>
        <Button label="Cerrar" icon="close" onPress={strips.putAway} style={styles.button} />
      </View>
    </Overlay>
  );
});

/**
 * On a narrow window the strips wrap into further rows and the `ScrollView` scrolls them, while
 * "Cerrar" stays outside it and in sight.
 */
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
  button: { alignSelf: 'center', minWidth: 200 },
});
