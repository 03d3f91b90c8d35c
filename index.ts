import 'expo';
import { AppRegistry, Platform } from 'react-native';
import { AppRouter } from './src/app/AppRouter';
import { ENTRY } from './src/core/config';
import { currentEdition } from './src/core/editions';

AppRegistry.registerComponent(ENTRY, () => AppRouter);

if (Platform.OS === 'web') {
  document.title = currentEdition().name;
  // Otherwise the keyboard lies over what stands at the foot of the page.
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]');
  if (viewport) viewport.content += ', interactive-widget=resizes-content';
  AppRegistry.runApplication(ENTRY, { rootTag: document.getElementById('root') });
}
