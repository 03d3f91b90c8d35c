/*
 * Draws the heading of the open table as one row: an icon, a middle part, and buttons to rename
 * and close. The middle shows a text field while a name is being typed, otherwise the passing
 * news, otherwise the name. It keeps no state: presses and typing go to the order or the
 * restaurant, and the observer draws again when what it read there changes.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { Restaurant } from '../Restaurant';
import { News } from './OrderBands';

/** The open table's passing name, which can be changed, and the way to let go of the table. */
export const TableName = observer(function TableName({ restaurant }: { restaurant: Restaurant }) {
  const { order } = restaurant;
  // An empty string still counts as editing, so clearing the field doesn't close it.
  const editing = order.typedName !== undefined;
  // Id 0 gets no rename button; without a table this is false.
  const takeAway = order.table?.id === 0;
  // Editing goes before news, or a dish arriving would take the field away mid-word. The pencil
  // calls typeName without arguments, so the press event isn't taken for text.
  return (
    <View style={CommonStyles.row}>
      <Icon name={takeAway ? 'food-takeout-box-outline' : 'table-furniture'} color="white" />
      {editing ? (
        <TextInput
          accessibilityLabel="Nombre de la mesa"
          placeholder="Nombre de la mesa"
          placeholderTextColor={Ink.faint}
          value={order.typedName}
          autoFocus
          onChangeText={order.typeName}
          onSubmitEditing={order.saveName}
          style={[styles.name, styles.field]}
        />
      ) : order.news.text ? (
        <View style={styles.name}>
          <News text={order.news.text} lines={2} />
        </View>
      ) : (
        <Text style={styles.name} numberOfLines={1}>
          {order.name}
        </Text>
      )}
      {!takeAway && (
        <TableButton
          icon={editing ? 'check' : 'pencil'}
          label={editing ? 'Guardar nombre' : 'Cambiar nombre'}
          onPress={editing ? order.saveName : () => order.typeName()}
        />
      )}
      <TableButton icon="close-circle" label="Cerrar mesa" color="#ff8a80" onPress={restaurant.closeTable} />
    </View>
  );
});

interface ButtonProps {
  icon: IconName;
  /**
   * Only screen readers get it; the button shows just its icon.
   */
  label: string;
  color?: string;
  onPress: () => void;
}

const TableButton = ({ icon, label, color = 'white', onPress }: ButtonProps) => (
  <Pressable accessibilityRole="button" accessibilityLabel={label} onPress={onPress} style={styles.button}>
    <Icon name={icon} color={color} />
  </Pressable>
);

/**
 * The field's black text wins over the name's white because its style comes later in the array.
 */
const styles = StyleSheet.create({
  name: { flex: 1, minWidth: 0, paddingHorizontal: 8, fontSize: 17, fontWeight: 'bold', color: 'white' },
  field: { height: 40, paddingVertical: 0, backgroundColor: 'white', color: 'black', borderRadius: 8 },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
