/*
 * Shows a picture if there is a file and otherwise a box with letters made from the name, both
 * with the same size and corners.
 */
import { StyleSheet, Text, View } from 'react-native';
import { getAvatarWord } from '../core/text';
import { Picture } from './Picture';
import { Ink } from './palette';

interface Props {
  folder: string;
  file: string | null | undefined;
  name: string;
  size: number;
  round?: boolean;
}

/** Somebody's picture, or the initials of the name. */
export const Avatar = ({ folder, file, name, size, round = false }: Props) => {
  // Everything follows from `size`: at 40 a round avatar has a radius of 20, and its letters
  // measure 16.
  const borderRadius = round ? size / 2 : 6;
  if (file) return <Picture folder={folder} file={file} fallback="account" size={size} style={{ borderRadius }} />;
  return (
    <View style={[styles.box, { width: size, height: size, borderRadius }]} aria-hidden>
      <Text style={[styles.letters, { fontSize: size * 0.4 }]}>{getAvatarWord(name ?? '')}</Text>
    </View>
  );
};

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', backgroundColor: '#d9dcdf' },
  letters: { color: Ink.soft, fontWeight: 'bold' },
});
