/*
 * Lays out the form for adding or editing a user and passes what is typed and pressed to one
 * AddUser object. Most fields write straight to its form; passwords and company boxes go through
 * its methods, because a change there also affects a mark or the "select all" box. The password
 * fields appear only for a new user.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import { AppConfig, Edition } from '../../core/config';
import type { SceneInputs } from '../../core/scenes';
import { CheckBox } from '../../ui/CheckBox';
import { CompanyBoxes } from '../../ui/CompanyBoxes';
import { emailInput, newPassword } from '../../ui/Field';
import { FormField, FormScreen, FormSelect } from '../../ui/FormScreen';
import { GenderField } from '../../ui/GenderField';
import { Icon } from '../../ui/Icon';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { AddUser } from './AddUser';

export default observer(function AddUserScreen({ user, company_index }: SceneInputs['addUser']) {
  // Made once, so that what is typed outlives each render; other props given later do not replace
  // it.
  const [screen] = useState(() => new AddUser(user, company_index));
  const { form, roles } = screen;
  return (
    <FormScreen
      title={`${user ? 'Editar' : 'Agregar'} usuario`}
      form={form}
      onBack={() => void screen.leave()}
      onSave={() => void screen.addUser()}
      load={roles}
    >
      <PhotoSlot photo={screen.photo} folder={UploadPaths.USER_URL} fallback="account" />
      <FormField form={form} name="name" label="Nombre completo" placeholder required autoCapitalize="words" />
      <View style={CommonStyles.columns}>
        <FormField form={form} name="identification" half label="Identificación" placeholder autoCapitalize="none" />
        <FormField form={form} name="phone" half label="Teléfono" placeholder inputMode="tel" />
      </View>
      <GenderField value={form.values.gender} onChange={(gender) => form.set('gender', gender)} />
      <View style={CommonStyles.columns}>
        <FormSelect form={form} name="role_index" half label="Tipo de usuario" required items={roles.value ?? []} />
        <FormField form={form} name="email" half label="Correo electrónico" placeholder required {...emailInput} />
      </View>
      {!user && (
        <View style={CommonStyles.columns}>
          <Password screen={screen} name="password" label="Contraseña" />
          <Password screen={screen} name="confirm_password" label="Confirmar Contraseña" />
        </View>
      )}
      <FormField form={form} name="address" label="Dirección" placeholder multiline />
      <Companies screen={screen} />
    </FormScreen>
  );
});

interface PasswordProps {
  screen: AddUser;
  name: 'password' | 'confirm_password';
  label: string;
}

/**
 * Typing goes through setPassword, which compares both fields, and its handler stands after the
 * spread so that nothing in newPassword can replace it. The tick depends on both passwords, so it
 * appears in both fields at the same moment.
 */
const Password = observer(function Password({ screen, name, label }: PasswordProps) {
  return (
    <FormField
      form={screen.form}
      name={name}
      half
      label={label}
      placeholder
      required
      {...newPassword}
      onChangeText={(text) => screen.setPassword(name, text)}
    >
      {screen.validate_password && <Icon name="check-circle" color={Ink.go} />}
    </FormField>
  );
});

/**
 * The boxes must keep the order of the form's companies: setCompany takes a position, so sorting
 * or filtering them here would tick another company.
 */
const Companies = observer(function Companies({ screen }: { screen: AddUser }) {
  const { companies } = screen.form.values;
  // Changes the wording alone: a clinic and a company are handled alike.
  const clinic = AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR;
  return (
    <CompanyBoxes
      label={clinic ? 'Clínicas' : 'Empresas'}
      note={`(Selecciona ${clinic ? 'clínica' : 'empresa'} a la que pertence)`}
      error={screen.form.marks.companies}
      companies={companies.map(({ selected, ...company }) => ({ ...company, checked: selected === 1 }))}
      onPress={screen.setCompany}
    >
      <CheckBox label="Seleccionar todas" checked={screen.selected_all} onPress={screen.selectAll} />
      <View style={CommonStyles.separator} />
    </CompanyBoxes>
  );
});
