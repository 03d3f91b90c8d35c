import type { CabysItem } from '../../api/pos';
import { DialogCard } from '../DialogCard';
import { Portal } from '../Portal';
import { CabysCodes } from './CabysCodes';
import type { CabysAnswer } from './CabysSearch';

interface Props {
  visible: boolean;
  cabys: CabysItem | null;
  /** Takes the chosen entry, the code it was given after "Atras", and null after the device's back button. */
  close: CabysAnswer;
}

/** The catalogue over a dialog or a screen, wherever it stands in it. */
export const CabysPicker = ({ visible, cabys, close }: Props) => (
  <Portal>
    <DialogCard
      visible={visible}
      title="Código cabys"
      scrolls={false}
      onClose={() => close(cabys)}
      onBackButton={() => close(null)}
    >
      <CabysCodes cabys={cabys} onSelect={close} />
    </DialogCard>
  </Portal>
);
