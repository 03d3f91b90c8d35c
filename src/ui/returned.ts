import { createContext, useContext, useEffect, useRef } from 'react';
import type { Params } from '../core/router';

type Receive = (record: Params) => void;

const receivers = new Map<string, Receive>();

/** Which opening of a scene the code below it belongs to. */
export const SceneContext = createContext('');

export const deliver = (scene: string, record: Params): void => receivers.get(scene)?.(record);

/** Hears, once each, the records that closing scenes hand to this one. */
export function useReturned(receive: Receive): void {
  const scene = useContext(SceneContext);
  const latest = useRef(receive);
  latest.current = receive;
  useEffect(() => {
    receivers.set(scene, (record) => latest.current(record));
    return () => void receivers.delete(scene);
  }, [scene]);
}
