/*
 * Fixes JobsScreen to the WORKSHOP trade, whatever trade the scene inputs may hold.
 */
import type { SceneInputs } from '../../core/scenes';
import { JobsScreen } from './JobsScreen';
import { WORKSHOP } from './trade';

export default function ServiceItemScreen(inputs: SceneInputs['serviceItem']) {
  return <JobsScreen {...inputs} trade={WORKSHOP} />;
}
