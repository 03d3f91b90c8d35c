import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Ink } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles, fitting } from '../../ui/styles';
import type { Sale } from '../Sale';

/** What the button for a quick item and the edges of a phone take from the total. */
const BESIDE_TOTAL = 106;

interface Props {
  sale: Sale;
  busy?: boolean;
  onPay: () => void;
  /** Stands beside the total. */
  children: ReactNode;
}

/** The total and the way to the payment, from the page where the items are tapped. */
export const PayStrip = observer(function PayStrip({ sale, busy = false, onPay, children }: Props) {
  const { width } = useShape();
  const text = `FACTURAR: ${sale.toPay}`;
  return (
    <View style={styles.strip}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={text}
        disabled={busy}
        onPress={onPay}
        style={({ pressed }) => [styles.pay, (pressed || busy) && CommonStyles.pressed]}
      >
        <Text
          style={[styles.payText, { fontSize: fitting(text, width - BESIDE_TOTAL, 21) }]}
          numberOfLines={1}
          testID="pay-strip"
        >
          {text}
        </Text>
      </Pressable>
      {children}
    </View>
  );
});

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 8 },
  pay: {
    flex: 1,
    minHeight: 56,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    backgroundColor: Ink.go,
  },
  payText: { color: 'white', fontWeight: 'bold' },
});
