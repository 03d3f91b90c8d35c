/*
 * Shows the cash registers of a company, and lets the user add one, assign a cashier to it or
 * delete it. The state lives in one Registers object, which is handed to the list, the bar for a
 * new name and the rows. Choosing to assign a register sets chosen, which opens the picker; the
 * selected user is then assigned to that register. Adding depends on the permission addcash, and
 * the two menu entries name the permission they need.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import type { CashRegister } from '../api/cash';
import { UploadPaths } from '../api/paths';
import type { StaffUser } from '../api/user';
import type { SceneInputs } from '../core/scenes';
import { getPermission } from '../core/session';
import { Button } from '../ui/Button';
import { FormField } from '../ui/FormScreen';
import { ListRow } from '../ui/ListRow';
import { ListScreen } from '../ui/ListScreen';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { SearchPicker } from '../ui/SearchPicker';
import { CommonStyles } from '../ui/styles';
import { Registers } from './Registers';

export default observer(function CashScreen({ company_index }: SceneInputs['cash']) {
  // Built once, when the screen appears: redrawing keeps the same object, and a later change of
  // company_index is not taken up here.
  const [registers] = useState(() => new Registers(company_index));
  // Read while drawing, so that the observer redraws the screen when a register is chosen or let
  // go. Null means that the picker is closed.
  const { chosen } = registers;
  return (
    <ListScreen
      title="Administración de cajas"
      onAdd={getPermission('addcash') && registers.showName}
      onCompany={registers.selectCompany}
      bar={registers.adding && <NewRegister registers={registers} />}
      list={registers.list}
      keyOf={({ id }) => id}
      icon="cash-register"
      empty="No tiene cajas registradas"
      renderRow={(register) => <Row register={register} registers={registers} />}
    >
      <SearchPicker
        visible={chosen !== null}
        title="Seleccionar usuario"
        items={registers.cashiers}
        empty="No tiene usuarios registrados"
        renderRow={renderCashier}
        onSelect={(user) => chosen && void registers.assign(chosen, user)}
        onClose={registers.stopChoosing}
      />
    </ListScreen>
  );
});

/**
 * An observer of its own, shown only while adding is set. The keyboard's submit key and the
 * Guardar button both call the same add.
 */
const NewRegister = observer(function NewRegister({ registers }: { registers: Registers }) {
  return (
    <View style={styles.name}>
      <View style={styles.nameField}>
        <FormField
          form={registers.form}
          name="name"
          placeholder="Nombre de la caja"
          autoCapitalize="words"
          autoFocus
          maxLength={80}
          onSubmitEditing={registers.add}
        />
      </View>
      <Button label="Cancelar" color={Palette.danger} kind="text" onPress={registers.hideName} />
      <Button label="Guardar" color={Ink.go} kind="outline" onPress={registers.add} />
    </View>
  );
});

/** Green while it is open; closed, red says that nobody works at it. */
const colorOf = (register: CashRegister): string => {
  // A state that is not set means open, whoever is assigned.
  if (!isSet(register.state)) return Ink.go;
  // A closed register with a user is amber. A name of blanks counts as no user, as it does in the
  // row's title.
  return register.user_name?.trim() ? AMBER : Ink.stop;
};

/**
 * May stand below colorOf, as it is read only when a row is drawn, after the whole module has run.
 */
const AMBER = '#9a5b00';

/**
 * The menu is disabled while the register is open, so assigning and deleting are offered for
 * closed ones only.
 */
const Row = ({ register, registers }: { register: CashRegister; registers: Registers }) => {
  const color = colorOf(register);
  return (
    <ListRow
      name={register.name}
      title={
        <Text>
          {register.name} ({register.user_name?.trim() || <Text style={{ color: Ink.stop }}>Sin asignar</Text>})
        </Text>
      }
      titleLines={4}
      notes={[
        <Text key="state">
          <Text style={[styles.state, { color }]}>{register.state_name}</Text> {register.date}
        </Text>,
      ]}
      style={[styles.register, { borderLeftColor: color }]}
      menuDisabled={!isSet(register.state)}
      entries={[
        { label: 'Asignar caja', icon: 'account-tie', needs: 'asigncash', onPress: () => registers.choose(register) },
        {
          label: 'Eliminar caja',
          icon: 'delete',
          needs: 'deletecash',
          danger: true,
          onPress: () => void registers.remove(register),
        },
      ]}
    />
  );
};

const renderCashier = ({ name, photo_url, role_name }: StaffUser) => (
  <View style={styles.cashier}>
    <Picture
      folder={UploadPaths.USER_URL}
      file={photo_url}
      fallback="account"
      size={44}
      style={CommonStyles.imageContainer}
    />
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.text}>{name}</Text>
      <Text style={CommonStyles.note}>{role_name}</Text>
    </View>
  </View>
);

/**
 * The name field asks for 320 and takes up spare width; in a narrow window the row wraps and the
 * buttons move below it.
 */
const styles = StyleSheet.create({
  name: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'flex-start',
    justifyContent: 'flex-end',
    columnGap: 8,
    padding: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
    backgroundColor: Palette.light,
  },
  nameField: { flexGrow: 1, flexShrink: 1, flexBasis: 320 },
  register: { borderLeftWidth: 8 },
  state: { fontSize: 15, fontWeight: 'bold' },
  cashier: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
});
