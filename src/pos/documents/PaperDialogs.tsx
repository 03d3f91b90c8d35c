import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import type { CartPapers } from './CartPapers';
import { SavePaper } from './SavePaper';
import { SavePaperDialog } from './SavePaperDialog';
import { SplitBillDialog } from './SplitBillDialog';

/** The one dialog that makes a document of the cart; it keeps showing what it showed while it fades out. */
export const PaperDialogs = observer(function PaperDialogs({ papers }: { papers: CartPapers }) {
  const shown = useRef(papers.dialog);
  const visible = papers.dialog !== null;
  if (papers.dialog) shown.current = papers.dialog;
  const dialog = shown.current;
  if (dialog instanceof SavePaper) return <SavePaperDialog dialog={dialog} visible={visible} />;
  return dialog && <SplitBillDialog bill={dialog} visible={visible && dialog.visible} />;
});
