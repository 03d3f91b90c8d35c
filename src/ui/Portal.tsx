import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useId, useState } from 'react';
import { Guard } from './Guard';
import { Broken, Overlay } from './Overlay';

const layers = observable.map<string, ReactNode>(undefined, { deep: false });

/**
 * Draws its children over the whole screen, below questions and toasts, wherever it stands itself.
 * For a field inside a scrolling form that opens an `Overlay` of its own.
 */
export function Portal({ children }: { children: ReactNode }) {
  const id = useId();
  useEffect(() => runInAction(() => void layers.set(id, children)));
  useEffect(() => () => runInAction(() => void layers.delete(id)), [id]);
  return null;
}

export const PortalHost = observer(function PortalHost() {
  return [...layers].map(([id, layer]) => (
    <Guard key={id} frame={(message) => <BrokenLayer>{message}</BrokenLayer>}>
      {layer}
    </Guard>
  ));
});

function BrokenLayer({ children }: { children: ReactNode }) {
  const [open, setOpen] = useState(true);
  const close = () => setOpen(false);
  return (
    <Overlay visible={open} onClose={close}>
      <Broken onClose={close}>{children}</Broken>
    </Overlay>
  );
}
