/*
 * Draws the form for one table: photo, name, seats, company and observation. All state lives in an
 * AddTable object that is created with the screen; the fields read and write its form, while the
 * header's buttons call its leave and save. A null table means a new one.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import type { TableRow } from '../../api/table';
import { CompanyField } from '../../ui/CompanyField';
import { FormField, FormScreen, Place } from '../../ui/FormScreen';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { CommonStyles } from '../../ui/styles';
import { AddTable } from './AddTable';

export default observer(function AddTableScreen({ table }: { table: TableRow | null }) {
  // Created once per mount, so typing and redrawing don't start the form again from the table's
  // stored values.
  const [screen] = useState(() => new AddTable(table));
  const { form } = screen;
  // CompanyField reports a position in the list of companies, which is what the form stores;
  // AddTable turns it into an id when it sends.
  return (
    <FormScreen
      title={table ? 'Editar mesa' : 'Agregar mesa'}
      form={form}
      onBack={screen.leave}
      onSave={() => void screen.save()}
    >
      <PhotoSlot photo={screen.photo} folder={UploadPaths.TABLE_URL} fallback="table-furniture" />
      <View style={CommonStyles.columns}>
        <FormField form={form} name="name" label="Nombre" placeholder="Nombre" required half autoCapitalize="words" />
        <FormField
          form={form}
          name="fields"
          label="Espacios"
          placeholder="Espacios"
          required
          half
          inputMode="numeric"
        />
      </View>
      <Place name="company_index">
        <CompanyField
          index={form.values.company_index}
          error={form.marks.company_index}
          onSelect={(position) => form.set('company_index', position)}
        />
      </Place>
      <FormField form={form} name="observation" label="Observaciones" placeholder="Observaciones" multiline />
    </FormScreen>
  );
});
