/*
 * Lays out the profile: picture and personal data on top, and below them the password block and,
 * in every edition but online invoicing, the PIN block. One Profile object is handed down to all
 * parts, and each part observes it for itself. Fields take their values and marks from its form,
 * while the PIN is read from the object directly and is not part of what the save button sends.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import { AppConfig, Edition } from '../../core/config';
import { emailInput, newPassword } from '../../ui/Field';
import { FormField, FormScreen } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { Profile } from './Profile';

export default observer(function ProfileScreen() {
  // Kept for the life of the screen, so the loaded record and what is typed survive each render.
  const [profile] = useState(() => new Profile());
  const { form, user } = profile;
  return (
    <FormScreen
      title="Perfil"
      form={form}
      onBack={() => void profile.back()}
      onSave={() => void profile.addProfile()}
      load={user}
    >
      <PhotoSlot photo={profile.photo} folder={UploadPaths.USER_URL} fallback="account" />
      <Data profile={profile} />
      <View style={CommonStyles.columns}>
        {AppConfig.COMPANY_TYPE_ID !== Edition.ONLINE_INVOICING && <Pin profile={profile} />}
        <Password profile={profile} />
      </View>
    </FormScreen>
  );
});

/**
 * Only the address has a handler of its own, which marks it while it is typed. It stands after the
 * spread so that it wins over anything in emailInput.
 */
const Data = observer(function Data({ profile }: { profile: Profile }) {
  const { form } = profile;
  return (
    <>
      <View style={CommonStyles.columns}>
        <FormField form={form} name="name" half label="Nombre completo" placeholder required autoCapitalize="words" />
        <FormField form={form} name="identification" half label="Identificación" placeholder required />
      </View>
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="email"
          half
          label="Correo electrónico"
          placeholder
          required
          {...emailInput}
          onChangeText={profile.setEmail}
        />
        <FormField form={form} name="phone" half label="Telefono" placeholder="Teléfono" inputMode="tel" />
      </View>
    </>
  );
});

/**
 * The control sits beside the title and the note, and the children below them.
 */
interface BlockProps {
  title: string;
  note: string;
  control: ReactNode;
  children: ReactNode;
}

const Block = ({ title, note, control, children }: BlockProps) => (
  <View style={[CommonStyles.column, styles.block]}>
    <ToggleRow style={styles.head}>
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.textBold}>{title}</Text>
        <Text style={CommonStyles.note}>{note}</Text>
      </View>
      {control}
    </ToggleRow>
    {children}
  </View>
);

/**
 * One box for each digit; a longer PIN would be cut off after the fourth.
 */
const DIGITS = [0, 1, 2, 3];

/**
 * While a request runs a spinner takes the place of the switch, so it cannot be pressed twice.
 */
const Pin = observer(function Pin({ profile }: { profile: Profile }) {
  // Empty when the PIN is off, so it disappears as soon as the switch is turned, before the answer
  // comes. With "4821" the boxes show 4, 8, 2 and 1; with an empty text each position is undefined
  // and the box stays blank and grey. While a first PIN is on its way the switch is on already,
  // but the boxes are still blank.
  const shown = profile.apply_pin ? profile.pin : '';
  return (
    <Block
      title="Usar PIN"
      note="Se genera automáticamente"
      control={
        profile.pin_loading ? (
          <ActivityIndicator color={Palette.main} />
        ) : (
          <Toggle label="Usar PIN" value={profile.apply_pin} onChange={(on) => void profile.getPIN(on)} />
        )
      }
    >
      <View style={styles.digits} accessible accessibilityLabel={shown && `PIN ${shown}`}>
        {DIGITS.map((position) => (
          <View key={position} style={[styles.digit, !shown && styles.off]}>
            <Text style={styles.digitText}>{shown[position] ?? ''}</Text>
          </View>
        ))}
      </View>
    </Block>
  );
});

/**
 * The least length in the note is plain text and has to be kept equal to SHORTEST in Profile.ts.
 * The switch gets changePassword without its object, which works because Profile binds its
 * methods.
 */
const Password = observer(function Password({ profile }: { profile: Profile }) {
  const { change_password } = profile.form.values;
  return (
    <Block
      title="Cambiar contraseña"
      note="Mínimo 6 dígitos"
      control={<Toggle label="Cambiar contraseña" value={change_password} onChange={profile.changePassword} />}
    >
      <PasswordField profile={profile} name="password" placeholder="Contraseña nueva" />
      <PasswordField profile={profile} name="retry_password" placeholder="Repetir contraseña" />
    </Block>
  );
});

interface PasswordProps {
  profile: Profile;
  name: 'password' | 'retry_password';
  placeholder: string;
}

/**
 * Cannot be typed in until the switch is on. The cross needs a mark and the tick needs a filled
 * field without one, so the two never show together; an empty field without a mark shows neither.
 */
const PasswordField = observer(function PasswordField({ profile, name, placeholder }: PasswordProps) {
  const { form } = profile;
  return (
    <FormField
      form={form}
      name={name}
      placeholder={placeholder}
      {...newPassword}
      editable={form.values.change_password}
      onChangeText={(text) => profile.setPassword(name, text)}
    >
      {form.marks[name] && <Icon name="close-circle" color={Ink.stop} />}
      {profile.isRight(name) && <Icon name="check-circle" color={Ink.go} />}
    </FormField>
  );
});

/**
 * The digit boxes share the row equally up to 72 wide, so on a broad screen they do not stretch
 * further.
 */
const styles = StyleSheet.create({
  block: { marginTop: 8, padding: 14, paddingBottom: 0, borderRadius: 12, backgroundColor: Palette.light },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 12, minHeight: 44 },
  digits: { flexDirection: 'row', gap: 10, marginBottom: 14 },
  digit: {
    flex: 1,
    maxWidth: 72,
    height: 60,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'white',
    borderWidth: 1.5,
    borderColor: Palette.divider,
  },
  off: { backgroundColor: Palette.background },
  digitText: { fontSize: 28, fontWeight: 'bold', color: Palette.primary_text },
});
