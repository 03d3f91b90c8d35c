/*
 * Draws the one dialog that OfflineSale has open over the sale, chosen by the kind of its window.
 * Windows remembers the last window, and One turns it into a dialog that is visible or on its way
 * out. Closing sets the window to null, while the remembered one goes on supplying the content.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { QuickItemDialog } from '../../sale/views/QuickItemDialog';
import { LineEditDialog } from '../goods/LineEditDialog';
import { ProductEditDialog } from '../goods/ProductEditDialog';
import { BoxesDialog } from './BoxesDialog';
import { ClientPicker } from './ClientPicker';
import { NewProformDialog } from './NewProformDialog';
import type { OfflineSale, Window } from './OfflineSale';

interface Props {
  offline: OfflineSale;
}

/** What lies over the sale. One that closes stays drawn until it has faded out. */
export const Windows = observer(function Windows({ offline }: Props) {
  const latest = useRef<{ window: Window | null; opening: number }>({ window: null, opening: 0 });
  const { window: open } = offline;
  // The first window gets opening 1, and drawing it again keeps that number. Closed, it stays here
  // with visible false. The next window object gets 2, and with this new key React mounts a fresh
  // dialog, even for the same kind, so nothing typed before is carried over.
  if (open && open !== latest.current.window) latest.current = { window: open, opening: latest.current.opening + 1 };
  const { window, opening } = latest.current;
  return window && <One key={opening} window={window} visible={open !== null} offline={offline} />;
});

/**
 * The dialogs for a line and for a product have no `visible`: null in place of their subject is
 * what closes them.
 */
function One({ window, visible, offline }: Props & { window: Window; visible: boolean }) {
  const { close, company, sale } = offline;
  switch (window.kind) {
    case 'boxes':
      return <BoxesDialog dialog={window.boxes} visible={visible} />;
    case 'quick':
      return <QuickItemDialog dialog={window.item} visible={visible} />;
    case 'clients':
      return <ClientPicker clients={window.clients} visible={visible} onClose={close} />;
    case 'proform':
      return <NewProformDialog dialog={window.proform} visible={visible} />;
    case 'line':
      return (
        <LineEditDialog
          line={visible ? window.line : null}
          sale={sale}
          onClose={close}
          onChange={offline.lineChanged}
        />
      );
    case 'product':
      return (
        <ProductEditDialog
          product={visible ? window.product : null}
          company_id={company.id}
          money={sale.money}
          onClose={close}
          onChanged={offline.productChanged}
        />
      );
  }
}
