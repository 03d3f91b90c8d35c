/*
 * Draws one row: a text field for a customer's name and, beside it, a button for choosing one
 * instead. It keeps no state: the name comes in as a prop and typing goes out through onType, so
 * the caller has to hand the new name back for the field to show it.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { Field } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';

interface Props {
  name: string;
  error?: boolean | string;
  /**
   * Gets the whole text of the field after a change, not just the letters that were added.
   */
  onType: (name: string) => void;
  /** Opens the list of customers. */
  onChoose: () => void;
}

/** For whom a document is: somebody typed, or one of the customers. */
export const ClientField = ({ name, error, onType, onChoose }: Props) => (
  <View style={styles.row}>
    <View style={CommonStyles.fill}>
      <Field
        label="Nombre del cliente"
        placeholder="Nombre del cliente"
        icon="account"
        autoCapitalize="words"
        value={name}
        error={error}
        onChangeText={onType}
      />
    </View>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Elegir cliente"
      onPress={onChoose}
      style={({ pressed }) => [styles.choose, pressed && CommonStyles.pressed]}
    >
      <Icon name="account-plus" size={24} color="white" />
    </Pressable>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  // Beside the field itself, below its label.
  choose: {
    width: 52,
    height: 48,
    marginTop: 24,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.go,
  },
});
