/*
 * Draws a gallery as round thumbnails behind an add button, together with the full-size viewer and
 * the delete dialog. The state lives in the Gallery and its photos: presses call into them, and
 * the observers redraw from what changed there.
 */
import { observer } from 'mobx-react-lite';
import { ActivityIndicator, Image, Pressable, StyleSheet, View } from 'react-native';
import { Icon } from '../../ui/Icon';
import { PhotoViewer } from '../../ui/PhotoViewer';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { PhotoDeleteDialog } from '../PhotoDeleteDialog';
import type { PhotoPlace } from '../reception/PhotoPlace';
import type { Gallery } from './Gallery';
import { Strip } from './Strip';

/** An order's pictures in a row: a tap shows one whole, a long press asks whether to delete it. */
export const PhotoStrip = observer(function PhotoStrip({ gallery }: { gallery: Gallery }) {
  // Strip and viewer are both built from shown, in the same order. Filter or sort it for both or
  // for neither.
  const { photos, shown } = gallery;
  // The key prefers the local address of a picture taken here, so as long as that stays set, a new
  // id doesn't remount the thumbnail.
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
        {shown.map((photo, position) => (
          <Thumbnail key={photo.taken?.uri ?? photo.id} photo={photo} position={position} gallery={gallery} />
        ))}
      </Strip>
      <PhotoViewer
        photos={shown.map(({ uri, name_category }) => ({ uri, title: name_category }))}
        at={gallery.viewed}
        onClose={gallery.close}
      />
      <PhotoDeleteDialog photo={photos.chosen} onDelete={photos.onDelete} onPressCancel={() => photos.choose(null)} />
    </>
  );
});

interface ThumbnailProps {
  photo: PhotoPlace;
  /**
   * Counts from zero; the spoken label adds one, so position 0 reads "Foto 1".
   */
  position: number;
  gallery: Gallery;
}

const Thumbnail = observer(function Thumbnail({ photo, position, gallery }: ThumbnailProps) {
  // Any state dims the picture; busy adds a spinner and failed a cloud.
  const state = gallery.photos.stateOf(photo);
  // This changes the label and the icon, but not the handler: a press calls select either way, so
  // the gallery decides what it does.
  const failed = state === 'failed';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={failed ? `Enviar foto ${position + 1} de nuevo` : `Foto ${position + 1}`}
      aria-busy={state === 'busy'}
      onPress={() => void gallery.select(photo)}
      onLongPress={() => gallery.askToDelete(photo)}
      style={({ pressed }) => [styles.photo, pressed && CommonStyles.pressed]}
    >
      <Image
        source={{ uri: photo.uri }}
        resizeMethod="resize"
        style={[StyleSheet.absoluteFill, !!state && CommonStyles.disabled]}
        aria-hidden
      />
      {state === 'busy' && <ActivityIndicator color={Palette.main} />}
      {failed && (
        <View style={styles.failed}>
          <Icon name="cloud-alert" size={26} color={Ink.stop} />
        </View>
      )}
    </Pressable>
  );
});

/**
 * Half of 64 as radius makes a circle, and the hidden overflow cuts the picture to it.
 */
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
