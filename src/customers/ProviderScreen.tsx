/*
 * Lists providers with search, and offers to view, add, edit and delete them. One Providers
 * object, made from the scene's company_index at the first render, supplies the companies and the
 * list and does the changes. Pressing a row opens the read-only view, while its menu entries go to
 * that shared object.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { UploadPaths } from '../api/paths';
import type { Provider } from '../api/provider';
import { router } from '../core/router';
import type { SceneInputs } from '../core/scenes';
import { getPermission } from '../core/session';
import { ListRow } from '../ui/ListRow';
import { ListScreen } from '../ui/ListScreen';
import { Providers } from './providers/Providers';

export default observer(function ProviderScreen({ company_index }: SceneInputs['provider']) {
  // A company_index that changes later has no effect while the screen stays mounted.
  const [providers] = useState(() => new Providers(company_index));
  // Adding needs both a company and the permission; otherwise onAdd is false. It shares edit with
  // the rows: null comes from the add button, a provider from a row.
  return (
    <ListScreen
      title="Proveedores"
      onAdd={providers.companies.length > 0 && getPermission('addprovider') && (() => providers.edit(null))}
      companies={providers.companies}
      search
      list={providers.list}
      keyOf={({ id }) => id}
      icon="truck-outline"
      empty="No hay proveedores registrados"
      renderRow={(provider) => <Row provider={provider} providers={providers} />}
    />
  );
});

const Row = ({ provider, providers }: { provider: Provider; providers: Providers }) => (
  <ListRow
    name={provider.company_name}
    picture={{ folder: UploadPaths.PROVIDER_URL, file: provider.photo_url, fallback: 'truck-outline' }}
    notes={[provider.ced_juridical]}
    onPress={() => router.open('viewProvider', { provider })}
    entries={[
      { label: 'Editar', icon: 'pencil', needs: 'editprovider', onPress: () => providers.edit(provider) },
      {
        label: 'Eliminar',
        icon: 'delete',
        needs: 'deleteprovider',
        danger: true,
        onPress: () => void providers.deleteProvider(provider),
      },
    ]}
  />
);
