/*
 * Draws an icon button that opens a card explaining a set of icons. Whether the card is open is
 * known only here; the caller supplies just the content. A press on the button sets that state,
 * and the overlay's `onClose` clears it.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { Overlay } from './Overlay';
import { Portal } from './Portal';
import { CommonStyles } from './styles';

interface Entry {
  icon: IconName;
  color: string;
  /**
   * Also the row's React key, so two entries of one legend must not share a text.
   */
  text: string;
}

interface Props {
  /**
   * Read aloud for the button, which shows no text of its own.
   */
  label: string;
  icon: IconName;
  color: string;
  entries: readonly Entry[];
}

/** A button that says what the icons of a screen mean. */
export function Legend({ label, icon, color, entries }: Props) {
  const [open, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        aria-expanded={open}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.button, pressed && CommonStyles.pressed]}
      >
        <Icon name={icon} color={color} />
      </Pressable>
      <Portal>
        <Overlay visible={open} onClose={close} closesOutside>
          <View style={[CommonStyles.card, styles.card]} role="dialog">
            {entries.map((entry) => (
              <View key={entry.text} style={styles.entry}>
                <Icon name={entry.icon} color={entry.color} />
                <Text style={[CommonStyles.text, CommonStyles.fill]}>{entry.text}</Text>
              </View>
            ))}
          </View>
        </Overlay>
      </Portal>
    </>
  );
}

/**
 * Of the card's 320, padding takes 40, the icon 24 and the gap 14, so at most 242 remain for the
 * text.
 */
const styles = StyleSheet.create({
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  card: { width: 320, paddingVertical: 8 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 48, paddingHorizontal: 20 },
});
