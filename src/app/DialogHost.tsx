import { observer } from 'mobx-react-lite';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type Choice, dialogs } from '../platform/dialogs';
import { Button } from '../ui/Button';
import { Overlay } from '../ui/Overlay';
import { PortalHost } from '../ui/Portal';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, notSelectable, shadow, ToastStyles } from '../ui/styles';

/** Questions, waiting boxes and toasts of every screen, drawn once over all of them. */
export const DialogHost = () => (
  <>
    <PortalHost />
    <WaitHost />
    <QuestionHost />
    <ToastHost />
  </>
);

const COLORS: Record<NonNullable<Choice['kind']>, string> = {
  main: Palette.main,
  cancel: Ink.faint,
  danger: Palette.danger,
};

const QuestionHost = observer(function QuestionHost() {
  const question = dialogs.question;
  const { wide } = useShape();
  const stacked = (question?.choices.length ?? 0) > 2 || question?.choices.some(({ label }) => label.length > 14);
  return (
    <Overlay visible={!!question}>
      {question && (
        <View
          style={[CommonStyles.card, styles.box, wide && styles.wide, notSelectable]}
          role="alertdialog"
          aria-label={question.title}
        >
          <Text style={styles.title}>{question.title}</Text>
          {question.message !== '' && <Text style={styles.message}>{question.message}</Text>}
          <View style={stacked ? styles.stack : styles.buttons}>
            {question.choices.map(({ label, kind = 'main' }, position) => (
              <Button
                key={label}
                label={label}
                kind={kind === 'cancel' ? 'outline' : 'filled'}
                color={COLORS[kind]}
                onPress={() => question.answer(position)}
                style={stacked ? undefined : styles.half}
              />
            ))}
          </View>
        </View>
      )}
    </Overlay>
  );
});

const WaitHost = observer(function WaitHost() {
  const { wide } = useShape();
  return (
    <Overlay visible={dialogs.wait !== undefined}>
      <View style={[CommonStyles.card, styles.box, wide && styles.waitWide, notSelectable]} role="alert">
        <Text style={styles.title}>{dialogs.wait}</Text>
        <View style={styles.wait}>
          <ActivityIndicator size="large" color={Palette.main} />
          <Text style={CommonStyles.text}>Espera por favor...</Text>
        </View>
      </View>
    </Overlay>
  );
});

/** Taps go through it: it lies over the header, and whoever works on needs the buttons there. */
const ToastHost = observer(function ToastHost() {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.toasts, { top: top + 8 }]} pointerEvents="none">
      {dialogs.toasts.map(({ id, kind, title, text }) => (
        <View key={id} style={[ToastStyles.box, ToastStyles[kind], shadow]} role="alert">
          <Text style={[ToastStyles.text, styles.bold]}>{title}</Text>
          {text !== '' && <Text style={ToastStyles.text}>{text}</Text>}
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  box: { width: '92%', maxWidth: 440, padding: 20 },
  wide: { width: 420 },
  waitWide: { width: 400 },
  title: { fontSize: 20, fontWeight: 'bold', textAlign: 'center', color: Palette.primary_text },
  message: { fontSize: 17, textAlign: 'center', marginTop: 10, color: Ink.soft },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 22 },
  half: { flex: 1, paddingHorizontal: 8 },
  stack: { gap: 10, marginTop: 22 },
  wait: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 16, marginTop: 18 },
  toasts: {
    position: 'absolute',
    left: 0,
    right: 0,
    zIndex: 30,
    alignItems: 'center',
    paddingHorizontal: 10,
    gap: 6,
  },
  bold: { fontWeight: 'bold' },
});
