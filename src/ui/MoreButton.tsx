/*
 * Draws an outlined button while `visible` holds and nothing otherwise. It keeps no state: the
 * caller does the loading in `onPress` and reports it through `loading`, which the button gets as
 * `busy`.
 */
import { StyleSheet } from 'react-native';
import { Button } from './Button';
import { Palette } from './palette';

interface Props {
  label?: string;
  visible: boolean;
  loading: boolean;
  onPress: () => void;
}

/** Asks for the next page, under a list. */
export const MoreButton = ({ label = 'Ver más', visible, loading, onPress }: Props) =>
  visible ? (
    <Button label={label} kind="outline" color={Palette.primary} busy={loading} onPress={onPress} style={styles.more} />
  ) : null;

const styles = StyleSheet.create({ more: { alignSelf: 'center', minWidth: 140, marginVertical: 12 } });
