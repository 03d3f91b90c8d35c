/*
 * Lets the user choose how often a credit sale is collected and on which days. All choices live in
 * `credits.plan` as positions, so the dialog keeps no state; saving calls `savePlan`, which closes
 * it only after the change is accepted.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { MONTH_DAYS, WEEK_DAYS } from '../checkout/CreditPlan';
import { CheckBox } from '../ui/CheckBox';
import { DialogCard } from '../ui/DialogCard';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import type { CustomerAccount } from './CustomerAccount';

/**
 * The order is the meaning: a position here is `plan.type`, and `savePlan` sends it plus 1, so
 * "Quincenal" at 1 goes out as 2. `Days` tests the same positions.
 */
const TYPES = [
  ['Semanal', 'Seleccione el dia de la semana que se corbrará'],
  ['Quincenal', 'Seleccione las dos fechas del mes en las que se cobrará (cada 15 días)'],
  ['Mensual', 'Seleccione la fecha del mes en la que se cobrará'],
];

/** When the payments of a credit sale are collected. */
export const PlanDialog = observer(function PlanDialog({ credits }: { credits: CustomerAccount }) {
  // Taken off its object, which works because `CustomerAccount` binds its methods.
  const { plan, selectType } = credits;
  return (
    <DialogCard
      visible={credits.dialog === 'plan'}
      title="Cambiar fecha"
      onClose={credits.close}
      action={{ label: 'Guardar', icon: 'content-save', onPress: () => void credits.savePlan() }}
    >
      {TYPES.map(([name, note], type) => (
        <View key={name} style={styles.type}>
          <CheckBox label={name} checked={plan.type === type} onPress={() => selectType(type)} />
          <Text style={CommonStyles.note}>{note}</Text>
          {plan.type === type && <Days credits={credits} />}
        </View>
      ))}
    </DialogCard>
  );
});

const Days = observer(function Days({ credits: { plan, setDay } }: { credits: CustomerAccount }) {
  // The list's position is stored, not the day: picking the first entry stores 0, sent as day 1.
  const ofMonth = (key: 'biweekly1' | 'biweekly2' | 'monthly', placeholder: string) => (
    <View style={CommonStyles.fill}>
      <SelectField
        placeholder={placeholder}
        items={MONTH_DAYS}
        index={plan[key]}
        onSelect={(position) => setDay(key, position)}
      />
    </View>
  );
  // Shows only the fields of the chosen type. Choosing the second type presets positions 0 and 15,
  // which are sent as days 1 and 16.
  return (
    <View style={styles.days}>
      {plan.type === 0 && (
        <View style={CommonStyles.fill}>
          <SelectField
            placeholder="Día de la semana"
            items={WEEK_DAYS}
            index={plan.weekDay}
            onSelect={(position) => setDay('weekDay', position)}
          />
        </View>
      )}
      {plan.type === 1 && ofMonth('biweekly1', 'Primera fecha')}
      {plan.type === 1 && ofMonth('biweekly2', 'Segunda fecha')}
      {plan.type === 2 && ofMonth('monthly', 'Fecha del mes')}
    </View>
  );
});

const styles = StyleSheet.create({
  type: { marginBottom: 12 },
  days: { flexDirection: 'row', gap: 12, marginTop: 8 },
});
