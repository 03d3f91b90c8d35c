import { observer } from 'mobx-react-lite';
import type { ReactElement, ReactNode } from 'react';
import type { Load } from '../core/Load';
import { LoadingOrFailed } from './ListView';

interface Props<Value> {
  of: Load<Value>;
  children: (value: Value) => ReactNode;
}

/** Draws what has been loaded; until then the dots, and after a failure the way to another try. */
export const Loaded = observer(function Loaded<Value>({ of, children }: Props<Value>) {
  if (of.value === null) return <LoadingOrFailed failed={of.failed} onRetry={() => void of.start()} />;
  return children(of.value);
}) as <Value>(props: Props<Value>) => ReactElement;
