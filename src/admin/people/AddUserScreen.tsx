import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { StaffUser } from '../../api/user';
import { AppConfig, Edition } from '../../core/config';
import { CheckBox } from '../../ui/CheckBox';
import { emailInput, Labelled } from '../../ui/Field';
import { FormField, FormScreen, FormSelect, Place } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { LoadingOrFailed } from '../../ui/ListView';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { Ink, Palette } from '../../ui/palette';
import { Segments } from '../../ui/Segments';
import { CommonStyles } from '../../ui/styles';
import { AddUser } from './AddUser';

const GENDERS = [
  { value: 1, label: 'Masculino' },
  { value: 2, label: 'Femenino' },
];

export default observer(function AddUserScreen({ user }: { user: StaffUser | null }) {
  const [screen] = useState(() => new AddUser(user));
  const { form, roles } = screen;
  useEffect(() => void roles.start(), [roles]);
  return (
    <FormScreen
      title={`${user ? 'Editar' : 'Agregar'} usuario`}
      form={form}
      onBack={() => void screen.leave()}
      onSave={roles.value ? () => void screen.addUser() : undefined}
      waiting={!roles.value && <LoadingOrFailed failed={roles.failed} onRetry={() => void roles.start()} />}
    >
      <PhotoSlot photo={screen.photo} folder={UploadPaths.USER_URL} fallback="account" />
      <FormField
        form={form}
        name="name"
        label="Nombre completo"
        placeholder="Nombre completo"
        required
        autoCapitalize="words"
      />
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="identification"
          half
          label="Identificación"
          placeholder="Identificación"
          autoCapitalize="none"
        />
        <FormField form={form} name="phone" half label="Teléfono" placeholder="Teléfono" inputMode="tel" />
      </View>
      <Segments
        label="Género"
        choices={GENDERS}
        value={whole(form.values.gender)}
        onChange={(gender) => form.set('gender', gender)}
      />
      <View style={CommonStyles.columns}>
        <FormSelect form={form} name="role_index" half label="Tipo de usuario" required items={roles.value ?? []} />
        <FormField
          form={form}
          name="email"
          half
          label="Correo electrónico"
          placeholder="Correo electrónico"
          required
          {...emailInput}
        />
      </View>
      {!user && (
        <View style={CommonStyles.columns}>
          <Password screen={screen} name="password" label="Contraseña" />
          <Password screen={screen} name="confirm_password" label="Confirmar Contraseña" />
        </View>
      )}
      <FormField form={form} name="address" label="Dirección" placeholder="Dirección" multiline />
      <Companies screen={screen} />
    </FormScreen>
  );
});

interface PasswordProps {
  screen: AddUser;
  name: 'password' | 'confirm_password';
  label: string;
}

const Password = observer(function Password({ screen, name, label }: PasswordProps) {
  return (
    <FormField
      form={screen.form}
      name={name}
      half
      label={label}
      placeholder={label}
      required
      secureTextEntry
      autoCapitalize="none"
      autoComplete="new-password"
      onChangeText={(text) => screen.setPassword(name, text)}
    >
      {screen.validate_password && <Icon name="check-circle" color={Ink.go} />}
    </FormField>
  );
});

const Companies = observer(function Companies({ screen }: { screen: AddUser }) {
  const { companies } = screen.form.values;
  const wrong = screen.form.marks.companies;
  const clinic = AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR;
  if (companies.length < 2) return null;
  return (
    <Place name="companies">
      <Labelled label={clinic ? 'Clínicas' : 'Empresas'} required error={wrong}>
        <Text style={styles.note}>(Selecciona {clinic ? 'clínica' : 'empresa'} a la que pertence)</Text>
        <View style={[styles.companies, !!wrong && { borderColor: Palette.danger }]}>
          <CheckBox label="Seleccionar todas" checked={screen.selected_all} onPress={screen.selectAll} />
          <View style={CommonStyles.separator} />
          {companies.map(({ id, name, selected }, position) => (
            <CheckBox key={id} label={name} checked={selected === 1} onPress={() => screen.setCompany(position)} />
          ))}
        </View>
      </Labelled>
    </Place>
  );
});

const styles = StyleSheet.create({
  note: { fontSize: 14, color: Ink.faint, marginBottom: 6 },
  companies: {
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
    paddingHorizontal: 12,
    paddingVertical: 4,
  },
});
