/*
 * Draws a state as its icon and word, both in the state's own color, so that the screens using it
 * show the same state alike.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '../../ui/Icon';
import { CommonStyles } from '../../ui/styles';
import type { State } from './state';

export const StateLine = ({ state: { icon, word, color } }: { state: State }) => (
  <View style={[CommonStyles.row, styles.line]}>
    <Icon name={icon} size={22} color={color} />
    <Text style={[styles.word, { color }]}>{word}</Text>
  </View>
);

const styles = StyleSheet.create({
  line: { gap: 6 },
  word: { fontSize: 16, fontWeight: 'bold' },
});
