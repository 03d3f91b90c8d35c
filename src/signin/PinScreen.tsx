import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { inkOnWhite } from '../core/contrast';
import { headerInk } from '../core/HeaderBar';
import { Icon } from '../core/Icon';
import { Palette } from '../core/palette';
import { preload } from '../core/scenes';
import { CommonStyles, shadow } from '../core/styles';
import { Pin } from './Pin';
import { SignInFrame, SignInLogo } from './SignInFrame';

const ROWS = [
  [1, 2, 3],
  [4, 5, 6],
  [7, 8, 9],
];

export default function PinScreen() {
  const [pin] = useState(() => new Pin());
  useEffect(() => preload('home'), []);
  return (
    <SignInFrame back>
      <SignInLogo />
      <View style={styles.half}>
        <Dots pin={pin} />
        {ROWS.map((row) => (
          <View key={row[0]} style={styles.row}>
            {row.map((digit) => (
              <DigitKey key={digit} pin={pin} digit={digit} />
            ))}
          </View>
        ))}
        <View style={styles.row}>
          <View style={styles.place} />
          <DigitKey pin={pin} digit={0} />
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Borrar"
            onPress={pin.erase}
            style={({ pressed }) => [styles.place, styles.key, pressed && CommonStyles.pressed]}
          >
            <Icon name="backspace-outline" size={28} color={KEY_INK} />
          </Pressable>
        </View>
      </View>
    </SignInFrame>
  );
}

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

const DigitKey = ({ pin, digit }: { pin: Pin; digit: number }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={String(digit)}
    onPress={() => pin.type(digit)}
    style={({ pressed }) => [styles.place, styles.key, pressed && CommonStyles.pressed]}
  >
    <Text style={styles.digit}>{digit}</Text>
  </Pressable>
);

const KEY_INK = inkOnWhite(Palette.main);

const styles = StyleSheet.create({
  half: { alignItems: 'center', gap: 12, width: 340, maxWidth: '90%' },
  dots: { flexDirection: 'row', gap: 18, marginBottom: 10 },
  row: { width: '100%', flexDirection: 'row', justifyContent: 'center', gap: 12 },
  place: { flex: 1, maxWidth: 130, height: 64 },
  key: {
    backgroundColor: 'white',
    borderColor: Palette.main,
    borderWidth: 1,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    ...shadow,
  },
  digit: { fontSize: 30, fontWeight: '600', color: KEY_INK },
});
