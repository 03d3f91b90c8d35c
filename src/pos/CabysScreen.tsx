/*
 * Renders PendingScreen, passing this component's own name as the title.
 */
import { PendingScreen } from '../core/PendingScreen';

export default function CabysScreen() {
  return <PendingScreen title="CabysScreen" />;
}
