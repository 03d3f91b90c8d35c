import { router } from '../core/router';

/** These screens have taken the place of home. */
export const leave = (): true => {
  router.replace('home');
  return true;
};
