import { type StyleProp, Text, type TextStyle } from 'react-native';
import { useReadFirst } from '../platform/screenReader';

/** On a phone the title of a window is what a screen reader goes on with. */
export const WindowTitle = ({ style, children }: { style: StyleProp<TextStyle>; children: string }) => (
  <Text ref={useReadFirst()} style={style} accessibilityRole="header">
    {children}
  </Text>
);
