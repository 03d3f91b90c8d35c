/*
 * Draws four dots and a keypad over one Pin. The keys call pin.type and pin.erase, and the dots
 * show how many digits there are. Only Dots observes the model, so a key press redraws the dots
 * and not the keypad. There is no button to send, because the fourth digit starts the sign-in
 * within Pin.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { router } from '../core/router';
import { inkOnWhite } from '../ui/contrast';
import { headerInk } from '../ui/HeaderBar';
import { Icon } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, shadow } from '../ui/styles';
import { Pin } from './Pin';
import { SignInFrame } from './SignInFrame';

const ROWS = [
  [1, 2, 3],
  [4, 5, 6],
  [7, 8, 9],
];

export default function PinScreen() {
  const [pin] = useState(() => new Pin());
  useEffect(() => router.preload('home'), []);
  return (
    <SignInFrame back>
      <Dots pin={pin} />
      <Keypad pin={pin} />
    </SignInFrame>
  );
}

/**
 * A dot is filled when its position is not beyond the number of digits: after two digits, dots 1
 * and 2 are full and 3 and 4 are outlines. The four positions and the spoken label have to agree
 * with LENGTH in Pin.
 */
const Dots = observer(function Dots({ pin }: { pin: Pin }) {
  return (
    <View style={styles.dots} accessibilityLabel={`${pin.digits.length} de 4`}>
      {[1, 2, 3, 4].map((position) => (
        <Icon
          key={position}
          name={pin.digits.length >= position ? 'circle' : 'circle-outline'}
          size={26}
          color={headerInk}
        />
      ))}
    </View>
  );
});

/**
 * The last row begins with an empty place, so that 0 stands below 8 and the erase key below 9. All
 * rows share one style and so one key height.
 */
function Keypad({ pin }: { pin: Pin }) {
  const { tablet } = useShape();
  const row = [styles.row, { height: useKeyHeight() }];
  return (
    <View style={[styles.keypad, { width: tablet ? 414 : 340 }]}>
      {ROWS.map((digits) => (
        <View key={digits[0]} style={row}>
          {digits.map((digit) => (
            <DigitKey key={digit} pin={pin} digit={digit} />
          ))}
        </View>
      ))}
      <View style={row}>
        <View style={styles.place} />
        <DigitKey pin={pin} digit={0} />
        <Key label="Borrar" onPress={pin.erase}>
          <Icon name="backspace-outline" size={28} color={KEY_INK} />
        </Key>
      </View>
    </View>
  );
}

/** On a small screen the keys give way, so that all of them are in sight. */
function useKeyHeight(): number {
  const { height, landscape, tablet } = useShape();
  const { top, bottom } = useSafeAreaInsets();
  const taken = top + bottom + (landscape ? 132 : 404);
  // Four rows share what is left. Upright on a phone with insets of 24 and 0, `taken` is 428: a
  // height of 640 gives (640 - 428) / 4 = 53, 800 gives 93 and is held to 64, and 560 gives 33 and
  // is raised to 46. Beyond that floor the frame has to scroll.
  return Math.min(tablet ? 80 : 64, Math.max(46, (height - taken) / 4));
}

const DigitKey = ({ pin, digit }: { pin: Pin; digit: number }) => (
  <Key label={String(digit)} onPress={() => pin.type(digit)}>
    <Text style={styles.digit}>{digit}</Text>
  </Key>
);

const Key = ({ label, onPress, children }: { label: string; onPress: () => void; children: ReactNode }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.place, styles.key, pressed && CommonStyles.pressed]}
  >
    {children}
  </Pressable>
);

/**
 * Has to stand above `styles`, which reads it while the module loads.
 */
const KEY_INK = inkOnWhite(Palette.main);

/**
 * `place` has a transparent border so that the empty place measures the same as a key; `key` comes
 * after it in the style list and gives the border its colour.
 */
const styles = StyleSheet.create({
  dots: { flexDirection: 'row', gap: 18, marginBottom: 22 },
  keypad: { maxWidth: '90%', gap: 12 },
  row: { flexDirection: 'row', gap: 12 },
  place: { flex: 1, borderWidth: 1, borderColor: 'transparent' },
  key: {
    backgroundColor: 'white',
    borderColor: Palette.main,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    ...shadow,
  },
  digit: { fontSize: 30, fontWeight: '600', color: KEY_INK },
});
