/*
 * Fills home with the reason why nobody can work now, and offers the ways out. It only draws: the
 * text and both handlers come from its caller, and without onRetry signing out is the one button
 * left.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { FailureText } from '../core/failure';
import { Button } from '../ui/Button';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';

interface Props {
  text: FailureText;
  /** Absent when trying again would change nothing. */
  onRetry?: () => void;
  /**
   * Required, so that there is a way out even where trying again makes no sense.
   */
  onSignOut: () => void;
}

/**
 * The failure text is a pair, split here into the heading and the advice below it.
 */
export function HomeErrorPanel({ text: [title, text], onRetry, onSignOut }: Props) {
  // The buttons stand side by side on a wide screen and one below the other elsewhere.
  const { wide } = useShape();
  return (
    <View style={styles.panel} role="alert">
      <Icon name="alert" size={84} color={Palette.danger} />
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.text}>{text}</Text>
      <View style={[styles.buttons, wide && styles.sideBySide]}>
        {onRetry && <Button label="Reintentar" icon="reload" kind="outline" onPress={onRetry} style={styles.button} />}
        <Button label="Cerrar Sesión" icon="power" kind="outline" onPress={onSignOut} style={styles.button} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    flexGrow: 1,
    backgroundColor: 'white',
    alignItems: 'center',
    justifyContent: 'center',
    padding: 24,
    gap: 10,
  },
  title: { fontSize: 20, fontWeight: 'bold', textAlign: 'center', color: Palette.primary_text },
  text: { fontSize: 17, textAlign: 'center', color: Ink.soft },
  buttons: { gap: 12, marginTop: 18 },
  sideBySide: { flexDirection: 'row' },
  button: { width: 220 },
});
