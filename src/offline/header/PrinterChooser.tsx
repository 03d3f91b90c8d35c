/*
 * Lists the printers that the device knows, each with a switch that puts it in use. The sheet
 * makes its own PrinterChoice and loads it when it is mounted. A switch calls choose, which writes
 * to the store and then reads the list again, so the switches show what is stored and not what was
 * tapped. A list of null has not been read yet; an empty one means that no printer is registered.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isSet, whole } from '../../api/answers';
import { EmptyState } from '../../ui/EmptyState';
import { Icon } from '../../ui/Icon';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { Overlay } from '../../ui/Overlay';
import { Portal } from '../../ui/Portal';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import type { Row } from '../store/tables';
import { PrinterChoice } from './PrinterChoice';

/** Opens over the screen; a tap beside it closes it. */
export const PrinterChooser = ({ onClose }: { onClose: () => void }) => (
  <Portal>
    <Sheet onClose={onClose} />
  </Portal>
);

/**
 * Has to be an observer to draw again when the list is replaced. The rows need not be: the list is
 * observed by reference and exchanged as a whole.
 */
const Sheet = observer(function Sheet({ onClose }: { onClose: () => void }) {
  const [choice] = useState(() => new PrinterChoice());
  const { wide, height } = useShape();
  const { bottom } = useSafeAreaInsets();
  // The void keeps the promise from React, which would take a returned value for the clean-up
  // function.
  useEffect(() => void choice.load(), [choice]);
  const { printers } = choice;
  // The sheet takes at most 80% of the height: 640 of 800. The lower inset is added to its
  // padding, so 34 gives 46.
  return (
    <Overlay visible side={wide ? 'center' : 'bottom'} onClose={onClose} closesOutside>
      <View style={[styles.sheet, wide && styles.wide, { maxHeight: height * 0.8, paddingBottom: 12 + bottom }]}>
        <View style={styles.head}>
          <Text style={CommonStyles.textBold}>Impresoras</Text>
          <Text style={CommonStyles.textBold}>En uso</Text>
        </View>
        {!printers && <LoadingSpinner />}
        {printers?.length === 0 && <EmptyState icon="printer-off-outline" text="¡No hay impresoras registradas!" />}
        <ScrollView style={styles.list}>
          {printers?.map((printer) => (
            <PrinterRow key={printer.id} printer={printer} onChange={(on) => void choice.choose(printer.id, on)} />
          ))}
        </ScrollView>
      </View>
    </Overlay>
  );
});

/**
 * Switching a printer on takes the others out of use in the same update; switching one off leaves
 * the device's own print dialog in use.
 */
function PrinterRow({ printer, onChange }: { printer: Row<'printer'>; onChange: (on: boolean) => void }) {
  // Type 1 is Bluetooth; any other type is shown as Ethernet.
  const bluetooth = whole(printer.printer_type_id) === 1;
  const name = printer.name ?? '';
  return (
    <ToggleRow style={styles.row}>
      <Icon name={bluetooth ? 'bluetooth' : 'wifi'} size={28} color={Ink.soft} />
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.text} numberOfLines={1}>
          {name}
        </Text>
        <Text style={CommonStyles.note}>
          {bluetooth ? 'Bluetooth' : 'Ethernet'} {isSet(printer.printer_size_id) ? '(58mm)' : '(80mm)'}
        </Text>
      </View>
      <Toggle label={`Usar ${name}`} value={isSet(printer.in_use)} onChange={onChange} />
    </ToggleRow>
  );
}

/**
 * The list must not grow: a ScrollView would otherwise fill the free height, while here a short
 * list keeps the sheet low.
 */
const styles = StyleSheet.create({
  sheet: { backgroundColor: 'white', borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  wide: { width: 420, borderRadius: 16 },
  head: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    padding: 16,
    borderBottomWidth: 1,
    borderBottomColor: Palette.divider,
  },
  list: { flexGrow: 0 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 64, paddingHorizontal: 16 },
});
