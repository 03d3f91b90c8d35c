/** One for each open window: whether its scene is the visible one. */
const windows = new Set<() => boolean>();

/** The answered function tells that the window is closed. */
export function openWindow(isInSight: () => boolean): () => void {
  const own = () => isInSight();
  windows.add(own);
  return () => void windows.delete(own);
}

/** Whether a window lies over the visible scene. */
export const hasWindow = (): boolean => [...windows].some((isInSight) => isInSight());
