import { router } from '../core/router';
import type { Returned } from '../core/scenes';

/** Leaves a screen where nothing can be lost, and tells the one below what it should know. */
export const leaveWith = (record?: Returned) => (): true => {
  router.back(record);
  return true;
};

/** What "Atras" and the device's back button do there. */
export const leave = leaveWith();
