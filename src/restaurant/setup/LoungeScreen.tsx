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
import { Lounges } from './Lounges';

const leave = () => {
  router.back();
  return true;
};

export default observer(function LoungeScreen() {
  const [lounges] = useState(() => new Lounges());
  const { list } = lounges;
  useEffect(() => void list.start(), [list]);
  useReturned(lounges.returned);
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, { backgroundColor: 'white' }]}>
      <HeaderBar title="Salones" onBack={leave}>
        <HeaderButton label="Agregar" icon="plus" onPress={lounges.add} />
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={lounges.selectCompany} />
      <ListView
        list={list}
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
    </View>
  );
});
