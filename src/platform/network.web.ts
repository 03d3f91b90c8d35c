import { observable, runInAction } from 'mobx';

const state = observable({ online: globalThis.navigator?.onLine ?? true });
const follow = (online: boolean) => () =>
  runInAction(() => {
    state.online = online;
  });

globalThis.addEventListener?.('online', follow(true));
globalThis.addEventListener?.('offline', follow(false));

/** Whether the internet can be reached, as the browser last reported it. */
export const network = {
  get online(): boolean {
    return state.online;
  },
};
