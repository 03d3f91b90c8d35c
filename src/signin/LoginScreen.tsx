/*
 * Draws the e-mail form and the recovery dialog over one shared Login. The screen itself observes
 * nothing; LoginForm and RecoveryDialog do, so typing in one of them redraws that one alone. The
 * fields show what the model holds and send each change back to it, and the model decides about
 * requests, toasts and the move to home.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { router } from '../core/router';
import { Button } from '../ui/Button';
import { DialogCard } from '../ui/DialogCard';
import { Field } from '../ui/Field';
import { Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { Toggle, ToggleRow } from '../ui/Toggle';
import { Login } from './Login';
import { SignInCard, SignInFrame } from './SignInFrame';

export default function LoginScreen() {
  // Passed as a function, so that the model is built once and not at each render. A second Login
  // would lose the typed text and the flag that stops a double sign-in.
  const [login] = useState(() => new Login());
  useEffect(() => router.preload('home'), []);
  // Returns login.leave as the cleanup: it runs when the screen goes away, and an answer still on
  // its way is then dropped. After a successful sign-in it does no harm, as that answer has been
  // dealt with already.
  useEffect(() => login.leave, [login]);
  return (
    <View style={CommonStyles.fill}>
      <SignInFrame back>
        <SignInCard title="Iniciaar Sesión">
          <LoginForm login={login} />
        </SignInCard>
      </SignInFrame>
      <RecoveryDialog login={login} />
    </View>
  );
}

const LoginForm = observer(function LoginForm({ login }: { login: Login }) {
  // Lets the return key of the e-mail field move the focus on to the password. With
  // `submitBehavior="submit"` the first field does not blur by itself, so the keyboard stays up in
  // between.
  const password = useRef<TextInput>(null);
  return (
    <>
      <Field
        icon="email-outline"
        placeholder="Correo Electrónico"
        inputMode="email"
        autoCapitalize="none"
        autoComplete="email"
        value={login.email}
        onChangeText={login.setEmail}
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => password.current?.focus()}
      />
      <Field
        ref={password}
        icon="key-outline"
        placeholder="Contraseña"
        secureTextEntry
        autoCapitalize="none"
        autoComplete="current-password"
        value={login.password}
        onChangeText={login.setPassword}
        returnKeyType="go"
        onSubmitEditing={login.signIn}
      />
      <ToggleRow style={[CommonStyles.spread, styles.remember]}>
        <Text style={CommonStyles.text}>Recordar Contraseña</Text>
        <Toggle label="Recordar Contraseña" value={login.remember} onChange={login.toggleRemember} />
      </ToggleRow>
      <Button label="Entrar" busy={login.signingIn} onPress={login.signIn} />
      <Button label="Recuperar Contraseña" kind="text" onPress={login.showRecovery} style={styles.recover} />
    </>
  );
});

/**
 * The address lives in the model and hideRecovery leaves it alone, so it is still there when the
 * dialog opens again. It is trimmed at each change, which is why a space typed at its end does not
 * stay in the field.
 */
const RecoveryDialog = observer(function RecoveryDialog({ login }: { login: Login }) {
  return (
    <DialogCard visible={login.recovering} title="Recuperar Contraseña" onClose={login.hideRecovery}>
      <Text style={[CommonStyles.text, styles.question]}>¿Olvidaste tu contraseña?</Text>
      <Field
        placeholder="Correo electrónico"
        inputMode="email"
        autoCapitalize="none"
        clearButtonMode="while-editing"
        value={login.recoveryEmail}
        onChangeText={login.setRecoveryEmail}
        onSubmitEditing={login.recover}
      />
      <View style={styles.buttons}>
        <Button
          label="Cancelar"
          kind="outline"
          color={Palette.danger}
          onPress={login.hideRecovery}
          style={CommonStyles.fill}
        />
        <Button label="Recuperar" onPress={login.recover} style={CommonStyles.fill} />
      </View>
    </DialogCard>
  );
});

const styles = StyleSheet.create({
  remember: { marginBottom: 16 },
  // Its own height is distance enough.
  recover: { marginTop: 4, marginBottom: -10 },
  question: { marginBottom: 12 },
  buttons: { flexDirection: 'row', gap: 12 },
});
