import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { Provider } from '../api/provider';
import { router } from '../core/router';
import { getPermission } from '../core/session';
import { useBackButton } from '../platform/backButton';
import { CompanyBar } from '../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { ListRow } from '../ui/ListRow';
import { ListView } from '../ui/ListView';
import { SearchField } from '../ui/SearchField';
import { CommonStyles } from '../ui/styles';
import { Providers } from './providers/Providers';

const leave = () => {
  router.replace('home');
  return true;
};

export default observer(function ProviderScreen() {
  const [providers] = useState(() => new Providers());
  const { list } = providers;
  useEffect(() => void list.start(), [list]);
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="Proveedores" onBack={leave}>
        {providers.companies.length > 0 && getPermission('addprovider') && (
          <HeaderButton label="Agregar" icon="plus" onPress={() => providers.edit(null)} />
        )}
      </HeaderBar>
      <CompanyBar
        index={list.filter.company_index}
        companies={providers.companies}
        onSelect={providers.selectCompany}
      />
      <SearchField list={list} />
      <ListView
        list={list}
        keyOf={({ id }) => id}
        icon="truck-outline"
        empty="No hay proveedores registrados"
        renderRow={(provider) => <Row provider={provider} providers={providers} />}
      />
    </View>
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

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
});
