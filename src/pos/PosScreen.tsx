import { PendingScreen } from '../core/PendingScreen';

export default function PosScreen() {
  return <PendingScreen title="PosScreen" />;
}
