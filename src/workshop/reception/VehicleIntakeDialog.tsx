/*
 * Shows the window in which a vehicle is taken in, by its plate or as one without a plate. The
 * dialog holds no state of its own: plate, toggle, visibility and loading come from the intake it
 * is given, and typing, toggling, closing and adding go back to it as calls. The enter key and the
 * button "Agregar" both end in intake.add(). While loading, field and toggle are locked and
 * "Cancelar" is gone.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '../../ui/Button';
import { DialogCard } from '../../ui/DialogCard';
import { Field } from '../../ui/Field';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import type { VehicleIntake } from './VehicleIntake';

/**
 * Stays the accessibility label even while the placeholder reads NO_PLATE.
 */
const PLATE = 'Placa / Matricula';
const NO_PLATE = 'No Tiene Placa / Matricula';

export const VehicleIntakeDialog = observer(function VehicleIntakeDialog({ intake }: { intake: VehicleIntake }) {
  // Read inside observer, so a change to one of these four renders the dialog again.
  const { visible, plaque, selected, loading } = intake;
  return (
    <DialogCard visible={visible} title="Ingreso de Vehículo" onClose={intake.close}>
      <Field
        icon="card-text-outline"
        placeholder={selected ? NO_PLATE : PLATE}
        accessibilityLabel={PLATE}
        value={plaque}
        editable={!selected && !loading}
        autoFocus
        autoCapitalize="characters"
        autoCorrect={false}
        returnKeyType="go"
        onChangeText={intake.setPlaque}
        onSubmitEditing={() => void intake.add()}
      />
      <ToggleRow style={styles.none}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>{NO_PLATE}</Text>
        <Toggle label={NO_PLATE} value={selected} onChange={intake.toggleSelected} disabled={loading} />
      </ToggleRow>
      <View style={styles.buttons}>
        {!loading && (
          <Button label="Cancelar" kind="outline" color={Ink.stop} onPress={intake.close} style={CommonStyles.fill} />
        )}
        <Button
          label="Agregar"
          icon="plus"
          color={Ink.go}
          busy={loading}
          onPress={() => void intake.add()}
          style={CommonStyles.fill}
        />
      </View>
    </DialogCard>
  );
});

const styles = StyleSheet.create({
  none: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: Palette.alert_warning,
  },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 16 },
});
