/*
 * Turns the entry's current dialog object into the component for its kind. The last one opened is
 * kept in a ref with a running number, so there is still something to draw, with `visible` false,
 * once the entry holds null.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { QuickItemDialog } from '../../sale/views/QuickItemDialog';
import type { ItemDialog, ItemEntry } from '../ItemEntry';
import { EditCartLineDialog } from './EditCartLineDialog';
import { FragmentedProductDialog } from './FragmentedProductDialog';
import { ModifiersDialog } from './ModifiersDialog';
import { ProductDetailDialog } from './ProductDetailDialog';

/** The dialog that is open for an item. One that closes stays drawn until it has faded out. */
export const ItemDialogs = observer(function ItemDialogs({ entry }: { entry: ItemEntry }) {
  const latest = useRef<{ dialog: ItemDialog | null; opening: number }>({ dialog: null, opening: 0 });
  const { dialog: open } = entry;
  // Compared by identity, so drawing the same dialog again doesn't count as an opening. The first
  // gets key 1, closing keeps it, and the next gets 2, which makes React mount it anew without the
  // old local state.
  if (open && open !== latest.current.dialog) {
    latest.current = { dialog: open, opening: latest.current.opening + 1 };
  }
  const { dialog, opening } = latest.current;
  // Every opening starts afresh, also of the same kind of dialog.
  return dialog && <Dialog key={opening} dialog={dialog} visible={open !== null} />;
});

function Dialog({ dialog, visible }: { dialog: ItemDialog; visible: boolean }) {
  switch (dialog.kind) {
    case 'addOns':
      return <ModifiersDialog dialog={dialog} visible={visible} />;
    case 'detail':
      return <ProductDetailDialog dialog={dialog} visible={visible} />;
    case 'edit':
      return <EditCartLineDialog dialog={dialog} visible={visible} />;
    case 'fragments':
      return <FragmentedProductDialog dialog={dialog} visible={visible} />;
    case 'quick':
      return <QuickItemDialog dialog={dialog} visible={visible} />;
  }
}
