import { useContext, useEffect, useState } from 'react';
import { SceneContext } from './returned';

const works = new Map<string, { work: unknown; close: () => void }>();

/**
 * What a scene works on, one for each. It is opened once and lives until the scene closes: Android may take down all
 * that is drawn and draw it anew, and what stands in a cart is still there.
 */
export function useSceneWork<Work>(make: () => Work, open: (work: Work) => () => void): Work {
  const scene = useContext(SceneContext);
  const [work] = useState(() => (works.get(scene)?.work as Work | undefined) ?? make());
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was made first is opened once
  useEffect(() => {
    if (!works.has(scene)) works.set(scene, { work, close: open(work) });
  }, []);
  return work;
}

/** Called at every change of the open scenes. */
export function closeOtherScenes(open: readonly string[]): void {
  for (const [scene, { close }] of works) {
    if (open.includes(scene)) continue;
    works.delete(scene);
    close();
  }
}
