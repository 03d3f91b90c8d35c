/*
 * Lists mechanics with a switch in each row, either for a job of the order or for one product. The
 * inputs' action tells which, and Mechanics uses it both to load the list and to handle a touch.
 * For a job the touch is stored and the screen stays; for a product it goes back with the mechanic
 * chosen.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderMechanic } from '../../api/workshop/records';
import type { SceneInputs } from '../../core/scenes';
import { textOf } from '../../core/shown';
import { Avatar } from '../../ui/Avatar';
import { ListScreen } from '../../ui/ListScreen';
import { Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { Mechanics } from './Mechanics';

export default function MechanicScreen(inputs: SceneInputs['mechanic']) {
  const [mechanics] = useState(() => new Mechanics(inputs));
  // The action settles which of the two inputs is present, so it has to be tested before either
  // name is read.
  const { name } = inputs.action === Is.ACTION_SERVICE_ITEM ? inputs.service_item : inputs.product;
  return (
    <ListScreen
      title={textOf(name).toUpperCase()}
      search
      list={mechanics.list}
      returns={{ refresh: 1 }}
      keyOf={({ id }) => id}
      icon="account-off"
      empty="No hay mecánicos que mostrar"
      renderRow={(mechanic) => <Row mechanic={mechanic} mechanics={mechanics} />}
    />
  );
}

/**
 * The new value from the switch is ignored: select works out the opposite from is_selected on the
 * mechanic. The row observes that object, so it redraws when the field changes.
 */
const Row = observer(function Row({ mechanic, mechanics }: { mechanic: OrderMechanic; mechanics: Mechanics }) {
  const { name, email, photo_url, is_selected } = mechanic;
  return (
    <ToggleRow style={styles.row}>
      <Avatar folder="" file={photo_url} name={name} size={48} round />
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.textBold} numberOfLines={2}>
          {name}
        </Text>
        <Text style={CommonStyles.note} numberOfLines={1}>
          {email}
        </Text>
      </View>
      <Toggle
        label={name}
        value={isSet(is_selected)}
        disabled={mechanics.touches.isBusy(mechanic)}
        onChange={() => void mechanics.select(mechanic)}
      />
    </ToggleRow>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 72,
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
});
