import { asList } from '../../api/answers';
import { getMedicalFiles, type MedicalFile } from '../../api/medical';
import { PagedList } from '../../core/PagedList';
import { storedCompanies } from '../../core/session';
import { toast } from '../../platform/dialogs';

/** The patients of one of the person's companies, each with all that is known of them. */
export const medicalFiles = () =>
  new PagedList<MedicalFile, { company_index: number }>({
    items: 50,
    filter: { company_index: 0 },
    load: async (search, page, { company_index }) =>
      asList<MedicalFile>(await getMedicalFiles(search, storedCompanies()[company_index].id, page)),
    onLastPage: () => toast.note('¡Advertencia!', '¡No hay mas expedientes que mostrar!'),
  });
