/*
 * Lists the tables with photo and number of seats, and offers to add, edit or remove one. A Tables
 * object holds the list and carries out the actions.
 */
import { useState } from 'react';
import { UploadPaths } from '../../api/paths';
import { ListRow } from '../../ui/ListRow';
import { ListScreen } from '../../ui/ListScreen';
import { Tables } from './Tables';

export default function TableScreen() {
  // Kept for as long as the screen is mounted, together with the loaded pages and the chosen
  // company.
  const [tables] = useState(() => new Tables());
  return (
    <ListScreen
      title="Mesas"
      onAdd={tables.add}
      list={tables.list}
      keyOf={({ id }) => id}
      icon="table-furniture"
      empty="No hay mesas registradas"
      renderRow={(table) => (
        <ListRow
          name={table.name}
          notes={[`Espacios: ${String(table.fields ?? '')}`]}
          picture={{ folder: UploadPaths.TABLE_URL, file: table.photo_url, fallback: 'table-furniture' }}
          entries={[
            { label: 'Editar', icon: 'pencil', onPress: () => tables.edit(table) },
            { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void tables.remove(table) },
          ]}
        />
      )}
    />
  );
}
