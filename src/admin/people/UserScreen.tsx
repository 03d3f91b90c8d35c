/*
 * Draws the staff list of one company at a time, with a dialog for new passwords. The screen makes
 * one Users object and hands it to the rows and the dialog, so they share its state: a tap on
 * "Cambiar Contraseña" in a row sets `user` there, and that opens the dialog. Users checks the
 * right for each row action and sends the requests.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { UploadPaths } from '../../api/paths';
import type { StaffUser } from '../../api/user';
import type { SceneInputs } from '../../core/scenes';
import { getPermission } from '../../core/session';
import { DialogCard } from '../../ui/DialogCard';
import { newPassword } from '../../ui/Field';
import { FormField } from '../../ui/FormScreen';
import { ListRow } from '../../ui/ListRow';
import { ListScreen } from '../../ui/ListScreen';
import { Users } from './Users';

export default observer(function UserScreen({ company_index }: SceneInputs['user']) {
  // The initializer runs at the first render only, so loaded rows and typed texts outlive later
  // renders. Another company_index given to the mounted screen makes no new Users.
  const [users] = useState(() => new Users(company_index));
  return (
    <ListScreen
      title="Usuarios"
      onAdd={getPermission('adduser') && users.add}
      addIcon="account-plus"
      companies={users.companies}
      search
      list={users.list}
      keyOf={({ id }) => id}
      icon="account-group"
      empty="No hay usuarios registrados"
      renderRow={(user) => <Row user={user} users={users} />}
    >
      <PasswordDialog users={users} />
    </ListScreen>
  );
});

/** Whoever may do one of these things sees all of them, and is told at the others. */
const RIGHTS = ['edituser', 'deleteuser', 'editemailandpassword'];

/**
 * The condition only decides whether the row has a menu; each entry's method in Users checks its
 * own right again. With just 'deleteuser', a tap on "Editar" ends in a warning.
 */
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
  // Called by the button and by the keyboard's submit key. The button is disabled while the form
  // is locked, the key is not, so resetPassword has to test the lock itself.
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
