import { createContext, useContext, useEffect, useRef } from 'react';
import type { Params } from '../core/router';
import type { SceneReturns } from '../core/scenes';

const receivers = new Set<{ scene: string; receive: (record: Params) => void }>();

/** Which opening of a scene the code below it belongs to. */
export const SceneContext = createContext('');

export const deliver = (scene: string, record: Params): void => {
  for (const receiver of receivers) if (receiver.scene === scene) receiver.receive(record);
};

/** Hears, once each, the records that closing scenes hand to this one: `useReturned<'sales'>(history.returned)`. */
export function useReturned<Key extends keyof SceneReturns>(receive: (record: SceneReturns[Key]) => void): void {
  const scene = useContext(SceneContext);
  const latest = useRef(receive);
  latest.current = receive;
  useEffect(() => {
    const own = { scene, receive: (record: Params) => latest.current(record) };
    receivers.add(own);
    return () => void receivers.delete(own);
  }, [scene]);
}
