import { observer } from 'mobx-react-lite';
import { ActivityIndicator, Image, Pressable, StyleSheet, View } from 'react-native';
import { Icon } from '../../ui/Icon';
import { PhotoViewer } from '../../ui/PhotoViewer';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { PhotoDeleteDialog } from '../PhotoDeleteDialog';
import type { OrderPhotos, TakenPhoto } from './OrderPhotos';
import { Strip } from './Strip';

/** An order's pictures in a row: a tap shows one whole, a long press asks whether to delete it. */
export const PhotoStrip = observer(function PhotoStrip({ photos }: { photos: OrderPhotos }) {
  return (
    <>
      <Strip>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Agregar foto"
          onPress={() => void photos.add()}
          style={({ pressed }) => [styles.photo, pressed && CommonStyles.pressed]}
        >
          <Icon name="camera-plus-outline" size={30} color={Ink.soft} />
        </Pressable>
        {photos.photos.map((photo, position) => (
          <Thumbnail key={photo.image_hash ?? photo.id} photo={photo} position={position} photos={photos} />
        ))}
      </Strip>
      <PhotoViewer
        photos={photos.photos.map(({ photo_url, name_category }) => ({ uri: photo_url ?? '', title: name_category }))}
        at={photos.viewed}
        onClose={photos.close}
      />
      <PhotoDeleteDialog photo={photos.doomed} onDelete={photos.drop} onPressCancel={photos.keep} />
    </>
  );
});

interface ThumbnailProps {
  photo: TakenPhoto;
  position: number;
  photos: OrderPhotos;
}

const Thumbnail = observer(function Thumbnail({ photo, position, photos }: ThumbnailProps) {
  const failed = !photo.id && !photo.is_loading;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={failed ? `Enviar foto ${position + 1} de nuevo` : `Foto ${position + 1}`}
      aria-busy={photo.is_loading}
      onPress={() => void photos.select(photo)}
      onLongPress={() => photos.askToDelete(photo)}
      style={({ pressed }) => [styles.photo, pressed && CommonStyles.pressed]}
    >
      <Image
        source={{ uri: photo.photo_url ?? '' }}
        resizeMethod="resize"
        style={[StyleSheet.absoluteFill, (photo.is_loading || failed) && CommonStyles.disabled]}
        aria-hidden
      />
      {photo.is_loading && <ActivityIndicator color={Palette.main} />}
      {failed && (
        <View style={styles.failed}>
          <Icon name="cloud-alert" size={26} color={Ink.stop} />
        </View>
      )}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  photo: {
    width: 64,
    height: 64,
    borderRadius: 32,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.light,
  },
  failed: { padding: 6, borderRadius: 20, backgroundColor: 'white' },
});
