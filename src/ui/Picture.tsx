import { useState } from 'react';
import { Image, type ImageStyle, type StyleProp, View, type ViewStyle } from 'react-native';
import { pictureAddress } from '../core/installation';
import { Icon, type IconName } from './Icon';

interface Props {
  /** One of the upload folders. */
  folder: string;
  file: string | null | undefined;
  /** Drawn when there is no picture, or it can't be loaded. */
  fallback: IconName;
  size: number;
  style?: StyleProp<ViewStyle & ImageStyle>;
}

/** An uploaded picture in a square, or the drawing that stands for it. */
export function Picture({ folder, file, fallback, size, style }: Props) {
  const [broken, setBroken] = useState<string>();
  const box = { width: size, height: size };
  if (!file || broken === file) {
    return (
      <View style={[box, { alignItems: 'center', justifyContent: 'center', backgroundColor: '#f1f3f4' }, style]}>
        <Icon name={fallback} size={size * 0.6} color="#8a8f94" />
      </View>
    );
  }
  return (
    <Image
      source={{ uri: pictureAddress(folder, file) }}
      onError={() => setBroken(file)}
      // Android would keep a whole photograph in memory for each small picture, and fade every one in.
      resizeMethod="resize"
      fadeDuration={0}
      style={[box, style]}
      aria-hidden
    />
  );
}
