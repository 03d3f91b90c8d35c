import { useState } from 'react';
import { UploadPaths } from '../../api/paths';
import type { Company as CompanyRecord } from '../../api/session';
import { getPermission } from '../../core/session';
import { getCompanyIcon } from '../../ui/editionIcons';
import { ListRow } from '../../ui/ListRow';
import { ListScreen } from '../../ui/ListScreen';
import { Companies } from './Companies';
import { Company, company } from './words';

export default function CompaniesScreen() {
  const [companies] = useState(() => new Companies());
  return (
    <ListScreen
      title={`${Company()}s`}
      onAdd={getPermission('addcompany') && companies.add}
      search
      onSearch={companies.searchCompanies}
      list={companies.list}
      keyOf={({ id }) => id}
      icon={getCompanyIcon()}
      empty={`No tiene ${company()}s relacionadas para mostrar`}
      renderRow={(row) => <Row row={row} companies={companies} />}
    />
  );
}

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
