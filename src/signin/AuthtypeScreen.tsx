import { PendingScreen } from '../core/PendingScreen';

export default function AuthtypeScreen() {
  return <PendingScreen title="AuthtypeScreen" />;
}
