/*
 * Draws the form for adding or editing a provider, with one tab for general data and four for
 * lists of details. One AddProvider object, made when the screen mounts, holds the form values,
 * the current tab and the state of both dialogs. Every part below receives that object, or the
 * agent editor taken from it, and hands user actions back to it, so the parts keep no state of
 * their own. The agent dialog and the company dialog lie beside the form and open according to
 * that object, whichever tab is shown.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { Provider } from '../api/provider';
import type { Company } from '../api/session';
import { DialogCard } from '../ui/DialogCard';
import { FormField, FormScreen } from '../ui/FormScreen';
import { Icon } from '../ui/Icon';
import { PhotoSlot } from '../ui/PhotoSlot';
import { Segments } from '../ui/Segments';
import { CommonStyles } from '../ui/styles';
import { BottomTabStrip, type Tab } from '../ui/TabStrip';
import { Toggle, ToggleRow } from '../ui/Toggle';
import { AddProvider } from './providers/AddProvider';
import type { AgentEditor } from './providers/agents';
import { AddHead, EmptyRows, IconButton, RowsEditor } from './providers/RowsEditor';

/**
 * The order matters: the screen picks its content by position, so 0 must stay the general form and
 * 4 the agents. Moving an entry here without changing the tab checks would put a title over the
 * wrong content.
 */
const tabs: Tab[] = [
  { title: 'General', icon: 'information' },
  { title: 'Teléfonos', icon: 'phone' },
  { title: 'Cuentas', icon: 'cash' },
  { title: 'Correos', icon: 'email' },
  { title: 'Agentes', icon: 'account' },
];

interface Props {
  screen: AddProvider;
}

interface Inputs {
  /**
   * Null means a new provider. The title is chosen by this alone, and AddProvider receives the
   * same value.
   */
  provider: Provider | null;
  companies: Company[];
  company_index: number;
}

export default observer(function AddProviderScreen({ provider, companies, company_index }: Inputs) {
  // The initializer runs once per mount, so typed values survive re-rendering. For the same
  // reason, props that change later do not reach the object; showing another provider takes a new
  // mount, for instance through another key.
  const [screen] = useState(() => new AddProvider(provider, companies, company_index));
  const { form, tab } = screen;
  // Required is set only on tab 0. The results of leave and save are dropped with void, so nothing
  // here waits for them or handles a rejection. Methods such as selectTab, closeEditor and
  // keepAgent are passed without their object, so they must be bound to it in AddProvider. The
  // agent form is rendered only while an editor exists, since it reads the form and photo straight
  // from it.
  return (
    <>
      <FormScreen
        title={provider ? 'Editar Proveedor' : 'Agregar Proveedor'}
        form={form}
        required={tab === 0}
        onBack={() => void screen.leave()}
        onSave={() => void screen.save()}
        tab={tab}
        footer={<BottomTabStrip index={tab} data={tabs} onSelect={screen.selectTab} />}
      >
        {tab === 0 && <Info screen={screen} />}
        {tab === 1 && (
          <RowsEditor
            screen={screen}
            list="phones"
            title="Teléfonos"
            empty="No posee teléfonos registrados"
            columns={[
              { name: 'phone_number', label: 'Número', inputMode: 'tel' },
              { name: 'extension', label: 'Extensión', inputMode: 'tel' },
            ]}
          />
        )}
        {tab === 2 && (
          <RowsEditor
            screen={screen}
            list="accounts"
            title="Cuentas Bancarias"
            empty="No posee cuentas registradas"
            columns={[
              { name: 'banking_entity', label: 'Entidad Bancaria' },
              { name: 'account_number', label: 'Número de cuenta' },
            ]}
          />
        )}
        {tab === 3 && (
          <RowsEditor
            screen={screen}
            list="emails"
            title="Correos electrónicos"
            empty="No posee correos electrónicos registrados"
            columns={[{ name: 'email_address', label: 'Email', inputMode: 'email' }]}
          />
        )}
        {tab === 4 && <Agents screen={screen} />}
      </FormScreen>
      <DialogCard
        visible={screen.editor !== null}
        title="Agregar Agente"
        onClose={screen.closeEditor}
        action={{ label: 'Agregar', onPress: screen.keepAgent }}
      >
        {screen.editor && <AgentForm editor={screen.editor} />}
      </DialogCard>
      <Companies screen={screen} />
    </>
  );
});

/**
 * The values 0 and 1 stand for a boolean in the form. A truthy provider_type shows 1, Crédito;
 * choosing 0, Contado, stores false, because the handler stores the result of value === 1.
 */
const TYPES = [
  { value: 0, label: 'Contado' },
  { value: 1, label: 'Crédito' },
];

const Info = observer(function Info({ screen: { form, photo } }: Props) {
  return (
    <>
      <PhotoSlot photo={photo} folder={UploadPaths.PROVIDER_URL} fallback="truck-outline" />
      <FormField form={form} name="company_name" label="Nombre de la empresa" placeholder required />
      <View style={CommonStyles.columns}>
        <FormField form={form} name="ced_juridical" label="Cédula Jurídica" placeholder half />
        <FormField form={form} name="social_reason" label="Razón Social" placeholder half />
      </View>
      <Segments
        label="Tipo de Proveedor"
        choices={TYPES}
        value={form.values.provider_type ? 1 : 0}
        onChange={(value) => form.set('provider_type', value === 1)}
      />
      <FormField form={form} name="address" label="Dirección" multiline />
      <FormField form={form} name="observation" label="Observaciones" multiline />
    </>
  );
});

const Agents = observer(function Agents({ screen }: Props) {
  // Agents are addressed by their position in this array, and null asks the editor for a new one.
  // With three agents, removing position 0 moves the second to 0, and the next render gives its
  // buttons that new position. An index kept across a removal would point to another agent.
  const { agents } = screen.form.values;
  return (
    <>
      <AddHead title="Agentes" onAdd={() => screen.editAgent(null)} />
      {agents.length === 0 && <EmptyRows text="No posee agentes registrados" />}
      {agents.map(({ image, name, email }, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two agents may have one name, and the rows hold nothing themselves
        <View key={position} style={styles.agent}>
          {image ? (
            <Image source={image} style={styles.picture} />
          ) : (
            <View style={[styles.picture, styles.nobody]}>
              <Icon name="account" size={30} color="#8a8f94" />
            </View>
          )}
          <View style={CommonStyles.fill}>
            <Text style={CommonStyles.text}>{name}</Text>
            <Text style={CommonStyles.note}>{email}</Text>
          </View>
          <IconButton icon="pencil" label={`Editar ${name}`} onPress={() => screen.editAgent(position)} />
          <IconButton
            icon="delete"
            label={`Quitar ${name}`}
            danger
            onPress={() => screen.removeRow('agents', position)}
          />
        </View>
      ))}
    </>
  );
});

/**
 * Edits the values of the editor and not the agent list itself; the dialog's button calls
 * keepAgent for that. The photo slot gets the customer folder here, unlike the provider's own
 * photo, which gets the provider folder.
 */
const AgentForm = ({ editor: { form, photo } }: { editor: AgentEditor }) => (
  <>
    <PhotoSlot photo={photo} folder={UploadPaths.CUSTOMER_URL} fallback="account" />
    <FormField form={form} name="name" label="Nombre" placeholder icon="account" required />
    <FormField
      form={form}
      name="email"
      label="Correo electrónico"
      placeholder
      icon="email"
      inputMode="email"
      autoCapitalize="none"
    />
    <FormField form={form} name="phone" label="Teléfono" placeholder icon="phone" inputMode="tel" />
  </>
);

/**
 * The switches show membership in screen.selected by company id, and a change only calls
 * toggleCompany. Confirming is a separate step through confirmCompanies, while closing goes to
 * closeCompanies.
 */
const Companies = observer(function Companies({ screen }: Props) {
  return (
    <DialogCard
      visible={screen.choosing}
      title="Compañías"
      onClose={screen.closeCompanies}
      action={{ label: 'Guardar', onPress: () => void screen.confirmCompanies() }}
    >
      <Text style={[CommonStyles.text, styles.question]}>Seleccione las compañías a las que pertence el proveedor</Text>
      {screen.companies.map(({ id, name, ced_juridical }) => (
        <ToggleRow key={id} style={styles.company}>
          <View style={CommonStyles.fill}>
            <Text style={CommonStyles.text}>{name}</Text>
            <Text style={CommonStyles.note}>{ced_juridical}</Text>
          </View>
          <Toggle label={name} value={screen.selected.has(id)} onChange={() => screen.toggleCompany(id)} />
        </ToggleRow>
      ))}
    </DialogCard>
  );
});

/**
 * The picture style gives the photo and its placeholder the same 48 by 48 box, so names line up
 * whether or not an agent has an image.
 */
const styles = StyleSheet.create({
  agent: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 68 },
  picture: { width: 48, height: 48, borderRadius: 8 },
  nobody: { alignItems: 'center', justifyContent: 'center', backgroundColor: '#f1f3f4' },
  question: { marginBottom: 8 },
  company: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 60 },
});
