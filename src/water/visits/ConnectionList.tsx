/*
 * Shows one of two lists of visits, with a switch that also counts the entries passing isOpen. The
 * selected kind is the only state held here: it picks the items, the text for an empty list and
 * the route that a press opens.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { router } from '../../core/router';
import { Segments } from '../../ui/Segments';
import type { FieldWork } from '../FieldWork';
import { isOpen } from './kinds';
import { WorkList } from './WorkList';

/**
 * The keys also serve as the selection's type and as route names. A third key would show the
 * reconnections until the choice of items below gets a branch for it.
 */
const EMPTY = {
  disconnection: 'No hay desconexiones reportadas',
  reconnection: 'No hay reconexiones reportadas',
};

/** The services of the chosen zone that are to be cut off or connected again. */
export const ConnectionList = observer(function ConnectionList({ work }: { work: FieldWork }) {
  const [selected, select] = useState<keyof typeof EMPTY>('disconnection');
  const { service_disconection, service_reconection } = work;
  return (
    <WorkList
      work={work}
      kind={selected}
      items={selected === 'disconnection' ? service_disconection : service_reconection}
      icon="water-off"
      empty={EMPTY[selected]}
      onPress={(item) => router.open(selected, { item, company_id: work.company_id })}
    >
      <Segments
        dark
        value={selected}
        onChange={select}
        choices={[
          { value: 'disconnection', label: `Desconexiones (${service_disconection.filter(isOpen).length})` },
          { value: 'reconnection', label: `Reconexiones (${service_reconection.filter(isOpen).length})` },
        ]}
      />
    </WorkList>
  );
});
