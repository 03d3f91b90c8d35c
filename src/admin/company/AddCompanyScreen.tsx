/*
 * Draws the form for adding or editing a company, in two tabs. AddCompany holds the state and does
 * the work; the components here read it as observers and pass its methods on as handlers. Both
 * tabs write into the same form, so what was typed in one is still there after a look at the
 * other, and one save sends both.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import type { Company as CompanyRecord } from '../../api/session';
import { getCompanyIcon } from '../../ui/editionIcons';
import { emailInput } from '../../ui/Field';
import { FormField, FormScreen, FormSelect } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { BottomTabStrip, type Tab } from '../../ui/TabStrip';
import { AddCompany } from './AddCompany';
import { company } from './words';

/**
 * The order counts: a tab's position here is the tab_index of AddCompany. Position 0 shows
 * General, which is also where a save that fails its checks leads, and any other position shows
 * Advanced. A third tab needs a case of its own below.
 */
const TABS: Tab[] = [
  { icon: 'information-outline', title: 'Info General' },
  { icon: 'cog-outline', title: 'Opc Avanzadas' },
];

export default observer(function AddCompanyScreen({ company: record }: { company: CompanyRecord | null }) {
  // Made once, when the screen opens. A later render with another record would keep the first one,
  // so editing another company needs the screen to be mounted anew.
  const [screen] = useState(() => new AddCompany(record));
  const { form, types } = screen;
  return (
    <FormScreen
      title={`${record ? 'Editar' : 'Agregar'} ${company()}`}
      form={form}
      onBack={screen.back}
      onSave={() => void screen.addCompany()}
      load={types}
      tab={screen.tab_index}
      footer={<BottomTabStrip index={screen.tab_index} data={TABS} onSelect={screen.selectTab} />}
    >
      {screen.tab_index === 0 ? <General screen={screen} /> : <Advanced screen={screen} />}
    </FormScreen>
  );
});

/**
 * Has the name, type and email, the three fields that the form checks. A field with a new check
 * belongs here too, or a refused save would open a tab that doesn't show what is wrong. Until the
 * types have loaded, the select gets an empty list.
 */
const General = observer(function General({ screen }: { screen: AddCompany }) {
  const { form } = screen;
  return (
    <>
      <PhotoSlot photo={screen.photo} folder={UploadPaths.COMPANY_URL} fallback={getCompanyIcon()} />
      <FormField
        form={form}
        name="name"
        label={`Nombre de la ${company()}`}
        placeholder
        required
        autoCapitalize="words"
      />
      <FormField form={form} name="trade_name" label="Nombre comercial" placeholder autoCapitalize="words" />
      <View style={CommonStyles.columns}>
        <FormField form={form} name="ced_juridical" half label="Identificación (Cédula jurídica)" placeholder />
        <FormSelect
          form={form}
          name="company_type"
          half
          label={`Tipo de ${company()}`}
          required
          items={screen.types.value ?? []}
        />
      </View>
      <View style={CommonStyles.columns}>
        <FormField form={form} name="main_phone" half label="Teléfono principal" placeholder inputMode="tel" />
        <FormField form={form} name="second_phone" half label="Teléfono secundario" placeholder inputMode="tel" />
      </View>
      <View style={CommonStyles.columns}>
        <FormField form={form} name="cell_phone" half label="Celular" placeholder inputMode="tel" />
        <FormField form={form} name="email" half label="Correo electrónico" placeholder {...emailInput} />
      </View>
      <FormField form={form} name="address" label="Dirección" placeholder multiline />
    </>
  );
});

/**
 * None of these fields is checked before saving. The help handlers can be passed without a wrapper
 * because AddCompany binds its methods. The prefix goes before the running number: "000 001-" and
 * 123 give "000 001-123".
 */
const Advanced = observer(function Advanced({ screen }: { screen: AddCompany }) {
  const { form } = screen;
  return (
    <>
      <FormField form={form} name="company_web" label="Sitio Web" placeholder inputMode="url" autoCapitalize="none" />
      <View style={CommonStyles.columns}>
        <FormField form={form} name="social_reason" half label="Razón Social" placeholder>
          <Help of="Razón Social" onPress={screen.socialReasonAlert} />
        </FormField>
        <FormField form={form} name="trade_number" half label="Resolución (Número de oficio)" placeholder />
      </View>
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="invoice_prefix"
          half
          label="Prefijo de número de factura"
          placeholder="Prefijo de numero de factura"
        >
          <Help of="Prefijo de número de factura" onPress={screen.prefixAlert} />
        </FormField>
        <FormField form={form} name="invoice" half label="Número de factura inicial" placeholder inputMode="numeric" />
      </View>
      <FormField form={form} name="invoice_legend" label="Leyenda de factura" placeholder />
    </>
  );
});

/**
 * The label names the field, so a screen reader can tell the two question marks apart. The hit
 * slop widens the touch area by 12 on each side without moving the layout.
 */
const Help = ({ of, onPress }: { of: string; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={`Ayuda: ${of}`}
    hitSlop={12}
    onPress={onPress}
    style={({ pressed }) => pressed && CommonStyles.pressed}
  >
    <Icon name="help-circle-outline" color={Ink.faint} />
  </Pressable>
);
