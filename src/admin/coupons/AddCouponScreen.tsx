/*
 * Shows the form in which a coupon is made or corrected, with a dialog for its colour. All state
 * lives in one `AddCoupon`; the components observe it and pass taps and typing back to it. Until
 * the first partners arrive, a loading or failed notice with a retry stands in for the form. Later
 * changes of company keep the form up, and only the partner field shows that it is loading.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import type { SceneInputs } from '../../core/scenes';
import { CompanyField } from '../../ui/CompanyField';
import { DialogCard } from '../../ui/DialogCard';
import { fieldStyles, Labelled } from '../../ui/Field';
import { FormField, FormScreen, FormSelect } from '../../ui/FormScreen';
import { LoadingOrFailed } from '../../ui/ListView';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { AddCoupon } from './AddCoupon';

export default observer(function AddCouponScreen({ coupon, company_index }: SceneInputs['addCoupon']) {
  // Made once, when the screen mounts: later renders keep the same object and with it what was
  // typed, even if the inputs change.
  const [screen] = useState(() => new AddCoupon(coupon, company_index));
  const { form, partners } = screen;
  // `void` discards the promise, as an effect may return nothing but a cleanup function.
  useEffect(() => void screen.start(), [screen]);
  // The dialog stands beside the form instead of inside it and opens through `color_modal`. Its
  // choices come from the same palette, in the same order, as the one `AddCoupon` looks colours up
  // in, so the position tapped is the position stored. The selected one is found by comparing
  // colours, which also serve as keys and so must differ from each other.
  return (
    <>
      <FormScreen
        title={`${coupon ? 'Editar' : 'Agregar'} cupón`}
        form={form}
        onBack={screen.back}
        onSave={() => void screen.addCoupon()}
        waiting={!partners.value && <LoadingOrFailed failed={partners.failed} onRetry={() => void screen.start()} />}
      >
        <CompanyField
          label="Compañia"
          index={partners.value?.company_index ?? 0}
          onSelect={(position) => void screen.selectCompany(position)}
        />
        <Partner screen={screen} />
        <Text style={styles.heading}>Información del cupón</Text>
        <View style={styles.coupon}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Elegir Color"
            onPress={() => screen.showColors(true)}
            style={({ pressed }) => [styles.color, pressed && CommonStyles.pressed]}
          >
            <View style={[styles.swatch, { backgroundColor: screen.color }]} />
            <Text style={CommonStyles.note}>Elegir Color</Text>
          </Pressable>
          <View style={CommonStyles.fill}>
            <FormField form={form} name="name" label="Nombre del cupón" placeholder required autoCapitalize="words" />
            <FormField form={form} name="value" amount label="Valor del cupón" placeholder required />
          </View>
        </View>
      </FormScreen>
      <DialogCard visible={screen.color_modal} title="Seleccionar Color" onClose={() => screen.showColors(false)}>
        <View style={styles.colors}>
          {Palette.modifier_pallete.map(({ color }, position) => (
            <Pressable
              key={color}
              accessibilityRole="button"
              accessibilityLabel={color}
              aria-selected={color === screen.color}
              onPress={() => screen.selectColor(position)}
              style={({ pressed }) => [
                styles.choice,
                color === screen.color && { borderColor: Ink.soft },
                pressed && CommonStyles.pressed,
              ]}
            >
              <View style={[styles.round, { backgroundColor: color }]} />
            </Pressable>
          ))}
        </View>
      </DialogCard>
    </>
  );
});

/**
 * An observer of its own, so that loading partners or choosing one draws this field again without
 * the whole form.
 */
const Partner = observer(function Partner({ screen }: { screen: AddCoupon }) {
  const { form, partners } = screen;
  // Comes before the other cases because the partners of the previous company may still be there
  // while the next ones load; offering them would let someone pick from the wrong list.
  if (partners.loading) {
    return (
      <Labelled label="Socio comercial" required>
        <View style={fieldStyles.box}>
          <ActivityIndicator color={Palette.main} />
          <Text style={CommonStyles.text}>Cargando...</Text>
        </View>
      </Labelled>
    );
  }
  // True only for a list that arrived empty. With no list yet the comparison is with undefined,
  // and the select below is shown without items. Nothing can be chosen here, so the field explains
  // where partners are assigned, and the form can't be saved for this company.
  if (partners.value?.partners.length === 0) {
    return (
      <Labelled label="Socio comercial" required error={'• Seleccionar socios comerciales en "Agregar Clientes"'}>
        <View style={[fieldStyles.box, { borderColor: Palette.danger }]}>
          <Text style={[CommonStyles.text, CommonStyles.fill]}>Compañía no tiene socios comerciales relacionados</Text>
        </View>
      </Labelled>
    );
  }
  // The form keeps the position within `items`, and `addCoupon` looks up the id in the same list.
  // Sorting or filtering the items here alone would save another partner.
  return (
    <FormSelect
      form={form}
      name="partner_index"
      label="Socio comercial"
      required
      placeholder="Seleccione un socio comercial"
      items={partners.value?.partners ?? []}
    />
  );
});

/**
 * Circles have a radius of half their size, as 36 for the swatch of 72. A choice measures 46 plus
 * twice 4 of padding and twice 3 of border, which is 60, hence its radius of 30. Its border is
 * there from the start, only transparent, so selecting a colour does not shift the others.
 */
const styles = StyleSheet.create({
  heading: { fontSize: 17, fontWeight: 'bold', color: Ink.soft, marginTop: 8, marginBottom: 14 },
  coupon: { flexDirection: 'row', gap: 16 },
  color: { width: 84, alignItems: 'center', gap: 8, paddingTop: 24 },
  swatch: { width: 72, height: 72, borderRadius: 36 },
  colors: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 6 },
  choice: { padding: 4, borderRadius: 30, borderWidth: 3, borderColor: 'transparent' },
  round: { width: 46, height: 46, borderRadius: 23 },
});
