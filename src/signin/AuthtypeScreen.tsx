/*
 * Lets the person choose how to sign in: online invoicing gets a single button that leads to
 * e-mail, the other editions get e-mail or PIN. On mount it starts the update notice and loads
 * ahead what the next screens need, while the buttons are already drawn.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { AppConfig, Edition } from '../core/config';
import { currentEdition } from '../core/editions';
import { router } from '../core/router';
import { Button } from '../ui/Button';
import { loadIcons } from '../ui/Icon';
import { announceUpdate } from './announceUpdate';
import { SignInCard, SignInFrame } from './SignInFrame';

const ONLINE_INVOICING = AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING;

const byEmail = () => router.replace('login');
const byPin = () => router.replace('pin');

/** The first screen of whoever is not signed in. */
export default function AuthtypeScreen() {
  useEffect(() => {
    // Not awaited, so drawing does not depend on the version's answer; announceUpdate catches a
    // failed check itself, which leaves no unhandled rejection here.
    void announceUpdate();
    router.preload('login', 'pin');
    void loadIcons();
  }, []);
  return (
    <SignInFrame>
      {ONLINE_INVOICING ? (
        <SignInCard title={currentEdition().name}>
          <Button label="Iniciar Sesión" onPress={byEmail} />
        </SignInCard>
      ) : (
        <SignInCard title="Iniciar Sesión">
          <Button label="Usar correo electrónico" onPress={byEmail} style={styles.first} />
          <Button label="Usar PIN" kind="outline" onPress={byPin} />
        </SignInCard>
      )}
    </SignInFrame>
  );
}

const styles = StyleSheet.create({ first: { marginBottom: 14 } });
