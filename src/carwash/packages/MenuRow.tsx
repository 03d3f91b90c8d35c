import type { ReactNode } from 'react';
import { ListRow } from '../../ui/ListRow';
import { NAMELESS } from '../../workshop/jobs/state';

interface Props {
  name: string;
  notes?: ReactNode[];
  /** What the menu calls the way to its form. */
  edit: string;
  onEdit: () => void;
  onRemove: () => void;
}

/** A package, or a part of one. */
export const MenuRow = ({ name, notes, edit, onEdit, onRemove }: Props) => (
  <ListRow
    name={`Paquete: ${name}`}
    title={name || NAMELESS}
    notes={notes}
    onPress={onEdit}
    entries={[
      { label: edit, icon: 'pencil', onPress: onEdit },
      { label: 'Eliminar', icon: 'delete', danger: true, onPress: onRemove },
    ]}
  />
);
