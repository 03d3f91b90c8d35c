import { PendingScreen } from '../core/PendingScreen';

export default function PinScreen() {
  return <PendingScreen title="PinScreen" />;
}
