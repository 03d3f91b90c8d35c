import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { withWholeAmounts } from '../core/shown';
import { type Choice, dialogs, type Toast, toast } from '../platform/dialogs';
import { endTyping } from '../platform/keyboard';
import { useAnnounced } from '../platform/screenReader';
import { Button } from '../ui/Button';
import { Guard } from '../ui/Guard';
import { MoreBelow, useMoreBelow } from '../ui/MoreBelow';
import { Overlay } from '../ui/Overlay';
import { PortalHost } from '../ui/Portal';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, notSelectable, shadow, ToastStyles } from '../ui/styles';
import { WindowTitle } from '../ui/WindowTitle';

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

/** Side by side the way out stands first, among rows last: whoever asks doesn't decide it. */
function inOrder(choices: readonly Choice[], stacked: boolean) {
  const ways = choices.map((choice, position) => ({ ...choice, position }));
  const out = ways.filter(({ kind }) => kind === 'cancel');
  const others = ways.filter(({ kind }) => kind !== 'cancel');
  return stacked ? [...others, ...out] : [...out, ...others];
}

const QuestionHost = observer(function QuestionHost() {
  const question = dialogs.question;
  const { wide } = useShape();
  const choices = question?.choices ?? [];
  const stacked = choices.length > 2 || choices.some(({ label }) => label.length > 14);
  return (
    <Overlay visible={!!question}>
      {question && (
        <View
          style={[CommonStyles.card, styles.box, wide && styles.wide, notSelectable]}
          role="alertdialog"
          aria-label={question.title}
        >
          {/* Whatever its text is, it can be answered. */}
          <Guard>
            <WindowTitle key={question.title} style={styles.title}>
              {question.title}
            </WindowTitle>
            {question.message !== '' && <Message>{question.message}</Message>}
          </Guard>
          <View style={stacked ? styles.stack : styles.buttons}>
            {inOrder(choices, stacked).map(({ label, kind = 'main', position }) => (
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

/** A phone that lies on its side has no room for all of a long one: it scrolls, and the answers stay in sight. */
function Message({ children }: { children: string }) {
  const { more, list } = useMoreBelow();
  return (
    <View style={styles.message}>
      <ScrollView {...list}>
        <Text style={styles.text}>{withWholeAmounts(children)}</Text>
      </ScrollView>
      <MoreBelow visible={more} />
    </View>
  );
}

/** What takes no longer than this is over before anybody could read what it says. */
const MOMENT = 300;

const WaitHost = observer(function WaitHost() {
  const { wide } = useShape();
  const { wait, waitNote } = dialogs;
  const waits = wait !== undefined;
  useAnnounced([wait, waitNote].filter(Boolean).join('\n'));
  useEffect(() => {
    if (waits) endTyping();
  }, [waits]);
  return (
    <Overlay visible={waits && !dialogs.question} delay={MOMENT}>
      <View style={[CommonStyles.card, styles.box, wide && styles.waitWide, notSelectable]} role="alert">
        <Text style={styles.title}>{wait}</Text>
        <View style={styles.wait}>
          <ActivityIndicator size="large" color={Palette.main} />
          <Text style={CommonStyles.text}>{waitNote ?? 'Espera por favor...'}</Text>
        </View>
      </View>
    </Overlay>
  );
});

/**
 * Taps go through it: it lies over the header, and whoever works on needs the buttons there. What is noted of a list
 * stands at its end, away from the search, where it would hide what is tapped: there a tap puts it away.
 */
const ToastHost = observer(function ToastHost() {
  const { top, bottom } = useSafeAreaInsets();
  const { toasts } = dialogs;
  const passing = toasts.some((note) => note.passing);
  const place = passing ? { bottom: bottom + 90 } : { top: top + 8 };
  return (
    <View style={[styles.toasts, place]} pointerEvents={passing ? 'box-none' : 'none'}>
      {toasts.map(({ id, ...note }) => (
        <Guard key={id} frame={() => <></>}>
          <Note {...note} />
        </Guard>
      ))}
    </View>
  );
});

function Note({ kind, title, text }: Pick<Toast, 'kind' | 'title' | 'text'>) {
  useAnnounced(`${title} ${text}`);
  return (
    <Pressable
      style={[ToastStyles.box, ToastStyles[kind], shadow, notSelectable]}
      role="alert"
      tabIndex={-1}
      onPress={toast.leave}
    >
      <Text style={[ToastStyles.text, styles.bold]}>{title}</Text>
      {text !== '' && <Text style={ToastStyles.text}>{text}</Text>}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: { width: '92%', maxWidth: 440, maxHeight: '100%', padding: 20 },
  wide: { width: 420 },
  waitWide: { width: 400 },
  title: { fontSize: 20, fontWeight: 'bold', textAlign: 'center', color: Palette.primary_text },
  message: { flexShrink: 1, marginTop: 10 },
  text: { fontSize: 17, textAlign: 'center', color: Ink.soft },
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
