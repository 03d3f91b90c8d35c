/*
 * Shows the receipt printers and, for restaurants, the kitchen printers of one company, each with
 * a switch and a menu. One Printers object, made when the screen opens, holds both lists and the
 * tab; the components only read it and pass taps back to it. They are observers, so rows that
 * Printers marks, restores or reloads are drawn again by themselves. The receipt list loads on
 * opening, the kitchen list when its tab is chosen.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet, whole } from '../api/answers';
import { textOf } from '../core/shown';
import { useBackButton } from '../platform/backButton';
import { CompanyBar } from '../ui/CompanyBar';
import { HeaderBar } from '../ui/HeaderBar';
import { ListView } from '../ui/ListView';
import { Ink, Palette } from '../ui/palette';
import { type MenuChoice, RowMenu } from '../ui/RowMenu';
import { useReturned } from '../ui/returned';
import { CommonStyles } from '../ui/styles';
import { BottomTabStrip } from '../ui/TabStrip';
import { Toggle, ToggleRow } from '../ui/Toggle';
import { Printers } from './Printers';

/**
 * The order is fixed by tab_index: 0 draws the receipt printers and 1 the kitchen printers, and
 * selectTab reloads by the same positions.
 */
const TABS = [
  { icon: 'printer', title: 'Punto de venta' },
  { icon: 'printer', title: 'Comandas' },
] as const;

interface Props {
  /**
   * With 1, going back also hands refresh_printer to the screen below; with 0 it just goes back.
   */
  from: 0 | 1;
  company_index: number;
}

export default observer(function PrinterScreen({ from, company_index }: Props) {
  // The initialiser runs once for each mount, so one Printers lasts as long as the screen; props
  // that change later do not reach it.
  const [screen] = useState(() => new Printers(from, company_index));
  useEffect(() => screen.start(), [screen]);
  // A form that closes hands over its record, and screen.returned reloads the list of the open tab
  // only when refresh is set in it.
  useReturned<'printer'>((record) => void screen.returned(record));
  // The back button must go through screen.back like the arrow in the header, or the screen below
  // would miss its refresh_printer.
  useBackButton(() => {
    screen.back();
    return true;
  });
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="Impresoras" onBack={screen.back} />
      {screen.tab_index === 0 ? <ReceiptPrinters screen={screen} /> : <KitchenPrinters screen={screen} />}
      {screen.has_kitchen && <BottomTabStrip index={screen.tab_index} data={TABS} onSelect={screen.selectTab} />}
    </View>
  );
});

const Heading = () => (
  <View style={styles.heading}>
    <Text style={[styles.headingText, styles.switch]}>En uso</Text>
    <Text style={styles.headingText}>Nombre Impresora</Text>
  </View>
);

const EMPTY = { icon: 'printer-off', empty: 'No hay impresoras registradas', columns: 1 } as const;

const ReceiptPrinters = observer(function ReceiptPrinters({ screen }: { screen: Printers }) {
  const { printers } = screen;
  // The row with id 0 stands for the A4 pages. When it is the sole row no printer has been added
  // yet, and the hint appears; while rows are still undefined this is false. That row also gets an
  // empty menu further down, as there is no printer to edit, test or delete.
  const none = printers.rows?.length === 1 && whole(printers.rows[0].id) === 0;
  return (
    <ListView
      {...EMPTY}
      list={printers}
      keyOf={({ id }) => id}
      add={{ label: 'Agregar impresora', onPress: () => void screen.edit(null) }}
      header={printers.rows?.length ? <Heading /> : undefined}
      footer={
        none ? <Text style={styles.hint}>Toque el botón + para agregar su impresora de recibos.</Text> : undefined
      }
      renderRow={(printer) => (
        <Row
          printer={printer}
          on={isSet(printer.in_use)}
          onChange={(on) => void screen.selectPrinter(printer.id, on)}
          entries={
            whole(printer.id) > 0
              ? [
                  { label: 'Editar impresora', icon: 'pencil', onPress: () => void screen.edit(printer) },
                  { label: 'Imprimir prueba', icon: 'printer-check', onPress: () => screen.testPrinter(printer) },
                  {
                    label: 'Eliminar impresora',
                    icon: 'delete',
                    danger: true,
                    // The tap removes nothing yet: deletePrinter asks first and sends only after a
                    // yes.
                    onPress: () => void screen.deletePrinter(printer),
                  },
                ]
              : []
          }
        />
      )}
    />
  );
});

const KitchenPrinters = observer(function KitchenPrinters({ screen }: { screen: Printers }) {
  // The bar takes its index from the filter of the list, not from the company the screen was
  // opened with. When the rows of another company fail to load, the filter stays, and the bar
  // still names the company whose printers are shown.
  const { printers_command } = screen;
  return (
    <>
      <CompanyBar index={printers_command.filter.company_index} onSelect={screen.selectCompany} />
      <ListView
        {...EMPTY}
        list={printers_command}
        keyOf={({ id }) => id}
        add={{ label: 'Agregar impresora', onPress: () => void screen.editCommand(null) }}
        header={printers_command.rows?.length ? <Heading /> : undefined}
        renderRow={(printer) => (
          <Row
            printer={printer}
            on={isSet(printer.is_active)}
            onChange={(on) => void screen.selectPrinterCommand(printer, on)}
            entries={[
              { label: 'Editar impresora', icon: 'pencil', onPress: () => void screen.editCommand(printer) },
              { label: 'Imprimir prueba', icon: 'printer-check', onPress: () => screen.testPrinterCommand(printer) },
              {
                label: 'Eliminar impresora',
                icon: 'delete',
                danger: true,
                // The company is read at the tap, before the question is asked, so the deletion
                // goes to the company this row belongs to.
                onPress: () => void screen.deletePrinterCommand(printer),
              },
            ]}
          />
        )}
      />
    </>
  );
});

interface RowProps {
  /**
   * The part that receipt and kitchen rows have in common, so one Row serves both. Type and size
   * may be null, and are then left out.
   */
  printer: { name: string; printer_type?: string | null; printer_size?: string | null };
  on: boolean;
  onChange: (on: boolean) => void;
  entries: MenuChoice[];
}

/**
 * The value of the switch comes from the row in the list, so it moves when Printers marks the rows
 * and moves back when a change is refused.
 */
const Row = ({ printer: { name, printer_type, printer_size }, on, onChange, entries }: RowProps) => (
  <ToggleRow style={styles.row}>
    <View style={styles.switch}>
      <Toggle label={`Usar ${textOf(name)}`} value={on} onChange={onChange} />
    </View>
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.textBold} numberOfLines={2}>
        {name}
        {printer_size ? <Text style={styles.note}> ({printer_size})</Text> : null}
      </Text>
      {printer_type ? <Text style={CommonStyles.note}>{printer_type}</Text> : null}
    </View>
    <RowMenu title={name} entries={entries} />
  </ToggleRow>
);

/**
 * The heading and the rows must agree: both start 14 from the left and give the switch 76, so the
 * names begin at 90 in each.
 */
const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  heading: { flexDirection: 'row', paddingVertical: 10, paddingHorizontal: 14, backgroundColor: Palette.light },
  headingText: { fontSize: 15, fontWeight: '600', color: Ink.soft },
  switch: { width: 76, alignItems: 'flex-start' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 68,
    paddingLeft: 14,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  note: { fontSize: 15, fontWeight: 'normal', color: Ink.faint },
  hint: { padding: 24, fontSize: 16, textAlign: 'center', color: Ink.faint },
});
