import { PendingScreen } from '../core/PendingScreen';

export default function HomeScreen() {
  return <PendingScreen title="HomeScreen" />;
}
