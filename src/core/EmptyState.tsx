import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';

/** What a list shows when there is nothing in it. */
export const EmptyState = ({ icon, text }: { icon: IconName; text: string }) => (
  <View style={styles.box}>
    <Icon name={icon} size={72} color="#b8bdc2" />
    <Text style={styles.text}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  box: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24, gap: 12 },
  text: { fontSize: 17, color: '#616161', textAlign: 'center' },
});
