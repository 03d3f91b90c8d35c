import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Fragment, type ReactNode, useEffect, useId } from 'react';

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
  return [...layers].map(([id, layer]) => <Fragment key={id}>{layer}</Fragment>);
});
