import { whole } from '../api/answers';
import { Segments } from './Segments';

const GENDERS = [
  { value: 1, label: 'Masculino' },
  { value: 2, label: 'Femenino' },
];

interface Props {
  /** As the record has it; anything but the two chooses neither. */
  value: unknown;
  onChange: (gender: number) => void;
}

export const GenderField = ({ value, onChange }: Props) => (
  <Segments label="Género" choices={GENDERS} value={whole(value)} onChange={onChange} />
);
