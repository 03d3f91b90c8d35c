import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { OrderServiceItem } from '../../api/workshop/records';
import { Field } from '../../ui/Field';
import { Prompt } from '../../ui/Prompt';
import { Ink } from '../../ui/palette';

interface Props {
  /** Null while it is closed. */
  job: OrderServiceItem | null;
  onPressClose: () => void;
  onPressSave: (text: string) => void;
}

/** What whoever works on a job should know. */
export const NotesDialog = observer(function NotesDialog({ job, onPressClose, onPressSave }: Props) {
  const [typed, setTyped] = useState<string>();
  useEffect(() => {
    if (job) setTyped(undefined);
  }, [job]);
  const text = typed ?? job?.notes ?? '';
  return (
    <Prompt
      visible={!!job}
      title="Notas"
      refuse={{ label: 'Salir', onPress: onPressClose }}
      action={{
        label: 'Guardar',
        icon: 'content-save',
        color: Ink.go,
        // Untouched, it may be older than what somebody else has written.
        onPress: () => (typed === undefined ? onPressClose() : onPressSave(typed)),
      }}
    >
      <Field
        multiline
        numberOfLines={5}
        placeholder="Escriba la nota que desea agregar!"
        value={text}
        onChangeText={setTyped}
      />
    </Prompt>
  );
});
