import 'expo';
import { AppRegistry, Platform } from 'react-native';
import { AppRouter } from './src/app/AppRouter';
import { ENTRY } from './src/core/config';
import { currentEdition } from './src/core/editions';

AppRegistry.registerComponent(ENTRY, () => AppRouter);

if (Platform.OS === 'web') {
  document.title = currentEdition().name;
  AppRegistry.runApplication(ENTRY, { rootTag: document.getElementById('root') });
}
