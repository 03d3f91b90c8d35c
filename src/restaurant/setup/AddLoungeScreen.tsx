/*
 * Shows the form in which a lounge is made or corrected, with the tables that can be assigned to
 * it. One AddLounge object holds the state; the components here are observers that read it and
 * hand taps back to it. The rows name a table by its position in screen.tables, whatever order
 * they are drawn in. The dialog at the end fills in screen.newTable, and its action calls
 * screen.addTable. Saving is offered when neither the lounge nor its tables are loading.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import type { LoungeRow, LoungeTable, NewLoungeTable } from '../../api/lounge';
import { UploadPaths } from '../../api/paths';
import { textOf } from '../../core/shown';
import { Button } from '../../ui/Button';
import { CompanyField } from '../../ui/CompanyField';
import { DialogCard } from '../../ui/DialogCard';
import { EmptyState } from '../../ui/EmptyState';
import { FormField, FormScreen, Place } from '../../ui/FormScreen';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { AddLounge, isApplied, seatsOf } from './AddLounge';

export default observer(function AddLoungeScreen({ lounge }: { lounge: LoungeRow | null }) {
  // The initializer runs once per mount, so the entered values outlive redraws. Another lounge
  // passed in later would not replace the one that the form was made from.
  const [screen] = useState(() => new AddLounge(lounge));
  const { form } = screen;
  // An effect may return nothing but a clean-up function, so void drops the promise of start().
  useEffect(() => void screen.start(), [screen]);
  // While screen.loading or screen.table_loading is set, onSave is undefined: a lounge must not be
  // saved with a list of tables that hasn't come yet. A new choice of company goes to
  // screen.selectCompany rather than straight into the form, since the tables below depend on it.
  return (
    <>
      <FormScreen
        title={lounge ? 'Editar Salón' : 'Agregar Salón'}
        form={form}
        onBack={screen.leave}
        onSave={screen.loading || screen.table_loading ? undefined : () => void screen.save()}
        waiting={screen.loading && <LoadingSpinner />}
      >
        <FormField
          form={form}
          name="name"
          label="Nombre del salón"
          placeholder="Nombre del salón"
          icon="table-furniture"
          required
          autoCapitalize="words"
        />
        <Place name="company_index">
          <CompanyField
            index={form.values.company_index}
            error={form.marks.company_index}
            placeholder="Seleccione compañía"
            onSelect={(position) => void screen.selectCompany(position)}
          />
        </Place>
        <TableRows screen={screen} />
      </FormScreen>
      <NewTableDialog screen={screen} />
    </>
  );
});

const TableRows = observer(function TableRows({ screen }: { screen: AddLounge }) {
  const { tables, table_loading } = screen;
  // While tables load, the spinner takes the place of the captions and rows, so no switch of the
  // former list can be tapped. A table without an id gets its key from its position in the store,
  // for example "new 2", because several new tables would otherwise share one key.
  return (
    <View style={styles.frame}>
      <View style={styles.header}>
        <Text style={styles.title}>Mesas</Text>
        <Button label="Agregar" icon="plus" color={Ink.go} onPress={screen.openTableModal} />
      </View>
      {table_loading && (
        <View style={styles.waiting}>
          <LoadingSpinner />
        </View>
      )}
      {!table_loading && tables.length === 0 && <EmptyState icon="table-furniture" text="No hay mesas agregadas" />}
      {!table_loading && tables.length > 0 && (
        <View style={[CommonStyles.spread, styles.captions]}>
          <Text style={CommonStyles.note}>Mesa</Text>
          <Text style={CommonStyles.note}>Asignar</Text>
        </View>
      )}
      {!table_loading &&
        inSight(tables).map(([table, position]) => (
          <ToggleRow key={table.id || `new ${String(position)}`} style={styles.row}>
            <TablePicture table={table} />
            <View style={CommonStyles.fill}>
              <Text style={CommonStyles.textBold}>{table.name}</Text>
              <Text style={CommonStyles.note}>Capacidad: {seatsOf(table)}</Text>
            </View>
            <Toggle
              label={`Asignar ${textOf(table.name)}`}
              value={isApplied(table)}
              onChange={(on) => screen.applyTable(position, on)}
            />
          </ToggleRow>
        ))}
    </View>
  );
});

/**
 * Taken from the store's own list, so that the type follows it when AddLounge changes.
 */
type Row = AddLounge['tables'][number];

/** With their positions. New ones stand under the button that made them: among sixty tables the last is out of sight. */
function inSight(tables: readonly Row[]): [Row, position: number][] {
  // Positions are attached before the rows are put in another order. With tables [A, B, N], where
  // only N has no id, the result is [N, 2], [A, 0], [B, 1], and the switch of N still calls
  // applyTable(2, on).
  const rows = tables.map((table, position): [Row, number] => [table, position]);
  const isNew = ([table]: [Row, number]) => !table.id;
  // Filtering twice keeps the order within each group, and leaves the store's array untouched.
  return [...rows.filter(isNew), ...rows.filter((row) => !isNew(row))];
}

/**
 * Both kinds of picture use this size, so the names beside them start at the same place.
 */
const SIZE = 46;

/**
 * A table just made in the dialog may carry its photo as an image URI, which is shown directly.
 * The others go through Picture with the file name from the back end; without an id there is no
 * such file, and null is passed.
 */
const TablePicture = ({ table }: { table: LoungeTable | NewLoungeTable }) =>
  'image' in table && table.image ? (
    <Image source={{ uri: table.image }} style={[CommonStyles.imageContainer, { width: SIZE, height: SIZE }]} />
  ) : (
    <Picture
      folder={UploadPaths.TABLE_URL}
      file={table.id ? table.photo_url : null}
      fallback="table-furniture"
      size={SIZE}
      style={CommonStyles.imageContainer}
    />
  );

const NewTableDialog = observer(function NewTableDialog({ screen }: { screen: AddLounge }) {
  // Read at each render, so the fields belong to the newTable that the screen holds at that
  // moment.
  const { form, photo } = screen.newTable;
  // The handlers are passed without their object, so AddLounge has to keep them bound. The seats
  // go through screen.setSeats, as the decimal keyboard lets more than whole numbers be typed.
  return (
    <DialogCard
      visible={screen.add_table_modal}
      title="Agregar Mesa"
      onClose={screen.closeTableModal}
      action={{ label: 'Agregar', onPress: screen.addTable }}
    >
      <PhotoSlot photo={photo} folder={UploadPaths.TABLE_URL} fallback="table-furniture" label="Seleccione una foto" />
      <FormField
        form={form}
        name="name"
        label="Nombre de la mesa"
        placeholder="Nombre de la mesa"
        icon="table-furniture"
      />
      <FormField
        form={form}
        name="fields"
        label="Cantidad de espacios"
        placeholder="Cantidad de espacios"
        icon="seat"
        inputMode="decimal"
        onChangeText={screen.setSeats}
      />
      <FormField
        form={form}
        name="observation"
        label="Obbservación"
        placeholder="Observación"
        icon="note-text-outline"
        multiline
      />
    </DialogCard>
  );
});

/**
 * The frame hides its overflow, or the dark header would cover the rounded corners. The fixed
 * height of the waiting box gives the spinner room while there are no rows.
 */
const styles = StyleSheet.create({
  frame: { borderWidth: 1.5, borderColor: Palette.footer, borderRadius: 10, overflow: 'hidden' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    padding: 8,
    paddingLeft: 16,
    backgroundColor: Palette.footer,
  },
  title: { fontSize: 18, fontWeight: 'bold', color: 'white' },
  waiting: { height: 120 },
  captions: { paddingHorizontal: 14, paddingVertical: 8, backgroundColor: Palette.light },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 14,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
});
