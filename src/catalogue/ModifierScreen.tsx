import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ModifierRow } from '../api/modifier';
import { router } from '../core/router';
import { CompanyBar } from '../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { ListRow } from '../ui/ListRow';
import { ListView } from '../ui/ListView';
import { useReturned } from '../ui/returned';
import { CommonStyles } from '../ui/styles';
import { Modifiers } from './modifiers/Modifiers';
import { Swatch } from './Swatch';

export default observer(function ModifierScreen() {
  const [modifiers] = useState(() => new Modifiers());
  const { list } = modifiers;
  useEffect(() => void list.start(), [list]);
  useReturned<'modifier'>(modifiers.returned);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="Aditivos" onBack={() => router.back()}>
        <HeaderButton label="Agregar" icon="plus" onPress={() => modifiers.open(null)} />
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={modifiers.selectCompany} />
      <ListView
        list={list}
        keyOf={({ id }) => id}
        icon="silverware-variant"
        empty="No posee aditivos agregados"
        renderRow={(modifier) => <Row modifier={modifier} modifiers={modifiers} />}
      />
    </View>
  );
});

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

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
});
