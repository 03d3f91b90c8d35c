import { storedCompanies } from '../core/session';
import { renderCompanyDropdownRow } from './DropdownRenderers';
import { getCompanyIcon } from './editionIcons';
import { SelectField } from './SelectField';

interface Props {
  /** Position in the stored companies, null when none is chosen. */
  index: number | null;
  onSelect: (index: number) => void;
  error?: boolean | string;
  placeholder?: string;
  label?: string;
}

/** The company that a record belongs to; people with only one don't see it. */
export const CompanyField = ({
  index,
  onSelect,
  error,
  placeholder = 'Seleccione una compañía',
  label = 'Compañía',
}: Props) => {
  const companies = storedCompanies();
  if (companies.length < 2 && index !== null) return null;
  return (
    <SelectField
      label={label}
      required
      icon={getCompanyIcon()}
      items={companies}
      index={index}
      onSelect={onSelect}
      error={error}
      placeholder={placeholder}
      renderRow={renderCompanyDropdownRow}
    />
  );
};
