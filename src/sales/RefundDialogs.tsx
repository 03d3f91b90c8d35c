/*
 * Draws the confirmation dialogs that close a refund. They keep no state of their own: the Refund
 * object passed down holds the kind being confirmed, the reason, the type, the note and the
 * totals, and the inputs write back through its methods. Its confirming value decides which dialog
 * is visible, and the kind then selects the inputs, the advice and the amounts inside. The
 * components are MobX observers, so a change to a value that one of them reads while rendering
 * redraws it.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { moneyText, withWholeAmounts } from '../core/shown';
import { DialogCard } from '../ui/DialogCard';
import { Field } from '../ui/Field';
import { Ink, Palette } from '../ui/palette';
import { Segments } from '../ui/Segments';
import { SelectField } from '../ui/SelectField';
import { useShape } from '../ui/shape';
import { CommonStyles, fitting } from '../ui/styles';
import { BY_CASH, BY_CREDIT_NOTE, type Kind, type Refund } from './Refund';

/**
 * Typed as a Record over Kind, so a new kind fails to compile until it has a title. The list of
 * kinds in RefundDialogs has no such check and must be extended by hand.
 */
const TITLES: Record<Kind, string> = {
  service: 'Impuesto de servicio',
  all: 'Todos los ítems',
  items: 'Aplicar devolución',
};

/**
 * Fixed choices for the service dialog. There refund.type is matched against these values, while
 * the dialog for whole sales uses the same field as an index into refund_type.
 */
const SERVICE_TYPES = [
  { value: BY_CASH, label: 'Por efectivo' },
  { value: BY_CREDIT_NOTE, label: 'Por nota de crédito' },
];

/** The last step of each kind of refund: how, why, and how much. */
export const RefundDialogs = observer(function RefundDialogs({ refund }: { refund: Refund }) {
  // Cancel and confirm are taken off the object and called without it, so they must not depend on
  // being called as refund.confirm().
  const { confirming, cancel, confirm } = refund;
  // The three dialogs are rendered together and differ in visibility. Confirming equals one kind
  // at most, so two can't be open at once; when it matches none, they are all hidden.
  return (['service', 'all', 'items'] as const).map((kind) => (
    <DialogCard
      key={kind}
      visible={confirming === kind}
      title={TITLES[kind]}
      onClose={cancel}
      action={{ label: 'Aplicar', onPress: () => void confirm() }}
      footer={<Total refund={refund} kind={kind} />}
    >
      <Choices refund={refund} kind={kind} />
      <Advice refund={refund} kind={kind} />
      <Field
        label="Observaciones"
        placeholder="Observación"
        multiline
        value={refund.observation}
        onChangeText={refund.setObservation}
      />
    </DialogCard>
  ));
});

const Choices = observer(function Choices({ refund, kind }: { refund: Refund; kind: Kind }) {
  // Until the lists have a value, both fall back to empty arrays, so the select fields get no
  // items rather than undefined.
  const { reason_list = [], refund_type = [] } = refund.lists.value ?? {};
  if (kind === 'items') return <Text style={styles.question}>¿Está seguro de aplicar la devolución?</Text>;
  if (kind === 'service') {
    return (
      <Segments label="Tipo de devolución" choices={SERVICE_TYPES} value={refund.type} onChange={refund.chooseType} />
    );
  }
  return (
    <>
      <SelectField label="Razón" items={reason_list} index={refund.reason} onSelect={refund.chooseReason} />
      <SelectField label="Tipo devolución" items={refund_type} index={refund.type} onSelect={refund.chooseType} />
    </>
  );
});

const Advice = observer(function Advice({ refund, kind }: { refund: Refund; kind: Kind }) {
  // The result may be empty, in which case no advice line is drawn.
  const advice = refund.adviceOn(kind);
  return advice && <Text style={styles.advice}>{withWholeAmounts(advice)}</Text>;
});

const Total = observer(function Total({ refund, kind }: { refund: Refund; kind: Kind }) {
  const { sale, serviceTotal, allTotal, cashTotal, creditTotal } = refund;
  const { width } = useShape();
  // A refund of items can be split between credit and cash, so it shows two sums; the other kinds
  // show one. The labels serve as keys below and must differ within a kind.
  const rows: [string, number][] =
    kind === 'items'
      ? [
          ['Total crédito:', creditTotal],
          ['Total devolución:', cashTotal],
        ]
      : [kind === 'service' ? ['Total a devolver:', serviceTotal] : ['Total devolución:', allTotal]];
  return (
    <View style={styles.footer}>
      {rows.map(([label, amount]) => {
        // The amount is sized by its formatted text, currency included. The room given to it is
        // the window width, capped at 500, less 190: a width of 400 leaves 210, and 500 or 800
        // leaves 310.
        const text = moneyText(sale.currency, amount);
        return (
          <View key={label} style={CommonStyles.spread}>
            <Text style={[CommonStyles.textBold, styles.label]}>{label}</Text>
            <Text style={[styles.amount, { fontSize: fitting(text, Math.min(width, 500) - 190, 20) }]}>{text}</Text>
          </View>
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  question: { fontSize: 18, fontWeight: 'bold', textAlign: 'center', marginBottom: 16 },
  advice: { fontSize: 15, color: Ink.stop, marginBottom: 16 },
  footer: { padding: 16, gap: 4, borderTopWidth: 1, borderTopColor: Palette.divider },
  label: { fontSize: 16 },
  amount: { flexShrink: 0, color: Ink.go, fontWeight: 'bold' },
});
