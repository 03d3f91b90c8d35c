import { Pressable } from 'react-native';
import { Icon } from '../core/Icon';
import { Palette } from '../core/palette';
import { tell } from '../platform/dialogs';

/** A question mark at the end of a field that explains it. */
export const HelpButton = ({ text }: { text: string }) => (
  <Pressable accessibilityRole="button" accessibilityLabel="Ayuda" onPress={() => tell('Ayuda', text)} hitSlop={10}>
    <Icon name="help-circle-outline" color={Palette.primary} />
  </Pressable>
);
