import { observer } from 'mobx-react-lite';
import { EmptyState } from '../../ui/EmptyState';
import type { FieldWork } from '../FieldWork';

/** The reported failures of the chosen zone. */
export const FailureList = observer(function FailureList({ work }: { work: FieldWork }) {
  return <EmptyState icon="pipe-leak" text={`${work.openFailures} averías`} />;
});
