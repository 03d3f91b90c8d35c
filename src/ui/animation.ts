import { Platform } from 'react-native';

/** Movement runs outside JavaScript where the platform can do that. */
export const useNativeDriver = Platform.OS !== 'web';
