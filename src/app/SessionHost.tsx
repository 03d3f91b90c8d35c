import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { AppState, StyleSheet, View } from 'react-native';
import { forgetRefusal, tokenRefused } from '../api/refusedToken';
import { ConnectionError } from '../api/request';
import { failureText, SESSION_OVER } from '../core/failure';
import { poll } from '../core/poll';
import { router } from '../core/router';
import type { SceneKey } from '../core/scenes';
import { currentUser, renewDaily, renewToken, storeSignOut } from '../core/session';
import { HomeErrorPanel } from '../home/HomeErrorPanel';
import { ask, toast, waiting } from '../platform/dialogs';
import { hasUnsavedWork } from '../platform/unsavedWork';
import { Overlay } from '../ui/Overlay';
import { CommonStyles } from '../ui/styles';

async function renew(): Promise<void> {
  try {
    await waiting('Iniciando Sesión', renewToken);
  } catch (error) {
    // Without a connection there is no other token, but selling goes on; the next answer brings the panel back.
    if (error instanceof ConnectionError) forgetRefusal();
    toast.danger(...failureText(error));
  }
}

/** Scenes for people who have not signed in. */
const OUTSIDE: readonly SceneKey[] = ['splash', 'authtype', 'login', 'pin'];

const EVERY = 10 * 60_000;

/** A kitchen's screen stays open for days: its session is renewed in the middle of the work, before it ends. */
function useDailyToken(): void {
  useEffect(() => {
    // The next try may do better.
    const renewSilently = () => renewDaily().catch(() => undefined);
    const stop = poll(EVERY, renewSilently);
    const waking = AppState.addEventListener('change', (state) => state === 'active' && void renewSilently());
    return () => {
      stop();
      waking.remove();
    };
  }, []);
}

/** Lies over any scene once the back end refuses the token. What was being done stays below, a cart for example. */
export const SessionHost = observer(function SessionHost({ onSignOut }: { onSignOut: () => void }) {
  const signOut = async () => {
    const loss = 'Si aun no ha guardado perderá los cambios realizados';
    if (hasUnsavedWork() && !(await ask('¿Está seguro de cerrar la sesión?', loss, 'Cerrar Sesión'))) return;
    toast.clear();
    storeSignOut();
    onSignOut();
  };
  useDailyToken();
  const signedIn = !!currentUser()?.token;
  // In a browser somebody may have signed out in another window.
  useEffect(() => {
    if (!signedIn && !OUTSIDE.some(router.shows)) onSignOut();
  }, [signedIn, onSignOut]);
  return (
    <Overlay visible={tokenRefused()}>
      <View style={[CommonStyles.card, styles.card]}>
        <HomeErrorPanel text={SESSION_OVER} onRetry={renew} onSignOut={() => void signOut()} />
      </View>
    </Overlay>
  );
});

const styles = StyleSheet.create({ card: { width: '92%', maxWidth: 520, overflow: 'hidden' } });
