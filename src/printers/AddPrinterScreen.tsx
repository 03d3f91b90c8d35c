/*
 * Draws the form for a receipt printer and, over it, the list of Bluetooth devices found. The
 * components share one `AddPrinter`: the chosen type decides which fields `Connection` shows, a
 * search that finds something opens `Devices`, and pressing a device fills in its name and address
 * and closes the list. Testing and saving go to the draft, whose check passes over the fields of
 * the connection that is not chosen.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { PrinterLists, PrinterRow } from '../api/printer';
import { Button } from '../ui/Button';
import { DialogCard } from '../ui/DialogCard';
import { FormField, FormScreen, FormSelect } from '../ui/FormScreen';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { AddPrinter } from './AddPrinter';
import { AddressField, PaperFields, TestButton } from './PrinterFields';

/**
 * The three lists arrive as separate props and are gathered into one object for `AddPrinter`. A
 * null printer means a new one.
 */
interface Props extends PrinterLists {
  printer: PrinterRow | null;
}

export default observer(function AddPrinterScreen({ printer, printer_type, printer_size, printer_brand }: Props) {
  // Made once and kept, so typed values outlast a new render. The form stores positions in the
  // lists given here, so the selects below must be offered the same lists in the same order.
  const [screen] = useState(() => new AddPrinter(printer, { printer_type, printer_size, printer_brand }));
  const { draft, form } = screen;
  return (
    <>
      <FormScreen
        title={`${printer ? 'Modificar' : 'Agregar'} Impresora`}
        form={form}
        onBack={() => void form.leave()}
        onSave={() => void draft.save()}
      >
        <View style={CommonStyles.columns}>
          <FormField
            form={form}
            name="name"
            label="Nombre de la impresora"
            placeholder="Nombre de la impresora"
            icon="printer"
            required
            half
          />
          <FormSelect
            form={form}
            name="printer_type_index"
            label="Tipo de impresora"
            required
            half
            items={printer_type}
          />
        </View>
        <Connection screen={screen} />
        <PaperFields draft={draft} sizes={printer_size} />
        <TestButton draft={draft} />
      </FormScreen>
      <Devices screen={screen} />
    </>
  );
});

/**
 * Observes the type by itself and swaps its fields as soon as another one is chosen. Switching
 * clears nothing: what was entered for the other connection stays in the form, comes back with the
 * type and is sent along on saving.
 */
const Connection = observer(function Connection({ screen }: { screen: AddPrinter }) {
  const { form } = screen;
  // Position 0 in the types is Bluetooth; any other position gets the network address.
  if (!screen.bluetooth) {
    return (
      <View style={styles.block}>
        <Text style={[styles.blockTitle, styles.search]}>Ethernet</Text>
        <AddressField draft={screen.draft} />
        <Text style={styles.hint}>
          Para conocerla, apague la impresora y enciéndala con el botón FEED presionado: sale en el papel.
        </Text>
      </View>
    );
  }
  // Name and address are required but cannot be typed, so a new Bluetooth printer has to be picked
  // from a search. A stored one brings them along. The button shows as busy during a search, and
  // `search` itself ignores a second call until the first has ended.
  return (
    <View style={styles.block}>
      <View style={[CommonStyles.spread, styles.search]}>
        <Text style={styles.blockTitle}>Bluetooth</Text>
        <Button label="Buscar" icon="bluetooth" busy={screen.searching} onPress={() => void screen.search()} />
      </View>
      <View style={CommonStyles.columns}>
        <FormField
          form={form}
          name="bluetooth_printer_name"
          label="Impresora Bluetooth"
          placeholder="Nombre de la impresora"
          required
          half
          editable={false}
        />
        <FormField
          form={form}
          name="bluetooth_printer_address"
          label="Dirección"
          placeholder="Dirección de la impresora"
          required
          half
          editable={false}
        />
      </View>
      <FormSelect
        form={form}
        name="printer_brand_index"
        label="Marca de la impresora"
        required
        items={screen.lists.printer_brand}
      />
    </View>
  );
});

/**
 * Visibility follows from the found printers, so closing means emptying that list, and a search
 * without results leaves the dialog shut. The address serves as the key and is shown under the
 * name, because two devices can have the same name.
 */
const Devices = observer(function Devices({ screen }: { screen: AddPrinter }) {
  return (
    <DialogCard visible={screen.printers.length > 0} title="Dispositivos" onClose={screen.close}>
      {screen.printers.map((device) => (
        <Pressable
          key={device.address}
          accessibilityRole="button"
          accessibilityLabel={device.name}
          onPress={() => screen.selectPrinter(device)}
          style={({ pressed }) => [styles.device, pressed && CommonStyles.pressed]}
        >
          <Icon name="printer" color={Ink.soft} />
          <View style={CommonStyles.fill}>
            <Text style={CommonStyles.textBold}>{device.name}</Text>
            <Text style={CommonStyles.note}>Dirección: {device.address}</Text>
          </View>
        </Pressable>
      ))}
    </DialogCard>
  );
});

/**
 * `block` has no bottom padding; the hint brings its own margin of 14 below, and its negative top
 * margin draws it closer to the field that it explains. `search` spaces the heading of both
 * connections, not just the row with the button.
 */
const styles = StyleSheet.create({
  block: { marginBottom: 14, padding: 14, paddingBottom: 0, borderRadius: 10, backgroundColor: Palette.light },
  blockTitle: { fontSize: 17, fontWeight: 'bold', color: Ink.soft },
  search: { marginBottom: 12 },
  hint: { marginTop: -6, marginBottom: 14, fontSize: 14, color: Ink.faint },
  device: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 60 },
});
