/*
 * Shows the shared JobsScreen with the scene's inputs and the car wash as trade.
 */
import type { SceneInputs } from '../core/scenes';
import { JobsScreen } from '../workshop/jobs/JobsScreen';
import { CAR_WASH } from './work';

export default function ServiceItemCarWashScreen(inputs: SceneInputs['serviceItemCarWash']) {
  return <JobsScreen {...inputs} trade={CAR_WASH} />;
}
