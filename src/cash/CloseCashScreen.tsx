/*
 * Draws the closing of a register around one CloseCash, which holds the state; the components here
 * observe it and hand its methods on as handlers. Its load brings the register, the currencies and
 * the first totals. The header button asks for the totals again, and only when they have come does
 * the dialog appear, where the count is typed and sent. Shift and CloseDialog are observers of
 * their own, so typing in the dialog need not draw the summary again.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { OpenRegister } from '../api/cash';
import { moneyText } from '../core/shown';
import { useBackButton } from '../platform/backButton';
import { DialogCard } from '../ui/DialogCard';
import { renderCurrencyButtonText, renderCurrencyDropdownRow } from '../ui/DropdownRenderers';
import { FormField } from '../ui/FormScreen';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { Icon } from '../ui/Icon';
import { Loaded } from '../ui/Loaded';
import { Ink, Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { Agreement } from './Agreement';
import { CloseCash } from './CloseCash';
import { ShiftSummary } from './ShiftSummary';
import { knownAmount } from './shift';

export default observer(function CloseCashScreen({ company_id }: { company_id: number }) {
  // Made once for each mount, so the typed fields and the memory of unanswered tries outlive every
  // render. Another company_id on the same mount would not be noticed.
  const [closing] = useState(() => new CloseCash(company_id));
  const { first } = closing;
  // The void keeps the result of start() from reaching React, which takes what an effect returns
  // for its cleanup.
  useEffect(() => void first.start(), [first]);
  // True says, as usual in React Native, that the press is dealt with. It is returned even when
  // leave() does nothing because the form is locked, so a closing under way is not left by this
  // button.
  useBackButton(() => {
    closing.leave();
    return true;
  });
  // The handlers can be passed bare because CloseCash binds its methods. The dialog stands outside
  // Loaded and is therefore rendered before there is a register too.
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="Cerrar caja" onBack={closing.leave}>
        <HeaderButton label="Cerrar Caja" icon="check" onPress={closing.startClosing} disabled={!first.value} />
      </HeaderBar>
      <Loaded of={first}>{({ cash }) => <Shift closing={closing} cash={cash} />}</Loaded>
      <CloseDialog closing={closing} />
    </View>
  );
});

const Shift = observer(function Shift({ closing, cash }: { closing: CloseCash; cash: OpenRegister }) {
  const { wide } = useShape();
  const { shown, first, rate } = closing;
  // The load sets the totals before it hands over the register, so this is hardly met on screen;
  // it also narrows the type for the lines below.
  if (!shown) return null;
  // The index comes from `shown` and not from the tap: the field moves on only when the totals of
  // the chosen currency have arrived, and stays with the old currency when they fail.
  return (
    <>
      <View style={[styles.band, wide && styles.sideBySide]}>
        <View style={[styles.register, wide && CommonStyles.fill]}>
          <Icon name="cash-register" size={30} color="white" />
          <View style={CommonStyles.fill}>
            <Text style={styles.name}>{cash.name}</Text>
            <Text style={styles.white}>{cash.open_date}</Text>
            <Text style={styles.white}>
              <Text style={styles.bold}>Apertura: </Text>
              {moneyText(cash.currency, cash.open_balance)}
            </Text>
          </View>
        </View>
        <View style={[styles.currency, wide && CommonStyles.fill]}>
          <SelectField
            icon="cash-multiple"
            placeholder="Moneda"
            items={first.value?.currencies ?? []}
            index={shown.index}
            buttonText={renderCurrencyButtonText}
            renderRow={renderCurrencyDropdownRow}
            onSelect={closing.selectCurrency}
          />
        </View>
      </View>
      <ShiftSummary cash={cash} data={shown.data} rate={rate} />
    </>
  );
});

/**
 * Visible only after startClosing() has renewed the totals and found a finite expected amount.
 * Dismissing it empties the fields, except while the form is locked.
 */
const CloseDialog = observer(function CloseDialog({ closing }: { closing: CloseCash }) {
  const { form, unbalance, expected, first } = closing;
  const currency = first.value?.cash.currency ?? '';
  // The counted balance goes through count(), which sets the field, its mark and the difference
  // together; the other fields write to the form alone. Until something is counted the difference
  // is '', and Number('') is 0, so it is drawn as zero in the go colour. Only a value below zero
  // takes the stop colour.
  return (
    <DialogCard
      visible={closing.closing}
      title=""
      onClose={closing.stopClosing}
      action={{ label: 'Cerrar Caja', onPress: () => void closing.close(), disabled: form.locked }}
    >
      <View style={styles.expected}>
        <Text style={styles.name}>Total Efectivo: </Text>
        <Text style={styles.name}>
          {currency} {knownAmount(expected)}
        </Text>
      </View>
      <FormField
        form={form}
        name="balance"
        label="Saldo contabilizado"
        placeholder="Saldo contabilizado"
        amount
        autoFocus
        prefix={currency}
        maxLength={20}
        onChangeText={closing.count}
      />
      <Text style={styles.difference}>
        Descuadre:{' '}
        <Text style={{ color: Number(unbalance) < 0 ? Ink.stop : Ink.go }}>
          {currency} {knownAmount(Number(unbalance))}
        </Text>
      </Text>
      <FormField
        form={form}
        name="next_balance"
        label="Siguiente caja"
        placeholder="Siguiente caja"
        amount
        prefix={currency}
        maxLength={20}
      />
      <Agreement agree={form.values.agree} onChange={(agree) => form.set('agree', agree)} />
      <FormField form={form} name="observation" label="Observaciones" placeholder="Observaciones" multiline />
    </DialogCard>
  );
});

/**
 * Figures of equal width keep the amounts from shifting sideways while they change with each typed
 * digit.
 */
const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  band: { padding: 12, gap: 12, backgroundColor: Palette.footer },
  sideBySide: { flexDirection: 'row', alignItems: 'center' },
  register: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { fontSize: 18, fontWeight: 'bold', color: 'white', fontVariant: ['tabular-nums'] },
  white: { fontSize: 15, color: 'white', marginTop: 2, fontVariant: ['tabular-nums'] },
  bold: { fontWeight: 'bold' },
  currency: { marginBottom: -14 },
  expected: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    padding: 14,
    marginBottom: 14,
    borderRadius: 10,
    backgroundColor: Palette.footer,
  },
  difference: { fontSize: 17, fontWeight: 'bold', marginBottom: 14, fontVariant: ['tabular-nums'] },
});
