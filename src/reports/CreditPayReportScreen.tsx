/*
 * Lists the payments on credit sales and searches them on the device. The first load fetches the
 * whole list, and later searches filter that copy without a new request. The copy lives in the
 * closure made by payments, so it lasts as long as the mounted screen.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { asList } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { type CreditPaymentRow, creditPaymentIndex } from '../api/report';
import { PagedList } from '../core/PagedList';
import { usualPeriod } from '../core/period';
import { moneyText, textOf } from '../core/shown';
import { compareString, strip } from '../core/text';
import { ListScreen } from '../ui/ListScreen';
import { Picture } from '../ui/Picture';
import { CommonStyles } from '../ui/styles';
import { Card, Fact } from './card';

/** The day, written as this one request wants it, before which there were no payments. */
const BEGINNING = '01-01-2010';

/** The back end sends all of them at once, whatever is searched for. */
function payments() {
  let all: CreditPaymentRow[] | undefined;
  return new PagedList<CreditPaymentRow>({
    rest: 0,
    load: async (search) => {
      // Assigned after the answer has arrived: if the request fails, all stays undefined and the
      // next load asks again. An empty list is kept, as ??= replaces just null and undefined.
      all ??= asList<CreditPaymentRow>((await creditPaymentIndex(BEGINNING, usualPeriod(30).end_date)).data);
      // Name and invoice number are joined into one text, so one search field covers both.
      return all.filter(({ name, invoice_number }) =>
        compareString(`${textOf(name)} ${textOf(invoice_number)}`, strip(search)),
      );
    },
  });
}

/** Every payment that was made on a credit sale. */
export default function CreditPayReportScreen() {
  const [list] = useState(payments);
  return (
    <ListScreen
      title="Reporte de Abonos"
      search
      list={list}
      keyOf={({ sales_credit_id }) => sales_credit_id}
      icon="cash-remove"
      empty="No hay datos que mostrar"
      cards
      renderRow={(payment) => <Payment payment={payment} />}
    />
  );
}

const Payment = ({ payment }: { payment: CreditPaymentRow }) => (
  <Card>
    <View style={styles.head}>
      <Picture
        folder={UploadPaths.CUSTOMER_URL}
        file={payment.photo_url}
        fallback="account"
        size={46}
        style={styles.photo}
      />
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.textBold}>{payment.name}</Text>
        <Text style={CommonStyles.note}>{payment.company_name}</Text>
      </View>
    </View>
    <Fact label="No. Doc: " value={payment.sales_credit_id} />
    <Fact label="Fac abonada: " value={payment.invoice_number} />
    <Fact label="Fecha: " value={payment.date} />
    <Fact label="Monto: " value={moneyText(payment.local_currency, payment.total)} />
  </Card>
);

/**
 * The radius of 23 is half the picture's size of 46, which makes it round.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 6 },
  photo: { borderRadius: 23 },
});
