/*
 * Draws the terms of a credit: instalment and due date, then an optional choice of collection days
 * for users who hold the viewreceivablelist permission. All state sits in the CreditPlan handed
 * down from component to component; the fields show its values and pass edits to its setters. Each
 * component is an observer of its own, so a change redraws those that read the changed value.
 * dateType drives the lower half: it checks a box and decides which day fields unfold under it.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { getPermission } from '../core/session';
import { misread } from '../core/typed';
import { CheckBox } from '../ui/CheckBox';
import { DateField } from '../ui/DateField';
import { AmountField } from '../ui/Field';
import { Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { BIWEEKLY, type CreditPlan, type DateType, MONTH_DAYS, MONTHLY, WEEK_DAYS, WEEKLY } from './CreditPlan';

/**
 * The order here is the order on screen. Each type is both the React key and the value compared
 * with plan.dateType, so no two entries may share one.
 */
const PLANS: { type: DateType; label: string; note: string }[] = [
  { type: WEEKLY, label: 'Semanal', note: 'Seleccione el dia de la semana que se corbrará' },
  {
    type: BIWEEKLY,
    label: 'Quincenal',
    note: 'Seleccione las dos fechas del mes en las que se cobrará (cada 15 días)',
  },
  { type: MONTHLY, label: 'Mensual', note: 'Seleccione la fecha del mes en la que se cobrará' },
];

interface Props {
  plan: CreditPlan;
}

/**
 * The setters are handed over without their object, so the plan has to keep them bound. Once
 * instalmentError is set, the message from misread goes first; the fixed text appears when misread
 * answers null or undefined.
 */
export const CreditPlanForm = observer(function CreditPlanForm({ plan, symbol }: Props & { symbol: string }) {
  return (
    <>
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          <AmountField
            label="Monto a cobrar (Abonos)"
            placeholder="0.00"
            icon="hand-coin-outline"
            prefix={symbol}
            value={plan.instalment}
            error={plan.instalmentError && (misread(plan.instalment) ?? 'Digite solo valores numéricos')}
            onChangeText={plan.setInstalment}
          />
        </View>
        <View style={CommonStyles.column}>
          <DateField label="Fecha de vencimiento" value={plan.dueDate} onChange={plan.setDueDate} />
        </View>
      </View>
      {getPermission('viewreceivablelist') && <CollectionDays plan={plan} />}
    </>
  );
});

/**
 * With dateType at MONTHLY, the third box is checked and Days stands under its note, while the
 * other two rows keep just box and note. Pressing a checked box calls setPayDate with the same
 * type again.
 */
const CollectionDays = observer(function CollectionDays({ plan }: Props) {
  return (
    <View style={styles.box}>
      <View style={styles.head}>
        <Text style={[styles.headText, styles.bold]}>Días de cobro (Opcional)</Text>
        <Text style={styles.headText}>• Seleccione los dias que se cobrará los abonos</Text>
        <Text style={styles.headText}>• Estas ventas se podran ver en el Menu (Ventas/Lista de cobros)</Text>
      </View>
      <View style={styles.body}>
        {PLANS.map(({ type, label, note }) => (
          <View key={type}>
            <CheckBox label={label} checked={plan.dateType === type} onPress={() => plan.setPayDate(type)} />
            <Text style={[CommonStyles.note, styles.note]}>{note}</Text>
            {plan.dateType === type && <Days plan={plan} />}
          </View>
        ))}
      </View>
    </View>
  );
});

/**
 * Mounted only under the row whose type equals plan.dateType, so once weekly and monthly are ruled
 * out the pair of fields serves BIWEEKLY. A further entry in PLANS would fall through to that pair
 * too.
 */
const Days = observer(function Days({ plan }: Props) {
  if (plan.dateType === WEEKLY) {
    return <SelectField placeholder="Día" items={WEEK_DAYS} index={plan.weekDay} onSelect={plan.selectWeekDay} />;
  }
  if (plan.dateType === MONTHLY) {
    return <SelectField placeholder="Día" items={MONTH_DAYS} index={plan.monthDay} onSelect={plan.selectMonthDay} />;
  }
  return (
    <View style={styles.days}>
      <View style={CommonStyles.fill}>
        <SelectField
          placeholder="Primer día"
          items={MONTH_DAYS}
          index={plan.biweeklyDay1}
          onSelect={plan.selectBiweeklyDay1}
        />
      </View>
      <View style={CommonStyles.fill}>
        <SelectField
          placeholder="Segundo día"
          items={MONTH_DAYS}
          index={plan.biweeklyDay2}
          onSelect={plan.selectBiweeklyDay2}
        />
      </View>
    </View>
  );
});

/**
 * overflow on the box clips the head's filled background to the rounded corners.
 */
const styles = StyleSheet.create({
  box: { borderRadius: 10, borderWidth: 1.5, borderColor: Palette.footer, overflow: 'hidden', marginBottom: 12 },
  head: { backgroundColor: Palette.footer, padding: 10, gap: 2 },
  headText: { color: 'white', fontSize: 14 },
  bold: { fontWeight: 'bold', fontSize: 16 },
  body: { padding: 12 },
  note: { marginLeft: 34, marginTop: -6, marginBottom: 8 },
  days: { flexDirection: 'row', gap: 12 },
});
