import { Icon } from './Icon';
import { Ink } from './palette';

/** The round mark of what is chosen or done, in a row that can be pressed. */
export const Tick = ({ on, size = 30 }: { on: boolean; size?: number }) => (
  <Icon name={on ? 'check-circle' : 'checkbox-blank-circle-outline'} size={size} color={on ? Ink.go : Ink.faint} />
);
