import type { Given, Returned, SceneKey, Way } from './scenes';

export type Params = Record<string, unknown>;

/** What holds the scenes: the app's navigation, or a list in a test. */
export interface Stack {
  open: (scene: SceneKey, params: Params) => void;
  replace: (scene: SceneKey, params: Params) => void;
  back: () => void;
  /** Merges a record into the visible scene's inputs and tells it, once, that they arrived. */
  refresh: (record: Params) => void;
  /** Fetches the code of scenes that are likely to come next. */
  preload?: (scenes: SceneKey[]) => void;
  /** The scene that can be seen. */
  visible?: () => string | undefined;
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

function go(move: 'open' | 'replace', scene: SceneKey, inputs: object = {}): void {
  moves += 1;
  stack?.[move](scene, inputs as Params);
}

export const router = {
  /** Puts a scene on top of the visible one. */
  open: <Key extends SceneKey>(scene: Key, ...[inputs]: Given<Key>): void => go('open', scene, inputs),
  /** Closes the visible scene and puts another in its place. */
  replace: <Key extends SceneKey>(scene: Key, ...[inputs]: Given<Key>): void => go('replace', scene, inputs),
  /** Opens what an entry of a menu leads to, or puts it in the place of the visible scene. */
  follow: ({ scene, inputs }: Way, move: 'open' | 'replace' = 'open'): void => go(move, scene, inputs?.()),
  /** Closes the visible scene; a record, when given, is handed to the one below. */
  back(record?: Returned): void {
    moves += 1;
    stack?.back();
    if (record) router.refresh(record);
  },
  refresh: (record: Returned): void => stack?.refresh(record as Params),
  /** Whether nothing lies over a scene, which goes on working below others. */
  shows: (scene: SceneKey): boolean => (stack?.visible?.() ?? scene) === scene,
  /** Fetches the code of scenes that are likely to come next, so that they open at once. */
  preload: (...scenes: SceneKey[]): void => stack?.preload?.(scenes),
};
