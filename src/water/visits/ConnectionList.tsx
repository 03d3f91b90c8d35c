import { observer } from 'mobx-react-lite';
import { EmptyState } from '../../ui/EmptyState';
import type { FieldWork } from '../FieldWork';

/** The services of the chosen zone that are to be cut off or connected again. */
export const ConnectionList = observer(function ConnectionList({ work }: { work: FieldWork }) {
  return <EmptyState icon="map-marker" text={`${work.openConnections} servicios`} />;
});
