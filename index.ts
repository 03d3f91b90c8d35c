import 'expo';
import { AppRegistry, Platform } from 'react-native';
import { AppRouter } from './src/core/AppRouter';

const ENTRY = 'TarveloAppRN';

AppRegistry.registerComponent(ENTRY, () => AppRouter);

if (Platform.OS === 'web') AppRegistry.runApplication(ENTRY, { rootTag: document.getElementById('root') });
