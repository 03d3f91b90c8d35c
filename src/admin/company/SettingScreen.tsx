import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import { INVOICE, TICKET } from '../../api/codes';
import { AppConfig, Edition } from '../../core/config';
import { CompanyBar } from '../../ui/CompanyBar';
import { AmountField, Field, type FieldProps, fieldStyles } from '../../ui/Field';
import { FormScreen, Place } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { LoadingOrFailed } from '../../ui/ListView';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { Ink, Palette } from '../../ui/palette';
import { SearchPicker } from '../../ui/SearchPicker';
import { Segments } from '../../ui/Segments';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { type PercentKey, Settings } from './Settings';

interface Inputs {
  /** 1 from the sale screen, which hears of the changes. */
  from: number;
  company_index: number;
}

export default observer(function SettingScreen({ from, company_index }: Inputs) {
  const [settings] = useState(() => new Settings(company_index, whole(from) === 1));
  const { panel, form } = settings;
  useEffect(() => void settings.start(), [settings]);
  const waiting = panel.value ? (
    panel.loading && <LoadingSpinner />
  ) : (
    <LoadingOrFailed failed={panel.failed} onRetry={() => void settings.start()} />
  );
  return (
    <>
      <FormScreen
        title="Panel de control"
        form={form}
        required={false}
        onBack={() => void settings.back()}
        onSave={() => void settings.addChanges()}
        bar={
          panel.value && (
            <CompanyBar index={settings.company_index} onSelect={(index) => void settings.selectCompany(index)} />
          )
        }
        waiting={waiting}
      >
        <Country settings={settings} />
        <Selling settings={settings} />
        {AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && <Restaurant settings={settings} />}
        <Limits settings={settings} />
      </FormScreen>
      <SearchPicker
        visible={settings.picksCountry}
        title="Seleccionar país"
        items={panel.value?.countries ?? null}
        isSelected={({ id }) => whole(id) === whole(form.values.country_id)}
        onSelect={settings.setCountry}
        onClose={() => settings.pickCountry(false)}
      />
    </>
  );
});

const Country = observer(function Country({ settings }: { settings: Settings }) {
  const { country } = settings;
  return (
    <Row label="País">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="País"
        onPress={() => settings.pickCountry(true)}
        style={({ pressed }) => [fieldStyles.box, styles.wide, pressed && CommonStyles.pressed]}
      >
        <Text style={[CommonStyles.text, CommonStyles.fill, !country && { color: Ink.faint }]} numberOfLines={1}>
          {country ?? 'Seleccione un país'}
        </Text>
        <Icon name="chevron-down" color={Ink.faint} />
      </Pressable>
    </Row>
  );
});

const Selling = observer(function Selling({ settings }: { settings: Settings }) {
  return (
    <>
      <View style={styles.divider} />
      <Flag
        settings={settings}
        name="allow_sale_negative_products"
        label="Facturar productos en stock cero o negativo"
      />
      <Flag settings={settings} name="allow_quick_product_pos" label="Facturar productos no guardados" />
      <Flag
        settings={settings}
        name="is_same_consecutive_invoice"
        label="Facturar con mismo consecutivo para todas las compañías"
      />
      {settings.isOn('is_same_consecutive_invoice') && (
        <Row label="Consecutivo: " below>
          <NumberText settings={settings} name="consecutive_invoice" placeholder="Consecutivo" />
        </Row>
      )}
      {settings.sellsForOthers && (
        <Flag
          settings={settings}
          name="allow_bill_product_other_company"
          label="Facturar productos de otras compañias"
        />
      )}
      <Flag settings={settings} name="change_sale_date" label="Cambiar fecha de facturación en ventas" />
    </>
  );
});

const Restaurant = observer(function Restaurant({ settings }: { settings: Settings }) {
  return (
    <>
      <Flag settings={settings} name="print_command" label="Imprimir comandas" />
      <Flag settings={settings} name="apply_service_tax" label="Impuesto por servicios" />
      {settings.isOn('apply_service_tax') && (
        <Row label="Porcentaje: " below>
          <PercentField
            settings={settings}
            name="percent_service_tax"
            accessibilityLabel="Porcentaje"
            placeholder="Impuesto de servicio"
            onChangeText={settings.setPercentServiceTax}
          />
        </Row>
      )}
      <Flag
        settings={settings}
        name="show_table_grid"
        label="Mostrar plano del salón"
        note="Ubicación de las mesas"
        onChange={(on) => void settings.setTableGrid(on)}
      />
    </>
  );
});

interface PercentProps extends FieldProps {
  settings: Settings;
  name: PercentKey;
}

const PercentField = observer(function PercentField({ settings, name, ...field }: PercentProps) {
  return (
    <View style={styles.field}>
      <Place name={name}>
        <AmountField {...field} value={settings.percent(name)} error={!!settings.form.marks[name]} />
      </Place>
    </View>
  );
});

const DOCUMENTS = [
  { value: INVOICE, label: 'Factura electrónica' },
  { value: TICKET, label: 'Tiquete electrónico' },
];

const Limits = observer(function Limits({ settings }: { settings: Settings }) {
  const { form, panel } = settings;
  return (
    <>
      <Flag settings={settings} name="show_pos_category" label="Mostrar categorías de los productos al facturar" />
      <View style={styles.divider} />
      <Row label="Dias habiles para devoluciones">
        <NumberText settings={settings} name="refund_days" placeholder="Devoluciones" />
      </Row>
      <Row label="Descuento máximo general (%)">
        <PercentField
          settings={settings}
          name="max_general_discount"
          accessibilityLabel="Descuento máximo general (%)"
          placeholder="Descuento máximo general"
          onChangeText={settings.setMaxGeneralDiscount}
        />
      </Row>
      {panel.value?.bills && (
        <Row label="Opción por defecto para Documento Electrónico al pagar: ">
          <View style={[styles.field, styles.wide]}>
            <Segments
              choices={DOCUMENTS}
              value={whole(form.values.default_electronic_document_type) === INVOICE ? INVOICE : TICKET}
              onChange={(type) => form.set('default_electronic_document_type', type)}
            />
          </View>
        </Row>
      )}
    </>
  );
});

interface FlagProps {
  settings: Settings;
  name: string;
  label: string;
  note?: string;
  onChange?: (on: boolean) => void;
}

const Flag = observer(function Flag({ settings, name, label, note, onChange }: FlagProps) {
  return (
    <Row label={label} note={note} toggles>
      <Toggle label={label} value={settings.isOn(name)} onChange={onChange ?? ((on) => settings.switch(name, on))} />
    </Row>
  );
});

const NumberText = observer(function NumberText({
  settings,
  name,
  placeholder,
}: Pick<FlagProps, 'settings' | 'name'> & { placeholder: string }) {
  return (
    <View style={styles.field}>
      <Field
        placeholder={placeholder}
        inputMode="numeric"
        selectTextOnFocus
        value={settings.text(name)}
        onChangeText={(text) => settings.setText(name, text)}
      />
    </View>
  );
});

interface RowProps {
  label: string;
  note?: string;
  /** Belongs to the row above. */
  below?: boolean;
  toggles?: boolean;
  children: ReactNode;
}

const Row = ({ label, note, below, toggles, children }: RowProps) => {
  const Frame = toggles ? ToggleRow : View;
  return (
    <Frame style={[styles.row, below && styles.below]}>
      <View style={styles.label}>
        <Text style={CommonStyles.text}>{label}</Text>
        {note && <Text style={CommonStyles.note}>{note}</Text>}
      </View>
      {children}
    </Frame>
  );
};

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: 16,
    rowGap: 6,
    alignContent: 'center',
    minHeight: 60,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  below: { paddingLeft: 24 },
  label: { flexGrow: 1, flexShrink: 1, flexBasis: 160 },
  // The field brings its own space below.
  field: { width: 150, marginBottom: -14 },
  wide: { width: 360, maxWidth: '100%' },
  divider: { height: 14, marginHorizontal: -16, backgroundColor: Palette.light },
});
