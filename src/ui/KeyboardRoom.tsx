import { type ReactNode, useEffect, useState } from 'react';
import { Keyboard, type KeyboardEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS } from '../platform/device';

interface Props {
  style?: StyleProp<ViewStyle>;
  /** Room that stays free below the content without a keyboard. */
  foot?: number;
  children: ReactNode;
}

const NONE = Number.POSITIVE_INFINITY;
const [SHOW, HIDE] = isIOS
  ? (['keyboardWillShow', 'keyboardWillHide'] as const)
  : (['keyboardDidShow', 'keyboardDidHide'] as const);

/**
 * Its content ends where a phone's keyboard begins. React Native's own view for this hears only of keyboards that
 * come later, but a dialog opens while somebody types a search, too. Browsers make the page smaller themselves.
 */
export function KeyboardRoom({ style, foot = 0, children }: Props) {
  const insets = useSafeAreaInsets();
  const [end, setEnd] = useState(0);
  const [keyboard, setKeyboard] = useState(() => Keyboard.metrics?.()?.screenY || NONE);
  useEffect(() => {
    const follow = (event: KeyboardEvent, top: number) => {
      Keyboard.scheduleLayoutAnimation(event);
      setKeyboard(top);
    };
    const shown = Keyboard.addListener(SHOW, (event) => follow(event, event.endCoordinates.screenY || NONE));
    const hidden = Keyboard.addListener(HIDE, (event) => follow(event, NONE));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  const open = keyboard !== NONE;
  return (
    <View
      style={[style, { paddingBottom: open ? Math.max(0, end - keyboard) : foot }]}
      onLayout={({ nativeEvent: { layout } }) => setEnd(layout.y + layout.height)}
      pointerEvents="box-none"
    >
      {/* The device's buttons lie below the keyboard. */}
      <SafeAreaInsetsContext value={open ? { ...insets, bottom: 0 } : insets}>{children}</SafeAreaInsetsContext>
    </View>
  );
}
