/*
 * Draws the form for a kitchen printer and the categories that it prints. One `AddPrinterCommand`
 * holds the state; the components observe it and hand every change back to it. The categories must
 * load first: until there are rows, the form shows its waiting part and has no save handler.
 * Choosing another company goes through `selectCompany`, and the category block shows a spinner
 * while those rows are on their way.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { CommandPrinterRow } from '../api/printer';
import type { Choice } from '../api/reference';
import { storedCompanies } from '../core/session';
import { CheckBox } from '../ui/CheckBox';
import { renderCompanyDropdownRow } from '../ui/DropdownRenderers';
import { getCompanyIcon } from '../ui/editionIcons';
import { FormField, FormScreen, Place } from '../ui/FormScreen';
import { LoadingOrFailed } from '../ui/ListView';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { Ink, Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { AddPrinterCommand } from './AddPrinterCommand';
import { AddressField, PaperFields, TestButton } from './PrinterFields';

interface Props {
  /**
   * Null for a new printer, which also decides the title.
   */
  printer: CommandPrinterRow | null;
  printer_size: Choice[];
  /**
   * Where the form starts; if the printer's own company is among the stored ones, that one is
   * taken instead.
   */
  company_index: number;
}

export default observer(function AddPrinterCommandScreen({ printer, printer_size, company_index }: Props) {
  // The initializer keeps one object for the life of the screen, so a new render does not discard
  // what has been typed. Later changes of the props do not reach it.
  const [screen] = useState(() => new AddPrinterCommand(printer, printer_size, company_index));
  const { draft, form, categories } = screen;
  // The select works with positions in this list, and `AddPrinterCommand` looks the company up by
  // the same position. Sorting or filtering it here would pick the wrong company.
  const companies = storedCompanies();
  // `void` keeps the result of `start` from being returned to React, which accepts only a cleanup
  // function. As `categories` stays the same object, this runs on mount.
  useEffect(() => void categories.start(), [categories]);
  return (
    <FormScreen
      title={`${printer ? 'Editar' : 'Agregar'} Impresora`}
      form={form}
      onBack={() => void form.leave()}
      onSave={categories.rows ? () => void draft.save() : undefined}
      waiting={
        !categories.rows && <LoadingOrFailed failed={categories.failed} onRetry={() => void categories.start()} />
      }
    >
      <FormField
        form={form}
        name="name"
        label="Nombre de la impresora"
        placeholder="Nombre de la impresora"
        icon="printer"
        autoCapitalize="words"
        required
      />
      <AddressField draft={draft} />
      <PaperFields draft={draft} sizes={printer_size} />
      {companies.length > 1 && (
        <SelectField
          label="Compañía"
          icon={getCompanyIcon()}
          required
          items={companies}
          index={categories.filter.company_index}
          renderRow={renderCompanyDropdownRow}
          onSelect={(position) => void screen.selectCompany(position)}
        />
      )}
      <Categories screen={screen} />
      <TestButton draft={draft} />
    </FormScreen>
  );
});

/**
 * A press changes the chosen ids in the form, from which `choices` and `select_all` are worked out
 * again, so the boxes hold no state of their own. `is_selected` is 1 or 0 and is therefore
 * compared with 1. With no categories listed, the box for all of them stays unchecked.
 */
const Categories = observer(function Categories({ screen }: { screen: AddPrinterCommand }) {
  const { form, categories, choices } = screen;
  // Three boxes of 33% fill 99% of a wide row, and the fourth wraps; a narrow screen has one to a
  // row.
  const { wide } = useShape();
  return (
    <Place name="categories">
      <View style={[styles.frame, !!form.marks.categories && styles.wrong]}>
        <View style={styles.band}>
          <Text style={styles.title}>Categorías</Text>
          <Text style={styles.note}>Debe de seleccionar las categorías que desea imprimir en las comandas</Text>
        </View>
        {categories.changing ? (
          <View style={styles.waiting}>
            <LoadingSpinner />
          </View>
        ) : (
          <View style={styles.rows}>
            <CheckBox label="Seleccionar todas" checked={screen.select_all} onPress={screen.selectAllCategory} />
            <View style={CommonStyles.separator} />
            <View style={styles.choices}>
              {choices.map(({ id, name, is_selected }) => (
                <View key={id} style={{ width: wide ? '33%' : '100%' }}>
                  <CheckBox label={name} checked={is_selected === 1} onPress={() => screen.selectCategory(id)} />
                </View>
              ))}
            </View>
          </View>
        )}
      </View>
    </Place>
  );
});

/**
 * `wrong` stands after `frame` in the style array, so its border colour wins. `overflow: 'hidden'`
 * clips the coloured band to the rounded corners.
 */
const styles = StyleSheet.create({
  frame: { marginBottom: 14, borderWidth: 1.5, borderRadius: 10, borderColor: Palette.divider, overflow: 'hidden' },
  wrong: { borderColor: Palette.danger },
  band: { padding: 12, backgroundColor: Palette.light },
  title: { fontSize: 17, fontWeight: 'bold', color: Ink.soft },
  note: { marginTop: 2, fontSize: 15, color: Ink.faint },
  rows: { paddingHorizontal: 12, paddingVertical: 4 },
  choices: { flexDirection: 'row', flexWrap: 'wrap' },
  waiting: { height: 120 },
});
