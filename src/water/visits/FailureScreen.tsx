/*
 * Shows a reported failure in the common VisitScreen, adding its description as a fact and its
 * photos as content. The grid and the viewer share one list of photos, so a position pressed in
 * the grid means the same photo in the viewer.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import type { TradeInputs } from '../../core/inputsOfTrades';
import { pictureAddress } from '../../core/installation';
import { Icon } from '../../ui/Icon';
import { PhotoGrid } from '../../ui/PhotoGrid';
import { PhotoViewer } from '../../ui/PhotoViewer';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { VisitScreen } from './VisitScreen';

export default function FailureScreen({ item, company_id }: TradeInputs['failure']) {
  // Null means that no photo is chosen. A test for truth would not do in its place, as position 0
  // is a photo too.
  const [at, setAt] = useState<number | null>(null);
  // An item without an array of images gives an empty list, which leads to the notice below
  // instead of a failing map.
  const photos = (Array.isArray(item.images) ? item.images : []).map(({ image }) => ({
    uri: pictureAddress(UploadPaths.FAILURE, image),
  }));
  return (
    <VisitScreen
      kind="failure"
      title="Avería"
      item={item}
      company_id={company_id}
      facts={[{ label: 'Motivo', value: item.description, icon: 'pipe-leak' }]}
    >
      <View style={styles.photos}>
        <View style={styles.title}>
          <Icon name="image-multiple" size={22} color={Ink.faint} />
          <Text style={styles.label}>Fotos</Text>
        </View>
        {photos.length > 0 ? (
          <PhotoGrid photos={photos} onPress={setAt} />
        ) : (
          <View style={styles.none}>
            <Icon name="image-off-outline" size={40} color={Ink.faint} />
            <Text style={CommonStyles.text}>No hay fotos para mostrar</Text>
          </View>
        )}
      </View>
      <PhotoViewer photos={photos} at={at} onClose={() => setAt(null)} />
    </VisitScreen>
  );
}

const styles = StyleSheet.create({
  photos: { paddingHorizontal: 12, paddingVertical: 6 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 40 },
  label: { fontSize: 15, color: Ink.faint },
  none: { alignItems: 'center', gap: 6, paddingVertical: 12 },
});
