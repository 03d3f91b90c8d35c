import { StyleSheet, View } from 'react-native';
import { removePhotoOrder } from '../api/workshop/orders';
import type { OrderPhoto } from '../api/workshop/records';
import { change } from '../core/change';
import { Button } from '../ui/Button';
import { DialogCard } from '../ui/DialogCard';
import { Picture } from '../ui/Picture';
import { Palette } from '../ui/palette';

interface Props {
  /** Null while it is closed. */
  photo: OrderPhoto | null;
  /** The picture is gone. */
  onDelete: (photo: OrderPhoto) => void;
  /** It stays, also because the request failed. */
  onPressCancel: () => void;
}

/** Shows a picture of an order once more before it is deleted. */
export function PhotoDeleteDialog({ photo, onDelete, onPressCancel }: Props) {
  const remove = async (chosen: OrderPhoto) => {
    const { id, photo_url } = chosen;
    const answer = await change({ wait: 'Eliminando foto', send: () => removePhotoOrder(id, photo_url ?? '') });
    if (answer === undefined) onPressCancel();
    else onDelete(chosen);
  };
  return (
    <DialogCard visible={!!photo} title={photo?.name_category || 'Foto'} onClose={onPressCancel}>
      <View style={styles.picture}>
        <Picture folder="" file={photo?.photo_url} fallback="image-off-outline" size={260} style={styles.corners} />
      </View>
      <View style={styles.buttons}>
        <Button label="Cancelar" kind="outline" onPress={onPressCancel} style={styles.button} />
        <Button
          label="Eliminar"
          icon="delete"
          color={Palette.danger}
          onPress={() => photo && void remove(photo)}
          style={styles.button}
        />
      </View>
    </DialogCard>
  );
}

const styles = StyleSheet.create({
  picture: { alignItems: 'center' },
  corners: { borderRadius: 10 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 16 },
  button: { flex: 1 },
});
