/*
 * Shows one yes-or-no answer as two opposite toggles and keeps no state of its own.
 */
import { StyleSheet, Text, View } from 'react-native';
import { CommonStyles } from '../ui/styles';
import { Toggle, ToggleRow } from '../ui/Toggle';

interface Props {
  /**
   * Drives both toggles: true turns the first on and the second off.
   */
  agree: boolean;
  /**
   * Gets the new value of agree from either toggle. Switching the second on reports false, and
   * switching it off reports true, so the caller need not know which was pressed.
   */
  onChange: (agree: boolean) => void;
}

/** Whether the cashier agrees with what lies in the drawer: one of the two is always on. */
export const Agreement = ({ agree, onChange }: Props) => (
  <View style={styles.box}>
    <ToggleRow style={styles.row}>
      <Text style={CommonStyles.text}>Estoy conforme</Text>
      <Toggle label="Estoy conforme" value={agree} onChange={onChange} />
    </ToggleRow>
    <ToggleRow style={styles.row}>
      <Text style={CommonStyles.text}>No estoy conforme</Text>
      <Toggle label="No estoy conforme" value={!agree} onChange={(disagree) => onChange(!disagree)} />
    </ToggleRow>
  </View>
);

const styles = StyleSheet.create({
  box: { marginBottom: 14 },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 48 },
});
