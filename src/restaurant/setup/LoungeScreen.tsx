/*
 * Lists the lounges with their number of tables, and offers to add, edit or remove one. The rows
 * and actions come from a Lounges object; ListScreen does the drawing.
 */
import { useState } from 'react';
import { UploadPaths } from '../../api/paths';
import { ListRow } from '../../ui/ListRow';
import { ListScreen } from '../../ui/ListScreen';
import { Lounges } from './Lounges';

export default function LoungeScreen() {
  // One object per mount: a new one at each render would begin with an empty list again.
  const [lounges] = useState(() => new Lounges());
  return (
    <ListScreen
      title="Salones"
      onAdd={lounges.add}
      list={lounges.list}
      keyOf={({ id }) => id}
      icon="table-furniture"
      empty="No posee salones agregados"
      renderRow={(lounge) => (
        <ListRow
          name={lounge.name}
          picture={{ folder: UploadPaths.TABLE_URL, file: null, fallback: 'table-furniture' }}
          notes={[`${lounge.tables?.length ?? 0} mesas`]}
          entries={[
            { label: 'Editar salón', icon: 'pencil', onPress: () => lounges.edit(lounge) },
            { label: 'Eliminar salón', icon: 'delete', danger: true, onPress: () => void lounges.remove(lounge) },
          ]}
        />
      )}
    />
  );
}
