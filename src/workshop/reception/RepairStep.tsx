/*
 * Shows two multiline text fields that write straight into the shared order on every keystroke.
 * Nothing is sent from here and no draft is kept, so whoever holds the same order object sees the
 * text at once. Both fields come from one table and differ just in the order property, label and
 * icon.
 */
import { action } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { RepairOrder } from '../../api/workshop/records';
import { Field } from '../../ui/Field';
import type { IconName } from '../../ui/Icon';
import { KeyboardRoom } from '../../ui/KeyboardRoom';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';

/**
 * `field` is both the React key and the property read and written, so each entry needs a different
 * one.
 */
const TEXTS: { field: 'damages' | 'message'; label: string; icon: IconName }[] = [
  { field: 'damages', label: 'Daños a reparar', icon: 'car-wrench' },
  { field: 'message', label: 'Mensajes y luces de avería', icon: 'car-light-fog' },
];

/** What the client wants repaired, and what the vehicle itself complains of. */
export const RepairStep = observer(function RepairStep({ order }: { order: RepairOrder }) {
  const { wide } = useShape();
  return (
    <KeyboardRoom style={CommonStyles.fill}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.page, wide && { flexDirection: 'row' }]}
      >
        {TEXTS.map(({ field, label, icon }) => (
          <View key={field} style={[CommonStyles.card, styles.card, wide && CommonStyles.fill]}>
            <Field
              label={label}
              placeholder={label}
              icon={icon}
              multiline
              numberOfLines={5}
              clearButtonMode="while-editing"
              value={order[field] ?? ''}
              onChangeText={action((text: string) => {
                // The change handler runs outside render, so `action` wraps the write as MobX
                // expects for observable state. A cleared field stores an empty string, not null;
                // null or undefined is merely shown as empty.
                order[field] = text;
              })}
            />
          </View>
        ))}
      </ScrollView>
    </KeyboardRoom>
  );
});

const styles = StyleSheet.create({
  page: { padding: 12, gap: 12 },
  card: { padding: 14, paddingBottom: 0 },
});
