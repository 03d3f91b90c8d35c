import { StyleSheet, View } from 'react-native';
import type { OrderPhoto } from '../api/workshop/records';
import { change } from '../core/change';
import { Picture } from '../ui/Picture';
import { Prompt } from '../ui/Prompt';
import { Palette } from '../ui/palette';
import { removePhoto } from './reception/PhotoPlace';

interface Deletable extends OrderPhoto {
  /** Where the picture lies on the device. */
  uri?: string;
}

interface Props<Photo> {
  /** Null while it is closed. One that never arrived at the back end has the id 0, and only leaves the screen. */
  photo: Photo | null;
  /** The picture is gone. */
  onDelete: (photo: Photo) => void;
  /** It stays, also because the request failed. */
  onPressCancel: () => void;
}

/** Shows a picture of an order once more before it is deleted. */
export function PhotoDeleteDialog<Photo extends Deletable>({ photo, onDelete, onPressCancel }: Props<Photo>) {
  const remove = async (chosen: Photo) => {
    const send = async () => !chosen.id || removePhoto(chosen);
    if (await change({ wait: 'Eliminando foto', send })) onDelete(chosen);
    else onPressCancel();
  };
  return (
    <Prompt
      visible={!!photo}
      title={photo?.name_category || 'Foto'}
      refuse={{ label: 'Cancelar', onPress: onPressCancel }}
      action={{
        label: 'Eliminar',
        icon: 'delete',
        color: Palette.danger,
        onPress: () => photo && void remove(photo),
      }}
    >
      <View style={styles.picture}>
        <Picture
          folder=""
          file={photo?.uri ?? photo?.photo_url}
          fallback="image-off-outline"
          size={260}
          style={styles.corners}
        />
      </View>
    </Prompt>
  );
}

const styles = StyleSheet.create({
  picture: { alignItems: 'center' },
  corners: { borderRadius: 10 },
});
