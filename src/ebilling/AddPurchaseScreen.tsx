/*
 * Shows the form for a purchase and keeps what is chosen in the component's own state. The form
 * itself stays on screen while an activity or a supplier is picked: a press on one of the two
 * choice fields names a picker, that picker becomes visible, and its answer is stored before it is
 * closed again. The supplier depends on the company, so the two change together, while the
 * activity and the notes survive a change of company.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { EconomicActivity } from '../api/pos';
import type { PurchaseProvider } from '../api/provider';
import { Form } from '../core/Form';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { CheckBox } from '../ui/CheckBox';
import { CompanyField } from '../ui/CompanyField';
import { Field, fieldStyles, Labelled } from '../ui/Field';
import { FormScreen } from '../ui/FormScreen';
import { Icon } from '../ui/Icon';
import { Ink } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { EconomicActivityPicker } from './EconomicActivityPicker';
import { ProviderPicker } from './ProviderPicker';

const nothing = () => undefined;

/** The first steps of a purchase. It can't be saved yet. */
export default function AddPurchaseScreen() {
  // The initialiser runs on the first render only, so every later render hands the same Form to
  // the screen. A plain `new Form({})` here would make another one each time something is typed.
  const [form] = useState(() => new Form({}));
  // A position in storedCompanies(), not a company's id. The supplier picker gets the id looked up
  // from it: position 1 gives the id of the second company, and 0 is passed where there is no
  // company at that position.
  const [company_index, setCompany] = useState(0);
  const [activity, setActivity] = useState<EconomicActivity | null>(null);
  const [notes, setNotes] = useState('');
  const [provider, setProvider] = useState<PurchaseProvider | null>(null);
  // One value serves both pickers, so they can't be visible at once; null hides both.
  const [picking, setPicking] = useState<'activity' | 'provider' | null>(null);
  return (
    <View style={CommonStyles.screen}>
      <FormScreen title="Agregar compra" form={form} onBack={() => router.replace('purchase')} onSave={nothing}>
        <Text style={styles.title}>Datos generales</Text>
        <Labelled label="Tipo de documento electrónico">
          <Text style={CommonStyles.text}>Factura electrónica de compra</Text>
        </Labelled>
        <CompanyField
          label="Seleccione compañía"
          index={company_index}
          onSelect={(index) => {
            setCompany(index);
            // Another company has other suppliers.
            setProvider(null);
          }}
        />
        <Marks label="Tipo de pago" names={['Contado', 'Crédito']} />
        <Marks label="Método de pago" names={['Efectivo', 'Tarjeta', 'Cheque', 'Transferencia bancaria']} />
        <PickField
          label="Actividad económica"
          required
          empty="Seleccionar opción"
          onPress={() => setPicking('activity')}
        >
          {activity?.name}
        </PickField>
        <Field label="Notas" placeholder="Notas" multiline value={notes} onChangeText={setNotes} />
        <Text style={styles.title}>Proveedor</Text>
        <PickField label="Seleccionar proveedor" empty="Seleccionar proveedor" onPress={() => setPicking('provider')}>
          {provider?.provider_name}
        </PickField>
      </FormScreen>
      <EconomicActivityPicker
        visible={picking === 'activity'}
        onSelect={(chosen) => {
          // The choice is kept and the picker hidden in one handler. Closing without a choice only
          // resets `picking`, so an earlier activity stays.
          setActivity(chosen);
          setPicking(null);
        }}
        onClose={() => setPicking(null)}
      />
      <ProviderPicker
        visible={picking === 'provider'}
        company_id={storedCompanies()[company_index]?.id ?? 0}
        onSelect={(chosen) => {
          setProvider(chosen);
          setPicking(null);
        }}
        onClose={() => setPicking(null)}
      />
    </View>
  );
}

/** The first one holds; nothing else can be chosen yet. */
const Marks = ({ label, names }: { label: string; names: string[] }) => (
  <Labelled label={label} required>
    <View style={CommonStyles.columns}>
      {names.map((name, position) => (
        <View key={name} style={CommonStyles.column}>
          <CheckBox label={name} checked={position === 0} onPress={nothing} />
        </View>
      ))}
    </View>
  </Labelled>
);

interface PickProps {
  label: string;
  required?: boolean;
  /**
   * Shown in a faint colour as long as nothing has been chosen.
   */
  empty: string;
  onPress: () => void;
  /**
   * The name of what was chosen. Undefined and an empty string both count as no choice, since the
   * field tests it for being falsy.
   */
  children: ReactNode;
}

/**
 * Looks like an input but is a button: a press calls onPress, and the value changes only when the
 * parent passes other children. A long name is cut to one line.
 */
const PickField = ({ label, required, empty, onPress, children }: PickProps) => (
  <Labelled label={label} required={required}>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [fieldStyles.box, pressed && CommonStyles.pressed]}
    >
      <Text style={[CommonStyles.text, CommonStyles.fill, !children && { color: Ink.faint }]} numberOfLines={1}>
        {children || empty}
      </Text>
      <Icon name="chevron-down" color={Ink.faint} />
    </Pressable>
  </Labelled>
);

const styles = StyleSheet.create({ title: { fontSize: 18, fontWeight: 'bold', marginBottom: 12 } });
