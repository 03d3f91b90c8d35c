/*
 * Hands the failures of the given FieldWork to WorkList. A press opens the failure route with the
 * item and the company_id, which the screen there takes as its props.
 */
import { observer } from 'mobx-react-lite';
import { router } from '../../core/router';
import type { FieldWork } from '../FieldWork';
import { WorkList } from './WorkList';

/** The reported failures of the chosen zone. */
export const FailureList = observer(function FailureList({ work }: { work: FieldWork }) {
  return (
    <WorkList
      work={work}
      kind="failure"
      items={work.failure}
      icon="pipe-leak"
      empty="No hay averías reportadas"
      onPress={(item) => router.open('failure', { item, company_id: work.company_id })}
    />
  );
});
