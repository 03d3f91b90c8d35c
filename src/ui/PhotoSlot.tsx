import { observer } from 'mobx-react-lite';
import { Image, Pressable, StyleSheet, Text } from 'react-native';
import type { Photo } from '../core/Photo';
import type { IconName } from './Icon';
import { Picture } from './Picture';
import { Ink } from './palette';
import { CommonStyles } from './styles';

interface Props {
  photo: Photo;
  /** Where the stored one lies: one of the upload folders. */
  folder: string;
  fallback: IconName;
  size?: number;
  label?: string;
  /** Of the label, where the ground is not white. */
  ink?: string;
  /** Where a new picture goes further than into its slot. */
  onPress?: () => void;
}

/** Shows a record's picture; a tap takes or picks another. */
export const PhotoSlot = observer(function PhotoSlot({
  photo,
  folder,
  fallback,
  size = 120,
  label,
  ink = Ink.soft,
  onPress,
}: Props) {
  const text = label || 'Cambiar foto';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={text}
      onPress={onPress ?? (() => void photo.pick())}
      style={({ pressed }) => [styles.slot, pressed && CommonStyles.pressed]}
    >
      {photo.picked ? (
        <Image
          source={{ uri: photo.picked.uri }}
          style={[CommonStyles.imageContainer, { width: size, height: size }]}
        />
      ) : (
        <Picture
          folder={folder}
          file={photo.old_photo}
          fallback={fallback}
          size={size}
          style={CommonStyles.imageContainer}
        />
      )}
      {label !== '' && <Text style={[styles.text, { color: ink }]}>{text}</Text>}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  slot: { alignItems: 'center', alignSelf: 'center', gap: 6, marginBottom: 14 },
  text: { fontSize: 15 },
});
