import { observer } from 'mobx-react-lite';
import { Image, Pressable, StyleSheet, Text, View } from 'react-native';
import type { ProductPhoto } from '../../api/product';
import { CheckBox } from '../../ui/CheckBox';
import { EmptyState } from '../../ui/EmptyState';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { AddProduct } from './AddProduct';
import { isMain } from './photos';

interface Props {
  product: AddProduct;
}

export const PhotosTab = observer(function PhotosTab({ product }: Props) {
  const { values, marks } = product.form;
  if (values.photos.length === 0) return <EmptyState icon="image-multiple-outline" text="No hay fotos agregadas" />;
  return (
    <>
      <View style={[styles.banner, !!marks.photos && styles.marked]} role={marks.photos ? 'alert' : undefined}>
        <Icon name="alert" size={20} color={marks.photos ? Ink.stop : Ink.soft} />
        <Text style={[CommonStyles.fill, styles.bannerText, !!marks.photos && { color: Ink.stop }]}>
          Al agregar fotografías deberá de seleccionar una como principal
        </Text>
      </View>
      <View style={styles.grid}>
        {values.photos.map((photo, position) => (
          <Tile key={`${photo.id ?? 'n'}-${photo.image.uri}`} product={product} photo={photo} position={position} />
        ))}
      </View>
    </>
  );
});

interface TileProps extends Props {
  photo: ProductPhoto;
  position: number;
}

/** A deleted photo stays in sight until the product is saved, with the way back. */
const Tile = ({ product, photo, position }: TileProps) => {
  const { tablet } = useShape();
  const size = tablet ? 200 : 150;
  const kept = photo.is_active === 1;
  return (
    <View style={[styles.tile, { minWidth: size }]}>
      <View>
        <Image
          source={{ uri: photo.image.uri }}
          style={[styles.picture, { height: size }, !kept && CommonStyles.disabled]}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={kept ? `Eliminar foto ${position + 1}` : `Recuperar foto ${position + 1}`}
          onPress={() => product.activeImage(position)}
          style={({ pressed }) => [styles.toggle, pressed && CommonStyles.pressed]}
        >
          <Icon name={kept ? 'close-circle' : 'undo'} size={30} color={kept ? Ink.stop : Ink.soft} />
        </Pressable>
      </View>
      {kept ? (
        <CheckBox label="Principal" checked={isMain(photo)} onPress={() => product.changeCheckImage(position)} />
      ) : (
        <View style={styles.gone}>
          <Icon name="cancel" size={22} color={Ink.stop} />
          <Text style={styles.goneText}>Foto Eliminada</Text>
        </View>
      )}
    </View>
  );
};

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
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, paddingBottom: 72 },
  tile: { flexGrow: 1, flexBasis: 0, maxWidth: 320 },
  picture: { width: '100%', borderRadius: 10, backgroundColor: Palette.light },
  toggle: {
    position: 'absolute',
    top: 4,
    right: 4,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'white',
  },
  gone: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
  goneText: { fontSize: 16, fontWeight: 'bold', color: Ink.stop },
});
