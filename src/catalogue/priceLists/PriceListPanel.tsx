/*
 * Draws the form of a price list on top of a PriceListEditor, which holds the values, the marks
 * and the save. The kind is shown as two toggles that share one value, and the fields for the
 * percentage appear when that kind is chosen. Each part is an observer of its own and reads the
 * form while it renders, so a change to the kind or the percentage is drawn by the parts that read
 * it.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { sold } from '../../sale/sold';
import { CheckBox } from '../../ui/CheckBox';
import { renderCompanyDropdownRow } from '../../ui/DropdownRenderers';
import { getCompanyIcon } from '../../ui/editionIcons';
import { Labelled } from '../../ui/Field';
import { FormField, FormScreen, FormSelect, Place } from '../../ui/FormScreen';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import type { PriceListEditor, PriceListKind } from './PriceListEditor';

/**
 * The kind named in other is the one chosen when a toggle is switched off, so a tap on either
 * toggle leaves exactly one kind chosen.
 */
const KINDS: { kind: PriceListKind; other: PriceListKind; title: string; note: string }[] = [
  { kind: 'value', other: 'percent', title: 'Valor', note: `Indica el precio por cada ${sold()}` },
  { kind: 'percent', other: 'value', title: 'Porcentaje', note: `Se calcula en base al precio del ${sold()}` },
];

/**
 * onClose serves the way back. After a successful save it is the editor that tells its owner,
 * through the callback it was made with.
 */
interface Props {
  editor: PriceListEditor;
  onClose: () => void;
}

/**
 * With one company its field is left out, because the editor has chosen position 0 by then. For a
 * list that exists the field is shown but disabled.
 */
export const PriceListPanel = observer(function PriceListPanel({ editor, onClose }: Props) {
  const { form, item, companies } = editor;
  return (
    <FormScreen
      title={item ? 'Editar Lista' : 'Agregar Lista'}
      form={form}
      onBack={onClose}
      onSave={() => void editor.addList()}
    >
      <FormField
        form={form}
        name="name"
        label="Nombre"
        placeholder="Nombre de la lista"
        required
        autoCapitalize="words"
        autoFocus={!item}
      />
      {companies.length !== 1 && (
        <FormSelect
          form={form}
          name="company_index"
          label="Empresa"
          placeholder="Seleccione empresa"
          icon={getCompanyIcon()}
          required
          items={companies}
          renderRow={renderCompanyDropdownRow}
          disabled={!!item}
        />
      )}
      <Kind editor={editor} />
      {form.values.kind === 'percent' && <Percent editor={editor} />}
    </FormScreen>
  );
});

/**
 * While kind is null both toggles are off, and the mark colours the frame around the two of them.
 * For a stored list both are disabled, so setKind cannot be reached from here.
 */
const Kind = observer(function Kind({ editor }: { editor: PriceListEditor }) {
  const { values, marks } = editor.form;
  const locked = !!editor.item;
  return (
    <Place name="kind">
      <Labelled label="Tipo" error={marks.kind}>
        <View style={[styles.kinds, !!marks.kind && { borderColor: Palette.danger }, locked && CommonStyles.disabled]}>
          {KINDS.map(({ kind, other, title, note }) => (
            <ToggleRow key={kind} style={styles.kind}>
              <View style={CommonStyles.fill}>
                <Text style={CommonStyles.text}>{title}</Text>
                <Text style={styles.note}>{note}</Text>
              </View>
              <Toggle
                label={title}
                value={values.kind === kind}
                disabled={locked}
                onChange={(on) => editor.setKind(on ? kind : other)}
              />
            </ToggleRow>
          ))}
        </View>
      </Labelled>
    </Place>
  );
});

/**
 * The two check boxes are one choice. A press sets the number that the box stands for and does not
 * flip it, so pressing the checked box changes nothing.
 */
const Percent = observer(function Percent({ editor: { form } }: { editor: PriceListEditor }) {
  // The last argument is the value of the box: with a percentage of 10, 1 makes 900 of a price of
  // 1000, and 0 makes 1100 of it.
  const direction = (title: string, note: string, remove_percent: 0 | 1) => (
    <View>
      <CheckBox
        label={title}
        checked={form.values.remove_percent === remove_percent}
        onPress={() => form.set('remove_percent', remove_percent)}
      />
      <Text style={[styles.note, styles.below]}>{note}</Text>
    </View>
  );
  // The direction is not cleared when the percentage is emptied; setKind resets both when the kind
  // becomes 'value'.
  return (
    <>
      <FormField form={form} name="percent" label="Porcentaje" placeholder="Porcentaje" required amount>
        <Text style={styles.sign}>%</Text>
      </FormField>
      {direction('Disminuir', `Disminuye el porcentaje al precio del ${sold()}`, 1)}
      {direction('Aumentar', `Aumenta el porcentaje al precio del ${sold()}`, 0)}
    </>
  );
});

/**
 * The indent and the negative top margin of below draw a note in under its check box.
 */
const styles = StyleSheet.create({
  kinds: { borderWidth: 1.5, borderColor: Palette.divider, borderRadius: 10, paddingHorizontal: 12 },
  kind: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 64 },
  note: { fontSize: 14, color: Ink.faint },
  below: { marginLeft: 34, marginTop: -8, marginBottom: 8 },
  sign: { fontSize: 17, color: Ink.faint },
});
