/*
 * Shows the packages of one service type in a list with a search, and hands adding, opening and
 * removing to `Packages`.
 */
import { useState } from 'react';
import type { SceneInputs } from '../../core/scenes';
import { ListScreen } from '../../ui/ListScreen';
import { MenuRow } from './MenuRow';
import { Packages } from './Packages';

export default function ServiceSettingScreen({ title, service_type }: SceneInputs['serviceSetting']) {
  // Held in state, so the list keeps its pages from render to render; `add` is bound and can be
  // passed bare.
  const [packages] = useState(() => new Packages(service_type));
  return (
    <ListScreen
      title={title}
      onAdd={packages.add}
      search
      list={packages.list}
      keyOf={({ id }) => id}
      icon="car-wash"
      empty="No hay servicios que mostrar"
      renderRow={(service) => (
        <MenuRow
          name={service.name}
          edit="Editar"
          onEdit={() => packages.open(service)}
          onRemove={() => void packages.remove(service)}
        />
      )}
    />
  );
}
