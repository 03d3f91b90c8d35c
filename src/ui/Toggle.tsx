import { createContext, type ReactNode, type RefObject, useContext, useEffect, useRef } from 'react';
import { Pressable, type StyleProp, Switch, type ViewStyle } from 'react-native';
import { Palette } from './palette';
import { notSelectable } from './styles';

interface Props {
  label: string;
  value: boolean;
  onChange: (on: boolean) => void;
  disabled?: boolean;
}

const Row = createContext<RefObject<(() => void) | undefined> | undefined>(undefined);

/** In a browser a click on the switch would reach its row too, and switch back. */
const ownClicks = { onClick: (event: { stopPropagation: () => void }) => event.stopPropagation() };

/**
 * The device's switch in the edition's colours; its label is read aloud and stands beside it as a text. It is small:
 * put both into a `ToggleRow`.
 */
export function Toggle({ label, value, onChange, disabled }: Props) {
  const row = useContext(Row);
  useEffect(() => {
    if (!row) return;
    row.current = disabled ? undefined : () => onChange(!value);
    return () => {
      row.current = undefined;
    };
  });
  return (
    <Switch
      accessibilityLabel={label}
      value={value}
      disabled={disabled}
      onValueChange={onChange}
      trackColor={{ true: Palette.main, false: Palette.divider }}
      thumbColor="white"
      {...{ activeThumbColor: 'white', ...ownClicks }}
    />
  );
}

/** Wherever it is tapped, the `Toggle` inside switches; other buttons in it keep their own taps. */
export function ToggleRow({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  const toggle = useRef<() => void>(undefined);
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      onPress={() => toggle.current?.()}
      style={[{ minHeight: 48 }, notSelectable, style]}
    >
      <Row value={toggle}>{children}</Row>
    </Pressable>
  );
}
