import { Pressable, Text } from 'react-native';
import { toast } from '../platform/dialogs';
import { fieldStyles, Labelled } from './Field';
import { Icon, type IconName } from './Icon';
import { Ink, Palette } from './palette';
import { spoken } from './spoken';
import { CommonStyles, linesFor } from './styles';

interface Props {
  label: string;
  required?: boolean;
  icon?: IconName;
  /** What has been chosen; without it `empty` says what to do. */
  chosen: string | undefined;
  empty: string;
  enabled?: boolean;
  error?: boolean | string;
  onPress: () => void;
}

/** Looks like a field, and opens a picker of its own. */
export const PickerButton = ({ label, required, icon, chosen, empty, enabled = true, error, onPress }: Props) => (
  <Labelled label={label} required={required} error={error}>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken(label, chosen ?? empty)}
      disabled={!enabled}
      onPress={() => {
        // What was told of this screen would lie over the picker's head.
        toast.clear();
        onPress();
      }}
      style={({ pressed }) => [
        fieldStyles.box,
        !!error && { borderColor: Palette.danger },
        !enabled && { backgroundColor: Palette.light },
        pressed && CommonStyles.pressed,
      ]}
    >
      {icon && <Icon name={icon} size={22} color={Ink.faint} />}
      <Text
        style={[CommonStyles.text, CommonStyles.fill, chosen === undefined && { color: Ink.faint }]}
        numberOfLines={linesFor(2)}
      >
        {chosen ?? empty}
      </Text>
      <Icon name="chevron-down" color={Ink.faint} />
    </Pressable>
  </Labelled>
);
