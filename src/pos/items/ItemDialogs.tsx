import { observer } from 'mobx-react-lite';
import type { ItemEntry } from '../ItemEntry';

/** The dialog that is open for an item, if any. */
export const ItemDialogs = observer(function ItemDialogs({ entry: _entry }: { entry: ItemEntry }) {
  return null;
});
