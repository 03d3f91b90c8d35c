import { router } from '../core/router';

/** What "Atras" and the device's back button do where nothing can be lost. */
export const leave = (): true => {
  router.back();
  return true;
};
