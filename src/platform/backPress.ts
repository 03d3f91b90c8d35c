import { BackHandler } from 'react-native';

/** The device's back button: the handler that came last is asked first. Answers what ends the watch. */
export function watchBack(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}
