import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { Ink } from './palette';

interface Props {
  icon: IconName;
  text: string;
  /** What can be done about it. */
  children?: ReactNode;
}

/** What a list shows when there is nothing in it. */
export const EmptyState = ({ icon, text, children }: Props) => (
  <View style={styles.box}>
    <Icon name={icon} size={72} color="#b8bdc2" />
    <Text style={styles.text}>{text}</Text>
    {children}
  </View>
);

const styles = StyleSheet.create({
  box: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24, gap: 12 },
  text: { fontSize: 17, color: Ink.faint, textAlign: 'center' },
});
