/*
 * Shows the sales report by wiring a `SalesReport` into the shared searched-list screen. The model
 * holds companies, rows and totals; this component adds the two fields for kind and currency, the
 * card of a sale and the foot. The fields read and write the draft, whereas the line of chosen
 * filters reads `list.filter`, so it describes the rows in sight and not an unfinished choice.
 */
import { observer } from 'mobx-react-lite';
import { memo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { SalesReportRow } from '../api/report';
import { positionOf } from '../core/positions';
import { moneyText } from '../core/shown';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { Card, Fact } from './card';
import { KINDS, SalesReport, saleKey } from './SalesReport';
import { Totals } from './Totals';

export default observer(function SalesReportScreen() {
  // The initializer runs once per mount. A model built directly in the render would start empty
  // each time and lose the loaded rows.
  const [sales] = useState(() => new SalesReport());
  const { report, currencies } = sales;
  const { list, draft } = report;
  const { option, currency_id } = list.filter;
  // Id 0 is the filter's value for all currencies. Fields work with positions but the draft keeps
  // ids: with currencies 29 and 2, picking position 2 stores `currency_id` 2, and `positionOf`
  // leads back. Until an answer is there, the first entry is the only one.
  const choices = [{ id: 0, name: 'Todas las monedas' }, ...currencies];
  return (
    <SearchedListScreen
      searched={report}
      title="Reporte de ventas"
      companies={sales.companies}
      onCompany={sales.selectCompany}
      chosen={[KINDS[option].name, currency_id > 0 && choices.find(({ id }) => id === currency_id)?.name]}
      placeholder="Buscar Factura..."
      keyOf={saleKey}
      renderRow={(sale) => <SaleCard sale={sale} />}
      icon="receipt-text-remove-outline"
      empty="No hay ventas registradas"
      footer={<SalesTotals sales={sales} />}
      fields={
        <>
          <SelectField
            label="Tipo de factura"
            title="Tipo de facturas"
            items={KINDS}
            index={draft.option}
            onSelect={(position) => report.set({ option: position })}
          />
          <SelectField
            label="Moneda"
            items={choices}
            index={positionOf(choices, draft.currency_id)}
            showsFirst
            onSelect={(position) => report.set({ currency_id: choices[position].id })}
          />
        </>
      }
    />
  );
});

/**
 * An observer of its own, so a new total redraws the foot without the screen having to read the
 * sums.
 */
const SalesTotals = observer(function SalesTotals({ sales }: { sales: SalesReport }) {
  // The sums cover loaded rows only. While `more` holds, the note says how many that is, for
  // example 50 after a full first page.
  const { rows, more } = sales.report.list;
  return (
    <Totals
      currencies={sales.totals}
      lines={[{ label: 'Total Vendido:', symbol: sales.base, amount: sales.total }]}
      // Whoever reads the total of a month must know that it isn't one yet.
      note={more ? `De las ${rows?.length} ventas mostradas; hay más` : undefined}
    />
  );
});

/**
 * With `memo`, a card is drawn again only when it gets another row object, so further pages leave
 * the cards already shown alone.
 */
const SaleCard = memo(function SaleCard({ sale }: { sale: SalesReportRow }) {
  return (
    <Card>
      <Text style={CommonStyles.textBold}>No. Factura: {sale.sale_invoice_number}</Text>
      <Fact label="Fecha: " value={sale.sale_date} />
      <Fact label="Cliente: " value={sale.client_name} />
      <Fact label="Cajero: " value={sale.sale_cashier_name} />
      <Text style={styles.total}>Total: {moneyText(sale.currency, sale.sale_total)}</Text>
    </Card>
  );
});

const styles = StyleSheet.create({
  total: { fontSize: 17, fontWeight: 'bold', textAlign: 'right' },
});
