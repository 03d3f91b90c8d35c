import { observer } from 'mobx-react-lite';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { filled } from '../ui/contrast';
import { emailInput, Field } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { person } from './person';
import type { QuickCustomer } from './QuickCustomer';

interface Props {
  form: QuickCustomer;
  /** The form was opened because the customer lacks data. */
  incomplete: boolean;
}

export const QuickCustomerForm = observer(function QuickCustomerForm({ form, incomplete }: Props) {
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form} style={CommonStyles.fill}>
      {incomplete && (
        <View style={styles.banner} role="alert">
          <Text style={styles.lacking}>¡El {person()} no cumple con la informacion requerida!</Text>
          <Text style={styles.advice}>Actualice la información del {person()}</Text>
        </View>
      )}
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          <Field
            label="Identificación"
            required
            placeholder="Identificación"
            autoFocus={!form.identification}
            autoCorrect={false}
            returnKeyType="search"
            value={form.identification}
            onChangeText={form.setIdentification}
            onSubmitEditing={form.getCustomerHacienda}
            error={form.identification_error && '¡Debe de digitar el número de identificación!'}
          >
            {form.searches && <Lookup busy={form.lookup.searching} onPress={form.getCustomerHacienda} />}
          </Field>
        </View>
        <View style={CommonStyles.column}>
          <SelectField
            label="Tipo de identificación"
            required
            items={form.types.value ?? []}
            index={form.identification_type_index}
            onSelect={form.selectType}
            error={form.identification_type_index_error && '¡Debe seleccionar el tipo de identificación!'}
          />
        </View>
      </View>
      <Field
        label="Nombre completo"
        required
        placeholder="Nombre completo"
        autoCapitalize="words"
        value={form.name}
        onChangeText={form.setName}
        error={form.name_error && '¡Debe escribir el nombre completo!'}
      />
      <Field
        label="Correo electrónico"
        required
        placeholder="Correo electrónico"
        {...emailInput}
        value={form.email}
        onChangeText={form.setEmail}
        error={form.email_error && '¡Debe escribir un correo electrónico válido!'}
      />
      <Field label="Teléfono" placeholder="Teléfono" inputMode="tel" value={form.phone} onChangeText={form.setPhone} />
    </ScrollView>
  );
});

/** Asks the tax authority whose number this is. */
const Lookup = ({ busy, onPress }: { busy: boolean; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel="Buscar identificación"
    aria-busy={busy}
    onPress={onPress}
    style={({ pressed }) => [styles.lookup, pressed && CommonStyles.pressed]}
  >
    {busy ? <ActivityIndicator color={ink} /> : <Icon name="magnify" size={28} color={ink} />}
  </Pressable>
);

const { surface, ink } = filled(Palette.main);

const styles = StyleSheet.create({
  form: { padding: 16, width: '100%', maxWidth: 840, alignSelf: 'center' },
  banner: { backgroundColor: Palette.alert_danger, borderRadius: 10, padding: 14, marginBottom: 16, gap: 4 },
  lacking: { fontSize: 17, fontWeight: 'bold', color: Ink.stop, textAlign: 'center' },
  advice: { fontSize: 16, color: Ink.soft, textAlign: 'center' },
  lookup: {
    width: 60,
    alignSelf: 'stretch',
    marginRight: -12,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopRightRadius: 8,
    borderBottomRightRadius: 8,
    backgroundColor: surface,
  },
});
