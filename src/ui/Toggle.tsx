import { Switch } from 'react-native';
import { Palette } from './palette';

interface Props {
  label: string;
  value: boolean;
  onChange: (on: boolean) => void;
  disabled?: boolean;
}

/** The device's switch in the edition's colours; its label is read aloud and stands beside it as a text. */
export const Toggle = ({ label, value, onChange, disabled }: Props) => (
  <Switch
    accessibilityLabel={label}
    value={value}
    disabled={disabled}
    onValueChange={onChange}
    trackColor={{ true: Palette.main, false: Palette.divider }}
    thumbColor="white"
    {...{ activeThumbColor: 'white' }}
  />
);
