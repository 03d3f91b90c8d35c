import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { forgetRefusal, tokenRefused } from '../api/refusedToken';
import { ConnectionError } from '../api/request';
import { failureText, SESSION_OVER } from '../core/failure';
import { renewToken, storeSignOut } from '../core/session';
import { HomeErrorPanel } from '../home/HomeErrorPanel';
import { toast, waiting } from '../platform/dialogs';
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

/** Lies over any scene once the back end refuses the token. What was being done stays below, a cart for example. */
export const SessionHost = observer(function SessionHost({ onSignOut }: { onSignOut: () => void }) {
  const signOut = () => {
    toast.clear();
    storeSignOut();
    onSignOut();
  };
  return (
    <Overlay visible={tokenRefused()}>
      <View style={[CommonStyles.card, styles.card]}>
        <HomeErrorPanel text={SESSION_OVER} onRetry={renew} onSignOut={signOut} />
      </View>
    </Overlay>
  );
});

const styles = StyleSheet.create({ card: { width: '92%', maxWidth: 520, overflow: 'hidden' } });
