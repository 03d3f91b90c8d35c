/*
 * Lists the patients' files page by page with a search, and opens the one that is pressed. The row
 * hands the whole file to the 'medicalFile' route, so the next screen has all it shows without a
 * request of its own.
 */
import { useState } from 'react';
import { UploadPaths } from '../../api/paths';
import { router } from '../../core/router';
import { Avatar } from '../../ui/Avatar';
import { ListRow } from '../../ui/ListRow';
import { ListScreen } from '../../ui/ListScreen';
import { medicalFiles } from './MedicalFiles';

export default function MedicalFilesScreen() {
  // The function is passed, not called: React runs it on the first render and keeps the list, with
  // its pages and search, through later ones.
  const [list] = useState(medicalFiles);
  return (
    <ListScreen
      title="Expedientes médicos"
      list={list}
      search
      keyOf={({ identification, name, email }) => `${identification} ${name} ${email}`}
      icon="folder-open-outline"
      empty="No hay expedientes médicos registrados"
      renderRow={(file) => {
        const { identification, consultations, photo_url } = file;
        const name = file.name ?? '';
        return (
          <ListRow
            name={name}
            picture={<Avatar folder={UploadPaths.CUSTOMER_URL} file={photo_url} name={name} size={48} />}
            notes={[identification, `Consultas ${consultations?.length ?? 0}`]}
            onPress={() => router.open('medicalFile', { file })}
          />
        );
      }}
    />
  );
}
