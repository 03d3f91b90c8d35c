import 'expo';
import { AppRegistry, Platform } from 'react-native';
import { AppRouter } from './src/core/AppRouter';
import { currentEdition } from './src/core/editions';

const ENTRY = 'TarveloAppRN';

AppRegistry.registerComponent(ENTRY, () => AppRouter);

if (Platform.OS === 'web') {
  document.title = currentEdition().name;
  AppRegistry.runApplication(ENTRY, { rootTag: document.getElementById('root') });
}
