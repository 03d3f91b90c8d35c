import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import { router } from '../../core/router';
import { useBackButton } from '../../platform/backButton';
import { CompanyBar } from '../../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { ListRow } from '../../ui/ListRow';
import { ListView } from '../../ui/ListView';
import { useReturned } from '../../ui/returned';
import { CommonStyles } from '../../ui/styles';
import { Tables } from './Tables';

const leave = () => {
  router.back();
  return true;
};

export default observer(function TableScreen() {
  const [tables] = useState(() => new Tables());
  const { list } = tables;
  useEffect(() => void list.start(), [list]);
  useReturned<'table'>(tables.returned);
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, { backgroundColor: 'white' }]}>
      <HeaderBar title="Mesas" onBack={leave}>
        <HeaderButton label="Agregar" icon="plus" onPress={tables.add} />
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={tables.selectCompany} />
      <ListView
        list={list}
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
    </View>
  );
});
