/*
 * Shows the product's photos in a grid where each can be deleted, brought back or made the main
 * one. Deleted photos stay in the form's array with `is_active` other than 1 and are drawn as
 * removed, so positions in the grid and in the array agree. Both callbacks rely on that, as they
 * identify a photo by position alone.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { CheckBox } from '../../ui/CheckBox';
import { EmptyState } from '../../ui/EmptyState';
import { Icon } from '../../ui/Icon';
import { PhotoGrid } from '../../ui/PhotoGrid';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { AddProduct } from './AddProduct';
import { isMain } from './photos';

interface Props {
  product: AddProduct;
}

export const PhotosTab = observer(function PhotosTab({ product }: Props) {
  const { tablet } = useShape();
  // An error on `photos` turns the standing hint into an alert by changing its colours and its
  // role; the text stays the same.
  const { values, marks } = product.form;
  // Counts deleted photos too, so the grid remains on screen when all of them are marked as
  // removed and the marks can still be taken away. Filtering the array before the grid would shift
  // the positions.
  if (values.photos.length === 0) return <EmptyState icon="image-multiple-outline" text="No hay fotos agregadas" />;
  return (
    <>
      <View style={[styles.banner, !!marks.photos && styles.marked]} role={marks.photos ? 'alert' : undefined}>
        <Icon name="alert" size={20} color={marks.photos ? Ink.stop : Ink.soft} />
        <Text style={[CommonStyles.fill, styles.bannerText, !!marks.photos && { color: Ink.stop }]}>
          Al agregar fotografías deberá de seleccionar una como principal
        </Text>
      </View>
      <PhotoGrid
        photos={values.photos.map(({ image, is_active }) => ({
          uri: image.uri,
          state: is_active === 1 ? undefined : 'removed',
        }))}
        least={tablet ? 200 : 150}
        onRemove={product.activeImage}
        below={(position) =>
          values.photos[position].is_active === 1 && (
            <CheckBox
              label="Principal"
              checked={isMain(values.photos[position])}
              onPress={() => product.changeCheckImage(position)}
            />
          )
        }
      />
      <View style={styles.foot} />
    </>
  );
});

/**
 * `marked` follows `banner` in the style array, so its background wins while there is an error.
 */
const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 10,
    marginBottom: 16,
    borderRadius: 8,
    backgroundColor: Palette.alert_warning,
  },
  marked: { backgroundColor: Palette.alert_danger },
  bannerText: { fontSize: 15, color: Ink.soft },
  // Keeps the last row clear of the floating button.
  foot: { height: 72 },
});
