/*
 * Fills the screen with a notice and a way back: the header and the device's back button share
 * `leave`, so both do the same.
 */
import { View } from 'react-native';
import { useBackButton } from '../platform/backButton';
import { EmptyState } from './EmptyState';
import { HeaderBar } from './HeaderBar';
import { router } from './router';
import { CommonStyles } from './styles';

/**
 * Kept outside the component, so it is the same function at each render.
 */
const leave = () => {
  router.back();
  return true;
};

/** Stands for a scene that is not built yet. */
export function PendingScreen({ title }: { title: string }) {
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={title} onBack={leave} />
      <EmptyState icon="hammer-wrench" text="Esta pantalla aún no está disponible" />
    </View>
  );
}
