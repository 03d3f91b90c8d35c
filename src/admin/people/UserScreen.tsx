import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import type { StaffUser } from '../../api/user';
import { router } from '../../core/router';
import { getPermission } from '../../core/session';
import { useBackButton } from '../../platform/backButton';
import { CompanyBar } from '../../ui/CompanyBar';
import { DialogCard } from '../../ui/DialogCard';
import { newPassword } from '../../ui/Field';
import { FormField } from '../../ui/FormScreen';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { ListRow } from '../../ui/ListRow';
import { ListView } from '../../ui/ListView';
import { SearchField } from '../../ui/SearchField';
import { CommonStyles } from '../../ui/styles';
import { Users } from './Users';

const leave = () => {
  router.replace('home');
  return true;
};

export default observer(function UserScreen() {
  const [users] = useState(() => new Users());
  const { list } = users;
  useEffect(() => void list.start(), [list]);
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="Usuarios" onBack={leave}>
        {getPermission('adduser') && <HeaderButton label="Agregar" icon="account-plus" onPress={users.add} />}
      </HeaderBar>
      <CompanyBar
        index={list.filter.company_index}
        onSelect={users.selectCompany}
        companies={users.companies.length > 0 ? users.companies : undefined}
      />
      <SearchField list={list} />
      <ListView
        list={list}
        keyOf={({ id }) => id}
        icon="account-group"
        empty="No hay usuarios registrados"
        renderRow={(user) => <Row user={user} users={users} />}
      />
      <PasswordDialog users={users} />
    </View>
  );
});

/** Whoever may do one of these things sees all of them, and is told at the others. */
const RIGHTS = ['edituser', 'deleteuser', 'editemailandpassword'];

const Row = ({ user, users }: { user: StaffUser; users: Users }) => (
  <ListRow
    name={user.name}
    picture={{ folder: UploadPaths.USER_URL, file: user.photo_url, fallback: 'account' }}
    notes={[user.role_name]}
    entries={
      RIGHTS.some(getPermission) && [
        { label: 'Editar', icon: 'pencil', onPress: () => users.edit(user) },
        { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void users.remove(user) },
        { label: 'Cambiar Contraseña', icon: 'lock-reset', onPress: () => users.openPassword(user) },
      ]
    }
  />
);

const PasswordDialog = observer(function PasswordDialog({ users }: { users: Users }) {
  const { password: form, user } = users;
  const save = () => void users.resetPassword();
  return (
    <DialogCard
      visible={user !== null}
      title={user?.name ?? ''}
      onClose={users.closePassword}
      action={{ label: 'Guardar', onPress: save, disabled: form.locked }}
    >
      <FormField form={form} name="password" label="Contraseña nueva" placeholder {...newPassword} autoFocus />
      <FormField
        form={form}
        name="confirm_password"
        label="Confirmar contraseña"
        placeholder="Confirmar Contraseña"
        {...newPassword}
        onSubmitEditing={save}
      />
    </DialogCard>
  );
});

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
});
