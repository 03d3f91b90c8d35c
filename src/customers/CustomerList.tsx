/*
 * Shows the searchable list of customers, with a strip above it for editing the one chosen so far.
 * The rows and the search text belong to the paged list inside the CustomerChoice, which the
 * search field and the list view share. Tapping a row only reports that customer through onSelect,
 * while adding and editing go directly to the choice, which then switches to its form.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { whole } from '../api/answers';
import { UploadPaths } from '../api/paths';
import type { Customer } from '../api/pos';
import { getPermission } from '../core/session';
import { Button } from '../ui/Button';
import { Icon } from '../ui/Icon';
import { ListView } from '../ui/ListView';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { SearchField } from '../ui/SearchField';
import { spoken } from '../ui/spoken';
import { CommonStyles } from '../ui/styles';
import type { CustomerChoice } from './CustomerChoice';
import { person } from './person';

interface Props {
  choice: CustomerChoice;
  /** Shows the button for a new customer. */
  adds: boolean;
  /** The one chosen so far. */
  customer: Customer | null;
  /**
   * Receives the row as the list holds it; passing it through the choice's own select is left to
   * the caller.
   */
  onSelect: (customer: Customer) => void;
}

export const CustomerList = observer(function CustomerList({ choice, adds, customer, onSelect }: Props) {
  const { customers } = choice;
  // Both this id and each row's id go through whole before they are compared, so the two sides
  // have the same form. The strip needs a result above 0: somebody typed only for the sale, with
  // id 0, gets no edit button. Editing also needs its own permission, editcustomer, separate from
  // the one for adding.
  const chosen = whole(customer?.id);
  return (
    <View style={CommonStyles.fill}>
      <SearchField list={customers} autoFocus />
      {customer && chosen > 0 && getPermission('editcustomer') && (
        <View style={styles.chosen}>
          <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={2}>
            {customer.name}
          </Text>
          <Button label="Editar" icon="pencil" kind="outline" onPress={() => choice.edit(customer)} />
        </View>
      )}
      <ListView
        list={customers}
        keyOf={({ id }) => id}
        icon="account-search"
        empty={`No hay ${person()}s que mostrar`}
        add={adds ? { label: `Agregar ${person()}`, onPress: () => void choice.add() } : undefined}
        renderRow={(row) => <Row customer={row} selected={whole(row.id) === chosen} onSelect={onSelect} />}
      />
    </View>
  );
});

interface RowProps {
  customer: Customer;
  selected: boolean;
  onSelect: (customer: Customer) => void;
}

/**
 * Keeps no state and does not look up the choice: the list works out selected and passes it in.
 * The selection is shown by colour and a check mark, and is also given to screen readers through
 * aria-selected.
 */
const Row = ({ customer, selected, onSelect }: RowProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={spoken(customer.name, customer.identification)}
    aria-selected={selected}
    onPress={() => onSelect(customer)}
    style={({ pressed }) => [styles.row, selected && styles.selected, pressed && CommonStyles.pressed]}
  >
    <Picture
      folder={UploadPaths.CUSTOMER_URL}
      file={customer.photo_url}
      fallback="account"
      size={44}
      style={styles.picture}
    />
    <View style={CommonStyles.fill}>
      <Text style={styles.name} numberOfLines={2}>
        {customer.name}
      </Text>
      <Text style={styles.identification} numberOfLines={1}>
        {customer.identification}
      </Text>
    </View>
    {selected && <Icon name="check-circle" size={28} color={Palette.success} />}
  </Pressable>
);

/**
 * The picture radius of 22 is half its size of 44, which makes it a circle; change both together.
 */
const styles = StyleSheet.create({
  chosen: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 6,
    backgroundColor: Palette.alert_info,
  },
  row: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 68,
    paddingHorizontal: 16,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  selected: { backgroundColor: Palette.alert_success },
  picture: { borderRadius: 22 },
  name: { fontSize: 17, fontWeight: '600', color: Palette.primary_text },
  identification: { fontSize: 15, color: Ink.faint, marginTop: 2 },
});
