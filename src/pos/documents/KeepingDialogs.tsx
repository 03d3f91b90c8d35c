import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import type { CartKeeping } from './CartKeeping';
import { KeepCart } from './KeepCart';
import { KeepCartDialog } from './KeepCartDialog';
import { SplitBillDialog } from './SplitBillDialog';

/** The one dialog that makes a document of the cart; it keeps showing what it showed while it fades out. */
export const KeepingDialogs = observer(function KeepingDialogs({ keeping }: { keeping: CartKeeping }) {
  const shown = useRef(keeping.dialog);
  const visible = keeping.dialog !== null;
  if (keeping.dialog) shown.current = keeping.dialog;
  const dialog = shown.current;
  if (dialog instanceof KeepCart) return <KeepCartDialog dialog={dialog} visible={visible} />;
  return dialog && <SplitBillDialog bill={dialog} visible={visible && dialog.visible} />;
});
