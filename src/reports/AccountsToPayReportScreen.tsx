/*
 * Shows unpaid provider invoices grouped by company and opens one of them in a dialog. payables
 * builds the list and keeps the companies learnt from the first request, since here they come from
 * the server instead of the session. Group passes the pressed invoice up to the screen, whose
 * state decides whether the dialog is visible and what Detail prints.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { asList, asRecord } from '../api/answers';
import type { Choice } from '../api/reference';
import { accountsToPay, accountsToPayIndex, type CreditPendingGroup, type PendingProviderInvoice } from '../api/report';
import { usualPeriod } from '../core/period';
import { type Question, SearchedList } from '../core/SearchedList';
import { amountText, textOf } from '../core/shown';
import { DialogCard } from '../ui/DialogCard';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { CommonStyles } from '../ui/styles';
import { Card, Fact } from './card';
import { type Numbered, numbered } from './numbered';

interface Answer {
  /** The first one stands for all. */
  companies: Choice[];
  accounts: CreditPendingGroup[];
}

/**
 * Stands at position 0, so company_index 0 resolves to id 0 and the companies of the server start
 * at 1.
 */
const ALL: Choice = { id: 0, name: 'Todas las compañías' };

function payables() {
  // Remembered between requests in this closure. It is assigned after the index request has been
  // answered, so a failed first request leaves it undefined and the next one starts with the index
  // again.
  let companies: Choice[] | undefined;
  return new SearchedList<Numbered<CreditPendingGroup>, Question, Answer>({
    filter: { company_index: 0, search: '', ...usualPeriod(30) },
    ask: async ({ company_index, search, start_date, end_date }) => {
      if (!companies) {
        const first = asRecord<Answer>(await accountsToPayIndex(start_date, end_date));
        companies = [ALL, ...asList<Choice>(first.companies)];
        // The index takes dates but no search text. Its accounts will do when nothing is searched
        // for; otherwise they are dropped and the search below goes out as a second request.
        if (!search) return { companies, accounts: asList(first.accounts) };
      }
      // The position counts in the list with ALL in front: 0 sends id 0, 1 sends the id of the
      // server's first company and 2 that of its second.
      const accounts = await accountsToPay(companies[company_index].id, search, start_date, end_date);
      return { companies, accounts: asList(accounts) };
    },
    rowsOf: ({ accounts }) => numbered(accounts),
  });
}

/** What the business still owes its providers, by company. */
export default observer(function AccountsToPayReportScreen() {
  // The function itself is passed, not its result, so React calls it on the first render alone.
  const [report] = useState(payables);
  // Doubles as the dialog's open state: null means closed.
  const [invoice, setInvoice] = useState<PendingProviderInvoice | null>(null);
  const { answer } = report;
  // ALL is counted too: one real company makes a length of 2 and leaves just ALL, two make 3 and
  // the whole list is offered. Before the first answer it is empty.
  const companies = answer?.companies ?? [];
  return (
    <>
      <SearchedListScreen
        searched={report}
        title="Cuentas por pagar"
        // With one company there is nothing to choose.
        companies={companies.length > 2 ? companies : companies.slice(0, 1)}
        placeholder="Buscar..."
        keyOf={({ id }) => id}
        renderRow={(group) => <Group group={group} onSelect={setInvoice} />}
        icon="receipt-text-check-outline"
        empty="No hay datos que mostrar"
      />
      <DialogCard visible={invoice !== null} title="Detalle de factura" onClose={() => setInvoice(null)}>
        {invoice && <Detail invoice={invoice} />}
      </DialogCard>
    </>
  );
});

const Group = ({
  group,
  onSelect,
}: {
  group: CreditPendingGroup;
  onSelect: (invoice: PendingProviderInvoice) => void;
}) => (
  <Card>
    <Text style={CommonStyles.textBold}>{group.company_name}</Text>
    {group.data.map((invoice, position) => (
      <Pressable
        // biome-ignore lint/suspicious/noArrayIndexKey: two providers may use the same number
        key={position}
        accessibilityRole="button"
        onPress={() => onSelect(invoice)}
        style={({ pressed }) => [styles.invoice, pressed && CommonStyles.pressed]}
      >
        <Icon name="file-document-outline" color={Ink.faint} />
        <Text style={[CommonStyles.text, CommonStyles.fill]}>No. Factura: {invoice.invoice_number}</Text>
        <Icon name="chevron-right" color={Ink.faint} />
      </Pressable>
    ))}
  </Card>
);

const Detail = ({ invoice }: { invoice: PendingProviderInvoice }) => {
  // Uses the invoice's own currency, not one for the whole report.
  const amount = (value: unknown) => textOf(invoice.local_currency) + amountText(value);
  // The labels serve as React keys below, so no two may be equal.
  const facts: [label: string, value: unknown][] = [
    ['Número de factura:', invoice.invoice_number],
    ['Número de guía:', invoice.guide_number],
    ['Proveedor:', invoice.name],
    ['Compañía:', invoice.company_name],
    ['Fecha:', invoice.creation_date],
    ['Fecha Inicial:', invoice.start_date],
    ['Fecha Caduca:', invoice.end_date],
    ['Días de plazo:', invoice.days_term],
    ['SubTotal:', amount(invoice.subtotal)],
    ['Descuento', amount(invoice.total_discount)],
    ['Total', amount(invoice.total)],
    ['Pago inicial', amount(invoice.initial_payment)],
    ['Crédito actual', amount(invoice.credit_total)],
    ['Observaciones:', invoice.observations],
  ];
  return (
    <View>
      {facts.map(([label, value]) => (
        <Fact key={label} label={`${label} `} value={textOf(value)} />
      ))}
    </View>
  );
};

const styles = StyleSheet.create({
  invoice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
});
