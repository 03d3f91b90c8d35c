import type { ShopInputs, ShopReturns } from './inputsOfShop';
import type { TradeInputs, TradeReturns } from './inputsOfTrades';
import type { None } from './sceneNone';

/** What every scene is opened with. */
export interface SceneInputs extends ShopInputs, TradeInputs {}

/** What a scene may hear from one that closes above it. */
export interface SceneReturns extends ShopReturns, TradeReturns {}

/** What some scene hears. */
export type Returned = SceneReturns[keyof SceneReturns];

export type SceneKey = keyof SceneInputs;

/** Scenes that take nothing are opened without a record. */
export type Given<Key extends SceneKey> = keyof SceneInputs[Key] extends never
  ? []
  : None extends SceneInputs[Key]
    ? [inputs?: SceneInputs[Key]]
    : [inputs: SceneInputs[Key]];

/** A scene with the inputs that it takes: what an entry of a menu leads to. `inputs` are worked out at the tap. */
export type Way = {
  [Key in SceneKey]: { scene: Key } & (keyof SceneInputs[Key] extends never
    ? { inputs?: undefined }
    : None extends SceneInputs[Key]
      ? { inputs?: () => SceneInputs[Key] }
      : { inputs: () => SceneInputs[Key] });
}[SceneKey];
