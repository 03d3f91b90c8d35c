import { Text } from 'react-native';
import { Ink } from '../ui/palette';

/** What a record says of something, or that it says nothing. */
export function Known({ value }: { value: unknown }) {
  const text = String(value ?? '').trim();
  return text || <Text style={{ color: Ink.faint, fontWeight: 'normal' }}>No definido</Text>;
}
