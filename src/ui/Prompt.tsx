/*
 * Shows a title, scrolling content and two buttons in a card over the whole screen. It keeps no
 * state: the caller owns `visible` and has to clear it in the handlers, since neither button hides
 * the window by itself. Closing through the overlay runs the same handler as the refusing button.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from './Button';
import type { IconName } from './Icon';
import { Overlay } from './Overlay';
import { Portal } from './Portal';
import { Ink, Palette } from './palette';
import { useShape } from './shape';
import { CommonStyles } from './styles';
import { WindowTitle } from './WindowTitle';

interface Props {
  visible: boolean;
  title: string;
  /** The way out, also by the device's back button. */
  refuse: { label: string; onPress: () => void };
  /**
   * A `color` given here wins over the main colour, because it is spread after it.
   */
  action: { label: string; icon?: IconName; color?: string; onPress: () => void };
  children: ReactNode;
}

/** A small window about one thing, with two buttons. */
export function Prompt({ visible, title, refuse, action, children }: Props) {
  // A wide screen leaves 40 points free up to a width of 500: 520 gives 480, and 1000 gives 500.
  const { wide, width } = useShape();
  return (
    <Portal>
      <Overlay visible={visible} onClose={refuse.onPress}>
        <View
          style={[CommonStyles.card, styles.card, { width: wide ? Math.min(500, width - 40) : width - 32 }]}
          role="dialog"
          aria-label={title}
        >
          <WindowTitle style={styles.title}>{title}</WindowTitle>
          <ScrollView keyboardShouldPersistTaps="handled" style={styles.scroll}>
            {children}
          </ScrollView>
          <View style={styles.buttons}>
            <Button {...refuse} kind="outline" color={Ink.faint} style={styles.button} />
            <Button color={Palette.main} {...action} style={styles.button} />
          </View>
        </View>
      </Overlay>
    </Portal>
  );
}

/**
 * `scroll` shrinks but does not grow, so short content keeps the window small and long content
 * scrolls above the buttons.
 */
const styles = StyleSheet.create({
  // Gives way to the keyboard, so that its buttons stay in sight.
  card: { flexShrink: 1, padding: 16, gap: 14 },
  title: { fontSize: 18, fontWeight: 'bold', textAlign: 'center', color: Palette.primary_text },
  scroll: { flexGrow: 0, flexShrink: 1 },
  button: { flex: 1, paddingHorizontal: 8 },
  buttons: { flexDirection: 'row', gap: 12 },
});
