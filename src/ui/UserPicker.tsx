/*
 * Shows the users of a company in a panel over the screen and hands the pressed one to the caller.
 * `UserPicker` supplies the portal and the overlay, and `Picker` inside them owns the list. The
 * search field and the list view work on the same `PagedList`, which fetches its pages through
 * `getUsers`.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { asList } from '../api/answers';
import { UploadPaths } from '../api/paths';
import type { Company } from '../api/session';
import { getUsers, type StaffUser } from '../api/user';
import { PagedList } from '../core/PagedList';
import { toast } from '../platform/dialogs';
import { HeaderBar } from './HeaderBar';
import { ListView } from './ListView';
import { Overlay } from './Overlay';
import { Picture } from './Picture';
import { Portal } from './Portal';
import { Palette } from './palette';
import { SearchField } from './SearchField';
import { useShape } from './shape';
import { spoken } from './spoken';
import { CommonStyles } from './styles';

/**
 * `UserPicker` uses up `visible` itself and hands all the rest on to `Picker`.
 */
interface Props {
  visible: boolean;
  /**
   * Only the id is needed, so a whole company record is not required.
   */
  company: Pick<Company, 'id'>;
  /** The screen closes the picker, when it has done what the choice is for. */
  selectUser: (user: StaffUser) => void;
  /**
   * Called by the back button of the header as well as by the overlay.
   */
  close: () => void;
}

/** Picks somebody who works for the company, over the screen that needs one. */
export const UserPicker = ({ visible, ...props }: Props) => (
  <Portal>
    <Overlay visible={visible} side="right" onClose={props.close}>
      <Picker {...props} />
    </Overlay>
  </Portal>
);

/**
 * The list lives here and not in `UserPicker`, so its rows and search last just as long as the
 * overlay keeps its content mounted.
 */
const Picker = observer(function Picker({ company, selectUser, close }: Omit<Props, 'visible'>) {
  const { width } = useShape();
  // Built in the state's initializer, so that a new render doesn't start over with an empty list.
  // It keeps the `company` of the first render: for another company the picker has to be mounted
  // anew.
  const [users] = useState(
    () =>
      new PagedList<StaffUser>({
        items: 50,
        // The search text goes along with the page number; nothing is filtered here among the rows
        // already loaded.
        load: async (search, page) => asList<StaffUser>(await getUsers(search, company.id, page)),
        onLastPage: () => toast.note('¡No hay mas usuarios que mostrar!'),
      }),
  );
  // `users` never changes, so this runs once for a mount. `void` drops the promise, which React
  // would otherwise take for a cleanup function.
  useEffect(() => void users.start(), [users]);
  return (
    <View style={[styles.screen, { width }]} role="dialog" aria-label="Usuarios">
      <HeaderBar title="Usuarios" onBack={close} />
      <SearchField list={users} />
      <ListView
        list={users}
        keyOf={({ id }) => id}
        icon="account-off-outline"
        empty="No hay usuarios que mostrar"
        renderRow={(user) => (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={spoken(user.name, user.role_name)}
            onPress={() => selectUser(user)}
            style={({ pressed }) => [styles.row, pressed && CommonStyles.pressed]}
          >
            <Picture
              folder={UploadPaths.USER_URL}
              file={user.photo_url}
              fallback="account"
              size={44}
              style={CommonStyles.imageContainer}
            />
            <View style={CommonStyles.fill}>
              <Text style={CommonStyles.text} numberOfLines={2}>
                {user.name}
              </Text>
              <Text style={CommonStyles.note}>{user.role_name}</Text>
            </View>
          </Pressable>
        )}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'white' },
  row: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
});
