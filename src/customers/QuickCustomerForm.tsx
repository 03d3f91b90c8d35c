/*
 * Draws the short customer form over a QuickCustomer, which holds the values, the marks and the
 * loaded types; nothing is kept here. Typing goes through FormField into the shared form, choosing
 * a type goes through selectType, and both the search key and the magnifier start the same lookup.
 * Saving isn't offered here, so whoever shows the form has to provide it.
 */
import { observer } from 'mobx-react-lite';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { filled } from '../ui/contrast';
import { emailInput } from '../ui/Field';
import { FormField } from '../ui/FormScreen';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { person } from './person';
import type { QuickCustomer } from './QuickCustomer';

interface Props {
  customer: QuickCustomer;
  /** The form was opened because the customer lacks data. */
  incomplete: boolean;
}

/**
 * Has to be an observer: marks, types and the busy sign of the lookup change outside React, and
 * would otherwise not redraw it.
 */
export const QuickCustomerForm = observer(function QuickCustomerForm({ customer, incomplete }: Props) {
  const { form } = customer;
  // The number takes the focus only while it is empty, so somebody with a known number can be
  // corrected without the keyboard coming up for it. The search key starts the lookup in every
  // country, while the button depends on searches. Taps are handled with the keyboard open, so the
  // button works at the first touch.
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form} style={CommonStyles.fill}>
      {incomplete && (
        <View style={styles.banner} role="alert">
          <Text style={styles.lacking}>¡El {person()} no cumple con la informacion requerida!</Text>
          <Text style={styles.advice}>Actualice la información del {person()}</Text>
        </View>
      )}
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="identification"
          label="Identificación"
          required
          half
          placeholder
          autoFocus={!form.values.identification}
          autoCorrect={false}
          returnKeyType="search"
          onSubmitEditing={customer.getCustomerHacienda}
        >
          {customer.searches && <Lookup busy={customer.lookup.searching} onPress={customer.getCustomerHacienda} />}
        </FormField>
        <View style={CommonStyles.column}>
          <SelectField
            label="Tipo de identificación"
            required
            items={customer.types.value ?? []}
            index={customer.identification_type_index}
            onSelect={customer.selectType}
            error={form.marks.identification_type}
          />
        </View>
      </View>
      <FormField form={form} name="name" label="Nombre completo" required placeholder autoCapitalize="words" />
      <FormField form={form} name="email" label="Correo electrónico" required placeholder {...emailInput} />
      <FormField form={form} name="phone" label="Teléfono" placeholder inputMode="tel" />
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

/**
 * Must stand above the styles, which read surface as the module loads. Lookup can use ink from
 * further up because it reads it only when it renders.
 */
const { surface, ink } = filled(Palette.main);

/**
 * The form fills narrow screens and stops at 840 on wide ones: 1000 wide leaves 80 free on either
 * side, 400 wide leaves 368 for the fields after the padding of 16 on both sides.
 */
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
