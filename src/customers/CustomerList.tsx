import { observer } from 'mobx-react-lite';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { whole } from '../api/answers';
import { UploadPaths } from '../api/paths';
import type { Customer } from '../api/pos';
import { getPermission } from '../core/session';
import { Button } from '../ui/Button';
import { filled } from '../ui/contrast';
import { EmptyState } from '../ui/EmptyState';
import { Icon } from '../ui/Icon';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { MoreButton } from '../ui/MoreButton';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { SearchField } from '../ui/SearchField';
import { useShape } from '../ui/shape';
import { CommonStyles, searchedList, shadow } from '../ui/styles';
import type { CustomerChoice } from './CustomerChoice';
import { person } from './person';

interface Props {
  choice: CustomerChoice;
  /** Shows the button for a new customer. */
  adds: boolean;
  /** The one chosen so far. */
  customer: Customer | null;
  onSelect: (customer: Customer) => void;
}

export const CustomerList = observer(function CustomerList({ choice, adds, customer, onSelect }: Props) {
  const { customers } = choice;
  const { wide } = useShape();
  const chosen = whole(customer?.id);
  return (
    <View style={CommonStyles.fill}>
      <SearchField list={customers} autoFocus />
      {customer && chosen > 0 && getPermission('editcustomer') && (
        <View style={styles.chosen}>
          <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={1}>
            {customer.name}
          </Text>
          <Button label="Editar" icon="pencil" kind="outline" onPress={() => choice.edit(customer)} />
        </View>
      )}
      {customers.rows ? (
        <FlatList
          {...searchedList}
          key={wide ? 'wide' : 'narrow'}
          numColumns={wide ? 2 : 1}
          data={customers.rows}
          keyExtractor={({ id }) => String(id)}
          contentContainerStyle={styles.rows}
          ListEmptyComponent={<EmptyState icon="account-search" text={`No hay ${person()}s que mostrar`} />}
          ListFooterComponent={
            <MoreButton
              visible={customers.more}
              loading={customers.loading && !customers.searching}
              onPress={customers.next}
            />
          }
          renderItem={({ item }) => (
            <Row customer={item} selected={whole(item.id) === chosen} half={wide} onSelect={onSelect} />
          )}
        />
      ) : (
        <LoadingSpinner />
      )}
      {adds && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`Agregar ${person()}`}
          onPress={choice.add}
          style={({ pressed }) => [styles.add, pressed && CommonStyles.pressed]}
        >
          <Icon name="plus" size={32} color={ink} />
        </Pressable>
      )}
    </View>
  );
});

interface RowProps {
  customer: Customer;
  selected: boolean;
  /** Two rows stand side by side. */
  half: boolean;
  onSelect: (customer: Customer) => void;
}

const Row = ({ customer, selected, half, onSelect }: RowProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={customer.name}
    aria-selected={selected}
    onPress={() => onSelect(customer)}
    style={({ pressed }) => [
      styles.row,
      half && styles.half,
      selected && styles.selected,
      pressed && CommonStyles.pressed,
    ]}
  >
    <Picture
      folder={UploadPaths.CUSTOMER_URL}
      file={customer.photo_url}
      fallback="account"
      size={44}
      style={styles.picture}
    />
    <View style={CommonStyles.fill}>
      <Text style={styles.name} numberOfLines={1}>
        {customer.name}
      </Text>
      <Text style={styles.identification} numberOfLines={1}>
        {customer.identification}
      </Text>
    </View>
    {selected && <Icon name="check-circle" size={28} color={Palette.success} />}
  </Pressable>
);

const { surface, ink } = filled(Palette.main);

const styles = StyleSheet.create({
  chosen: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 6,
    backgroundColor: Palette.alert_info,
  },
  // The last row can be scrolled out from under the round button.
  rows: { flexGrow: 1, paddingBottom: 84 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 68,
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  half: { width: '50%' },
  selected: { backgroundColor: Palette.alert_success },
  picture: { borderRadius: 22 },
  name: { fontSize: 17, fontWeight: '600', color: Palette.primary_text },
  identification: { fontSize: 15, color: Ink.faint, marginTop: 2 },
  add: {
    position: 'absolute',
    right: 16,
    bottom: 16,
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: surface,
    ...shadow,
  },
});
