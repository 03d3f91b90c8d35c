/*
 * Draws a titled header over a notice that the screen isn't available. The header's arrow and the
 * back button share one `leave`, so both go the same way.
 */
import { View } from 'react-native';
import { useBackButton } from '../platform/backButton';
import { EmptyState } from '../ui/EmptyState';
import { HeaderBar } from '../ui/HeaderBar';
import { leave } from '../ui/leave';
import { CommonStyles } from '../ui/styles';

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
