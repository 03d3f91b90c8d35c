/*
 * Lists the modifiers and leads to adding, changing and deleting them. The `Modifiers` object,
 * made once, owns the list and does the work; the screen passes it the presses.
 */
import { useState } from 'react';
import type { ModifierRow } from '../api/modifier';
import { ListRow } from '../ui/ListRow';
import { ListScreen } from '../ui/ListScreen';
import { Modifiers } from './modifiers/Modifiers';
import { Swatch } from './Swatch';

export default function ModifierScreen() {
  const [modifiers] = useState(() => new Modifiers());
  return (
    <ListScreen
      title="Aditivos"
      onAdd={() => modifiers.open(null)}
      list={modifiers.list}
      keyOf={({ id }) => id}
      icon="silverware-variant"
      empty="No posee aditivos agregados"
      renderRow={(modifier) => <Row modifier={modifier} modifiers={modifiers} />}
    />
  );
}

/**
 * Editing uses the same `open` as the add button, which passes null where this passes the row.
 * Deleting is asynchronous and its promise is dropped here, so its outcome has to be dealt with
 * inside `deleteModifier`.
 */
const Row = ({ modifier, modifiers }: { modifier: ModifierRow; modifiers: Modifiers }) => (
  <ListRow
    name={modifier.name}
    picture={<Swatch color={modifier.color} size={44} />}
    entries={[
      { label: 'Editar aditivo', icon: 'pencil', onPress: () => modifiers.open(modifier) },
      {
        label: 'Eliminar aditivo',
        icon: 'delete',
        danger: true,
        onPress: () => void modifiers.deleteModifier(modifier),
      },
    ]}
  />
);
