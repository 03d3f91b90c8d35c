import MaterialCommunityIcons from '@expo/vector-icons/MaterialCommunityIcons';
import { type ComponentProps, memo } from 'react';

export type IconName = ComponentProps<typeof MaterialCommunityIcons>['name'];

interface Props {
  name: IconName;
  size?: number;
  color?: string;
}

/** A drawing beside a text; the text says what it means, so readers aloud skip it. */
export const Icon = memo(function Icon({ name, size = 24, color = 'black' }: Props) {
  return <MaterialCommunityIcons name={name} size={size} color={color} aria-hidden />;
});

/** Fetches all drawings before the first one is shown: without them a field jumps when its icon arrives. */
export const loadIcons = (): Promise<void> => MaterialCommunityIcons.loadFont().catch(() => undefined);
