import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';
import { observable, runInAction } from 'mobx';

const state = observable({ online: true });
const follow = ({ isInternetReachable }: NetworkState) =>
  runInAction(() => {
    state.online = isInternetReachable === true;
  });

addNetworkStateListener(follow);
getNetworkStateAsync().then(follow, () => undefined);

/** Whether the internet can be reached, as the device last reported it. */
export const network = {
  get online(): boolean {
    return state.online;
  },
};
