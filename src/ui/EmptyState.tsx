import { StyleSheet, Text, View } from 'react-native';
import { toast } from '../platform/dialogs';
import { Button } from './Button';
import { Icon, type IconName } from './Icon';
import { Ink } from './palette';

interface Props {
  icon: IconName;
  text: string;
  /** It is empty because nothing came. */
  onRetry?: () => void;
}

/** What was told of the last try is over. */
function again(onRetry: () => void): void {
  toast.clear();
  onRetry();
}

/** What a list shows when there is nothing in it. */
export const EmptyState = ({ icon, text, onRetry }: Props) => (
  <View style={styles.box}>
    <Icon name={icon} size={72} color="#b8bdc2" />
    <Text style={styles.text}>{text}</Text>
    {onRetry && <Button label="Reintentar" icon="reload" kind="outline" onPress={() => again(onRetry)} />}
  </View>
);

const styles = StyleSheet.create({
  box: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24, gap: 12 },
  text: { fontSize: 17, color: Ink.faint, textAlign: 'center' },
});
