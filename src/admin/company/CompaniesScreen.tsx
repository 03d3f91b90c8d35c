import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import type { Company as CompanyRecord } from '../../api/session';
import { router } from '../../core/router';
import { getPermission } from '../../core/session';
import { useBackButton } from '../../platform/backButton';
import { getCompanyIcon } from '../../ui/editionIcons';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { ListRow } from '../../ui/ListRow';
import { ListView } from '../../ui/ListView';
import { SearchField } from '../../ui/SearchField';
import { CommonStyles } from '../../ui/styles';
import { Companies } from './Companies';
import { Company, company } from './words';

const leave = () => {
  router.replace('home');
  return true;
};

export default observer(function CompaniesScreen() {
  const [companies] = useState(() => new Companies());
  const { list } = companies;
  useEffect(() => void list.start(), [list]);
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title={`${Company()}s`} onBack={leave}>
        {getPermission('addcompany') && <HeaderButton label="Agregar" icon="plus" onPress={companies.add} />}
      </HeaderBar>
      <SearchField list={list} onSubmit={companies.searchCompanies} />
      <ListView
        list={list}
        keyOf={({ id }) => id}
        icon={getCompanyIcon()}
        empty={`No tiene ${company()}s relacionadas para mostrar`}
        renderRow={(row) => <Row row={row} companies={companies} />}
      />
    </View>
  );
});

const Row = ({ row, companies }: { row: CompanyRecord; companies: Companies }) => (
  <ListRow
    name={row.name}
    picture={{ folder: UploadPaths.COMPANY_URL, file: row.photo_url, fallback: getCompanyIcon() }}
    notes={[`Ced juridica: ${row.ced_juridical ?? ''}`]}
    entries={[
      { label: `Editar ${company()}`, icon: 'pencil', needs: 'editcompany', onPress: () => companies.edit(row) },
      {
        label: `Eliminar ${company()}`,
        icon: 'delete',
        needs: 'deletecompany',
        danger: true,
        onPress: () => void companies.remove(row),
      },
    ]}
  />
);

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
});
