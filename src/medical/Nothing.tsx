import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';

/** What a part of a record says when there is nothing in it. */
export const Nothing = ({ text }: { text: string }) => (
  <View style={styles.box}>
    <Icon name="cancel" size={28} color={Palette.danger} />
    <Text style={styles.text}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  box: { alignItems: 'center', gap: 6, padding: 16 },
  text: { fontSize: 16, color: Ink.faint, textAlign: 'center' },
});
