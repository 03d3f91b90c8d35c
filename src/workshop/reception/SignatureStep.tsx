/*
 * Shows the notice the client agrees to beside or above a pad for signing, and below it the
 * signature the order already has, if there is one. Strokes go into `page.drawing`, which the page
 * object owns, so this component neither stores nor sends them. A new drawing doesn't replace the
 * picture below until the order's `client_signature_photo` changes.
 */
import { observer } from 'mobx-react-lite';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import type { RepairOrder } from '../../api/workshop/records';
import { DrawingPad } from '../../ui/DrawingPad';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { DrawnPicture } from './DrawnPicture';

/** The client signs for what was agreed. */
export const SignatureStep = observer(function SignatureStep({
  order: { client_signature_photo },
  page,
}: {
  order: RepairOrder;
  page: DrawnPicture;
}) {
  const { wide, low } = useShape();
  // False on a narrow screen, which React Native skips in a style array; there the text and the
  // pad stack instead of sharing a row.
  const half = wide && CommonStyles.fill;
  // The `!!` before the photo matters: a bare empty string would be rendered outside a `Text`,
  // which React Native rejects.
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <View style={[CommonStyles.card, styles.card, wide && styles.wide]}>
        <View style={[styles.texts, half]}>
          <Text style={CommonStyles.textBold}>
            <Text style={{ color: Palette.danger }}>*</Text> Firma del cliente
          </Text>
          <Text style={styles.notice}>{NOTICE}</Text>
        </View>
        <View style={half}>
          <DrawingPad drawing={page.drawing} hint="Firme aquí" height={low ? 150 : 200} />
        </View>
      </View>
      {!!client_signature_photo && (
        <View style={[CommonStyles.card, styles.card]}>
          <Text style={CommonStyles.textBold}>Firma Actual</Text>
          <Image
            source={{ uri: client_signature_photo }}
            resizeMode="contain"
            accessibilityLabel="Firma Actual"
            style={styles.current}
          />
        </View>
      )}
    </ScrollView>
  );
});

const NOTICE =
  'Con su firma indica que se ha dado por enterado, sobre los arreglos realizados en su vehículo, son de su satisfacción.';

const styles = StyleSheet.create({
  page: { padding: 12, gap: 12 },
  card: { padding: 14, gap: 12 },
  wide: { flexDirection: 'row' },
  texts: { gap: 10 },
  notice: { padding: 10, borderRadius: 10, fontSize: 16, color: Ink.soft, backgroundColor: Palette.alert_warning },
  current: { width: '100%', height: 150 },
});
