/*
 * Explains the offline mode in three pages inside an overlay, and starts the download from the
 * last one. The page number lives in the Opening, not here: the card and its buttons both read it,
 * and the buttons change it through turn, which redraws both. Closing the overlay leaves the
 * Opening altogether instead of only hiding the pages.
 */
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '../../ui/Button';
import { Icon, type IconName } from '../../ui/Icon';
import { Overlay } from '../../ui/Overlay';
import { Ink, Palette } from '../../ui/palette';
import { StepBar } from '../../ui/StepBar';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { Opening } from './Opening';

/**
 * One page of the tutorial; its name appears in the step bar, its heading on the card and as the
 * label of the dialog.
 */
interface Step {
  name: string;
  icon: IconName;
  heading: string;
  /** The middle part is bold. */
  text: readonly [before: string, bold: string, after: string];
}

/**
 * The order here is the order of the pages, since opening.step is used directly as an index. A
 * page that is added or removed moves the 'Descargar' button along, because the last page is
 * worked out from the length.
 */
const STEPS: Step[] = [
  {
    name: 'Introducción',
    icon: 'wifi-off',
    heading: 'Modo de facturación sin conexión',
    text: [
      '(Facturación offline)\n\n',
      '',
      'Este módulo te permitirá facturar sin necesidad de una conexión a internet',
    ],
  },
  {
    name: 'Descargar datos',
    icon: 'cloud-download-outline',
    heading: 'Descargar información',
    text: [
      'Se debe de tener una conexión a internet para realizar este paso ',
      '(solo se realizara una vez)',
      ' una vez finalizada la descargar podra usar este modulo sin conexión a internet sin ningun problema.',
    ],
  },
  {
    name: 'Sincronización',
    icon: 'cloud-sync-outline',
    heading: 'Sincronización de ventas',
    text: [
      'Una vez realizado las facturas estas se deben de sincronizar con los servidores ',
      '(se necesita conexión a internet)',
      ' de esta manera se actualicen los datos para facturar con conexión',
    ],
  },
];

/** What selling without a connection is about, before the first download. */
export const Tutorial = observer(function Tutorial({ opening }: { opening: Opening }) {
  const { wide } = useShape();
  // There is no fallback for a missing page, so step has to stay between 0 and STEPS.length - 1.
  const {
    icon,
    heading,
    text: [before, bold, after],
  } = STEPS[opening.step];
  return (
    <Overlay visible onClose={opening.leave}>
      <View style={[CommonStyles.card, styles.card, wide && styles.wide]} role="dialog" aria-label={heading}>
        <View style={styles.steps}>
          <StepBar steps={STEPS.map(({ name }) => name)} at={opening.step} />
        </View>
        <ScrollView contentContainerStyle={styles.body} style={styles.scroll}>
          <Icon name={icon} size={88} color={Palette.main} />
          <Text style={styles.heading}>{heading}</Text>
          <Text style={styles.text}>
            {before}
            <Text style={styles.bold}>{bold}</Text>
            {after}
          </Text>
        </ScrollView>
        <Buttons opening={opening} />
      </View>
    </Overlay>
  );
});

/**
 * Keeps step within the pages: on page 0 the left button leaves instead of turning to -1, and on
 * page 2 the right one downloads instead of turning to 3.
 */
const Buttons = observer(function Buttons({ opening }: { opening: Opening }) {
  const last = opening.step === STEPS.length - 1;
  return (
    <View style={styles.buttons}>
      <Button
        kind="outline"
        color={Ink.faint}
        label={opening.step === 0 ? 'Salir' : 'Anterior'}
        onPress={opening.step === 0 ? opening.leave : () => opening.turn(-1)}
        style={styles.button}
      />
      <Button
        label={last ? 'Descargar' : 'Siguiente'}
        onPress={last ? () => void opening.download() : () => opening.turn(1)}
        style={styles.button}
      />
    </View>
  );
});

/**
 * The steps' margin of -16 cancels the card's padding of 16. The scroll area does not grow but may
 * shrink, so a long text scrolls once the card reaches 94% of the height, and the buttons stay in
 * view.
 */
const styles = StyleSheet.create({
  card: { width: '94%', maxWidth: 500, maxHeight: '94%', padding: 16, gap: 12 },
  wide: { width: 500 },
  // On the smallest phones their names need all of its width.
  steps: { marginHorizontal: -16 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  body: { alignItems: 'center', gap: 12, paddingVertical: 12, minHeight: 280, justifyContent: 'center' },
  heading: { fontSize: 21, fontWeight: 'bold', textAlign: 'center' },
  text: { fontSize: 17, textAlign: 'center', color: Ink.soft },
  bold: { fontWeight: 'bold' },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1, paddingHorizontal: 8 },
});
