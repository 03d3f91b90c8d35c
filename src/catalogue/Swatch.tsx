import { View } from 'react-native';
import { Palette } from '../ui/palette';

/** The colour of a group of add-ons. */
export const Swatch = ({ color, size = 32 }: { color: string; size?: number }) => (
  <View
    style={{
      width: size,
      height: size,
      borderRadius: size / 2,
      borderWidth: 1,
      borderColor: Palette.divider,
      backgroundColor: color,
    }}
  />
);
