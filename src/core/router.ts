import type { SceneKey } from '../app/scenes';

export type Params = Record<string, unknown>;

/** What holds the scenes: the app's navigation, or a list in a test. */
export interface Stack {
  open: (scene: SceneKey, params: Params) => void;
  replace: (scene: SceneKey, params: Params) => void;
  back: () => void;
  /** Merges a record into the visible scene's inputs and tells it, once, that they arrived. */
  refresh: (record: Params) => void;
}

let stack: Stack | undefined;

export const attachStack = (next: Stack): void => {
  stack = next;
};

/** Changes of scene so far. */
let moves = 0;

/** The function it hands over tells whether the scene has stayed the same since. */
export function watchScene(): () => boolean {
  const before = moves;
  return () => moves === before;
}

export const router = {
  /** Puts a scene on top of the visible one. */
  open(scene: SceneKey, params: Params = {}): void {
    moves += 1;
    stack?.open(scene, params);
  },
  /** Closes the visible scene and puts another in its place. */
  replace(scene: SceneKey, params: Params = {}): void {
    moves += 1;
    stack?.replace(scene, params);
  },
  /** Closes the visible scene; a record, when given, is handed to the one below. */
  back(record?: Params): void {
    moves += 1;
    stack?.back();
    if (record) stack?.refresh(record);
  },
  refresh: (record: Params): void => stack?.refresh(record),
};
