import { type ReactNode, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, type KeyboardEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS } from '../platform/device';

interface Props {
  style?: StyleProp<ViewStyle>;
  /** Room that stays free below the content without a keyboard. */
  foot?: number;
  children: ReactNode;
}

const [SHOW, HIDE] = isIOS
  ? (['keyboardWillShow', 'keyboardWillHide'] as const)
  : (['keyboardDidShow', 'keyboardDidHide'] as const);

/**
 * Its content ends where a phone's keyboard begins. React Native's own view for this hears only of keyboards that
 * come later, but a dialog opens while somebody types a search, too; and it doesn't see what stands above its parent.
 * Browsers make the page smaller themselves.
 */
export function KeyboardRoom({ style, foot = 0, children }: Props) {
  const insets = useSafeAreaInsets();
  const room = useRef<View>(null);
  /** Upper edge of the keyboard in the window, while there is one. */
  const keyboard = useRef<number | undefined>(Keyboard.metrics?.()?.screenY || undefined);
  /** How much of the room lies below it. */
  const [covered, setCovered] = useState<number>();
  const measure = useCallback((event?: KeyboardEvent) => {
    const follow = (next?: number) => {
      if (event) Keyboard.scheduleLayoutAnimation(event);
      setCovered(next);
    };
    const edge = keyboard.current;
    if (edge === undefined) follow();
    else room.current?.measureInWindow((_left, top, _width, height) => follow(Math.max(0, top + height - edge)));
  }, []);
  useLayoutEffect(measure, [measure]);
  useEffect(() => {
    const move = (event: KeyboardEvent, edge?: number) => {
      keyboard.current = edge;
      measure(event);
    };
    const shown = Keyboard.addListener(SHOW, (event) => move(event, event.endCoordinates.screenY || undefined));
    const hidden = Keyboard.addListener(HIDE, (event) => move(event));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, [measure]);
  return (
    <View
      ref={room}
      style={[style, { paddingBottom: covered ?? foot }]}
      onLayout={() => measure()}
      pointerEvents="box-none"
    >
      {/* The device's buttons lie below the keyboard. */}
      <SafeAreaInsetsContext value={covered === undefined ? insets : { ...insets, bottom: 0 }}>
        {children}
      </SafeAreaInsetsContext>
    </View>
  );
}
