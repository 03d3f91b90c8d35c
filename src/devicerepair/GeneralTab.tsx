/*
 * Draws the general data of an order and passes each choice on to the DeviceOrder it is given.
 * Plain text fields are bound to the form by name, while company, customer and user go through
 * methods of the order, since choosing one has effects on other fields or closes a picker. The
 * brand section is a component of its own that works on order.device. Nothing is stored here: what
 * is shown comes from observables, and a change there draws it anew.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { CompanyField } from '../ui/CompanyField';
import { FormField, Place } from '../ui/FormScreen';
import { PhoneNoticeField } from '../ui/PhoneNoticeField';
import { PickerButton } from '../ui/PickerButton';
import { Ink } from '../ui/palette';
import { Section } from '../ui/Section';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import type { DeviceOrder } from './DeviceOrder';

interface Props {
  order: DeviceOrder;
}

/** Whose device it is, which one, and what is wrong with it. */
export const GeneralTab = observer(function GeneralTab({ order }: Props) {
  const { form } = order;
  // Read during the render, so the observer tracks these values and draws again when one is
  // replaced.
  const { company_index, customer, notice, user } = form.values;
  // The customer and user buttons only set `open` on the order; the choice itself comes back
  // through selectCustomer or selectUser. An empty user name is turned into undefined, so that the
  // button shows its invitation and not a blank.
  return (
    <>
      <Text style={styles.heading}>Información general de la orden</Text>
      <CompanyField index={company_index} onSelect={(position) => void order.selectCompany(position)} />
      <FormField form={form} name="title" label="Motivo de la reparación" placeholder icon="text" />
      <View style={CommonStyles.columns}>
        <Place name="customer" half>
          <PickerButton
            label="Cliente"
            required
            chosen={customer?.name}
            empty="Seleccione un cliente"
            error={form.marks.customer}
            onPress={() => order.show('customer')}
          />
        </Place>
        <Place name="notice" half>
          <PhoneNoticeField notice={notice} />
        </Place>
      </View>
      <Brands order={order} />
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="serial_number"
          label="Número de serie"
          placeholder
          required
          icon="barcode"
          autoCapitalize="words"
          autoCorrect={false}
          half
        />
        <View style={CommonStyles.column}>
          <PickerButton
            label="Responsable"
            chosen={user.name || undefined}
            empty="Seleccione un usuario"
            onPress={() => order.show('user')}
          />
        </View>
      </View>
      <FormField form={form} name="observation" label="Información adicional" placeholder multiline numberOfLines={6} />
    </>
  );
});

/**
 * An observer apart from the tab, so a list that arrives or a chosen brand redraws this section
 * and not all the fields.
 */
const Brands = observer(function Brands({ order }: Props) {
  // The methods are taken off their object here, which only works because BrandChoice binds them.
  const { brands, list, brand_index, models, model_index, selectBrand, selectModel } = order.device;
  // `list` is empty both while loading and when the company has no brands, so brands.value tells
  // the two apart: undefined shows "Obteniendo datos", an empty array shows that there are none.
  // After a failure the field gives way to a button that loads again. The note about missing
  // models waits for a brand to be found; before that, an empty model list says nothing.
  return (
    <Section title="Marca" icon="cellphone" onAdd={order.openBrands}>
      <View style={[CommonStyles.columns, styles.inside]}>
        <View style={CommonStyles.column}>
          {brands.failed ? (
            <PickerButton
              label="Marca"
              chosen={undefined}
              empty="Cargar de nuevo"
              error="No se pudo cargar la información"
              onPress={() => void brands.start()}
            />
          ) : (
            <SelectField
              label="Marca"
              placeholder={brands.value ? 'Seleccione una marca' : 'Obteniendo datos'}
              items={list}
              index={brand_index}
              onSelect={selectBrand}
              disabled={list.length === 0}
            />
          )}
          {brands.value?.length === 0 && <Text style={styles.none}>No hay marcas para seleccionar</Text>}
        </View>
        <View style={CommonStyles.column}>
          <SelectField
            label="Modelo"
            placeholder="Seleccione un modelo"
            items={models}
            index={model_index}
            onSelect={selectModel}
            disabled={models.length === 0}
          />
          {brand_index !== null && models.length === 0 && (
            <Text style={styles.none}>No hay modelos para seleccionar</Text>
          )}
        </View>
      </View>
    </Section>
  );
});

/**
 * The negative top margin of `none` draws the note up to the field it belongs to.
 */
const styles = StyleSheet.create({
  heading: { fontSize: 17, fontWeight: 'bold', color: Ink.soft, marginBottom: 14 },
  inside: { paddingHorizontal: 12, paddingTop: 12 },
  none: { marginTop: -8, marginBottom: 12, fontSize: 14, color: '#9a5b00' },
});
