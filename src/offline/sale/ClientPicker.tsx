/*
 * Lets the user pick a stored client, or enter or correct one, in an overlay from the right.
 * Clients holds the tab, the list, the form and the one being edited, so the header, the tab strip
 * and both pages follow the same state. A chosen or newly saved client goes out through Clients'
 * select callback. Nothing here closes the overlay after that; onClose serves only the overlay
 * itself and the back arrow.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Keyboard, ScrollView, StyleSheet, Text, View } from 'react-native';
import { OfflineLookupTables } from '../../core/lookupTables';
import { Avatar } from '../../ui/Avatar';
import { EmptyState } from '../../ui/EmptyState';
import { emailInput } from '../../ui/Field';
import { FormField, FormSelect, RequiredNote } from '../../ui/FormScreen';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { ListRow } from '../../ui/ListRow';
import { ListView } from '../../ui/ListView';
import { Overlay } from '../../ui/Overlay';
import { Ink, Palette } from '../../ui/palette';
import { SearchField } from '../../ui/SearchField';
import { useCramped, useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { BottomTabStrip, type Tab } from '../../ui/TabStrip';
import type { Clients } from './Clients';

interface Props {
  clients: Clients;
  visible: boolean;
  onClose: () => void;
}

/**
 * The order matters: clients.tab is an index into it, with 0 for the list and 1 for the form.
 * Clients sets 1 itself when a correction begins, and the empty list's button selects 1 as well.
 */
const TABS: Tab[] = [
  { icon: 'account-group', title: 'Clientes' },
  { icon: 'account-plus', title: 'Agregar' },
];

/** Chooses a client of this device, or makes one, over the screen that needs one. */
export const ClientPicker = ({ visible, ...props }: Props) => (
  <Overlay visible={visible} side="right" onClose={props.onClose}>
    <Picker {...props} />
  </Overlay>
);

/**
 * Loads the list when it is mounted. The title follows clients.edited, not the tab, so the form is
 * headed 'Editar cliente' only during a correction.
 */
const Picker = observer(function Picker({ clients, onClose }: Omit<Props, 'visible'>) {
  useEffect(() => void clients.list.start(), [clients]);
  const { width } = useShape();
  const [cramped, onLayout] = useCramped();
  const save = () => {
    // What is wrong in the form must not stay below the keyboard.
    Keyboard.dismiss();
    // Serves new and corrected clients alike: add updates the edited one if there is one and
    // inserts otherwise. It returns without saving when the form does not pass or a save is
    // already running.
    void clients.add();
  };
  // The save button needs both the form's tab and the permission to add. Without the permission
  // the tab can still be opened, but shows a notice instead of the form.
  const adds = clients.tab === 1;
  return (
    <View style={[styles.screen, { width }]} onLayout={onLayout} role="dialog" aria-label="Clientes">
      <HeaderBar title={clients.edited ? 'Editar cliente' : 'Clientes'} onBack={onClose}>
        {adds && clients.adds && <HeaderButton label="Guardar" icon="content-save" onPress={save} />}
      </HeaderBar>
      {adds ? <NewClient clients={clients} /> : <List clients={clients} />}
      {!cramped && <BottomTabStrip index={clients.tab} data={TABS} onSelect={clients.selectTab} />}
    </View>
  );
});

/**
 * A tap chooses the client. The row's menu depends on mayChange, which requires a cart, the
 * permission to add and a client that only this device has; for others entries is false. Editing
 * and removing also stop with a warning while sent clients await confirmation.
 */
const List = ({ clients }: { clients: Clients }) => (
  <>
    <SearchField list={clients.list} />
    <ListView
      list={clients.list}
      keyOf={({ id }) => id}
      icon="account-search"
      empty="No hay clientes que mostrar"
      add={{ label: 'Agregar cliente', onPress: () => clients.selectTab(1) }}
      renderRow={(client) => (
        <ListRow
          name={client.name}
          picture={<Avatar folder="" file={null} name={client.name} size={44} round />}
          notes={[`Telefono: ${client.whatsapp_number ?? ''}`]}
          onPress={() => clients.choose(client)}
          entries={
            clients.mayChange(client) && [
              { label: 'Editar', icon: 'pencil', onPress: () => clients.edit(client) },
              { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void clients.remove(client) },
            ]
          }
        />
      )}
    />
  </>
);

const NewClient = observer(function NewClient({ clients }: { clients: Clients }) {
  // The form belongs to Clients and outlives this component, so a half-written new client is still
  // there after a look at the list. Leaving a correction by the tabs empties it instead. The type
  // is kept as a position in OfflineLookupTables.identification_type and turned into an id on
  // saving, so the select must offer that same table in the same order. The phone is the one field
  // that is not checked.
  const { form } = clients;
  if (!clients.adds) return <EmptyState icon="account-lock" text="No tiene permisos para agregar clientes" />;
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form} style={CommonStyles.fill}>
      <RequiredNote />
      <Text style={styles.notice}>
        El cliente será agregado en la base de datos local, para que los cambios se reflejen en el módulo con conexión
        debe de <Text style={styles.bold}>Sincronizar clientes</Text>
      </Text>
      <FormField
        form={form}
        name="name"
        label="Nombre completo"
        placeholder="Nombre Completo"
        required
        autoCapitalize="words"
      />
      <View style={CommonStyles.columns}>
        <FormSelect
          form={form}
          name="type"
          label="Tipo de identificación"
          placeholder="Seleccione una opción"
          required
          half
          items={OfflineLookupTables.identification_type}
        />
        <FormField
          form={form}
          name="identification"
          label="Identificación"
          placeholder="Identificación"
          required
          half
          autoCorrect={false}
        />
      </View>
      <View style={CommonStyles.columns}>
        <FormField form={form} name="phone" label="Teléfono" placeholder="Telefono" inputMode="tel" half />
        <FormField
          form={form}
          name="email"
          label="Correo electrónico"
          placeholder="Correo electrónico"
          required
          half
          {...emailInput}
        />
      </View>
    </ScrollView>
  );
});

/**
 * The form fills narrow screens and stays centred at 840 on wider ones.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'white' },
  form: { padding: 16, width: '100%', maxWidth: 840, alignSelf: 'center' },
  notice: {
    fontSize: 15,
    color: Ink.soft,
    backgroundColor: Palette.alert_warning,
    borderRadius: 8,
    padding: 10,
    marginBottom: 16,
  },
  bold: { fontWeight: 'bold' },
});
