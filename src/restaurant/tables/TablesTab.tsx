/*
 * Puts together the tab of the tables: a bar with the filter and, on the plan, the choice of room
 * and a legend; below it the floor plan or the list. What is chosen or filtered lives in the
 * restaurant and its lists, so it outlasts a switch between the two views; only the opening of the
 * legend and of the room choice is local. The dialog for a passing name stands beside both views
 * and opens as soon as the restaurant has a table to rename.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { Sale } from '../../sale/Sale';
import { DialogCard } from '../../ui/DialogCard';
import { renderDropdownRow } from '../../ui/DropdownRenderers';
import { Field } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { Portal } from '../../ui/Portal';
import { Ink, Palette } from '../../ui/palette';
import { Options } from '../../ui/SelectField';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { Restaurant } from '../Restaurant';
import { FloorPlan } from './FloorPlan';
import { TableList } from './TableList';

interface Props {
  restaurant: Restaurant;
  /**
   * Passed on to the plan or the list; the bar and the dialog do without it.
   */
  sale: Sale;
}

/** The tables of the restaurant, on the plan of a room or listed. */
export const TablesTab = observer(function TablesTab({ restaurant, sale }: Props) {
  // Follows a setting of the sale. When it changes, the other view is mounted here, while the
  // lists themselves ask for the tables again, as a plan needs up to 1000 rows at once and a list
  // starts with a page of 15.
  const { isPlan } = restaurant.lists;
  // The hint stays as long as products wait for a table, and its status role lets assistive
  // technology announce it. The dialog is always mounted and decides by itself whether it is
  // visible.
  return (
    <>
      <Head restaurant={restaurant} />
      {restaurant.assigning && (
        <Text style={styles.hint} role="status">
          Toque la mesa que recibe los productos
        </Text>
      )}
      {isPlan ? <FloorPlan restaurant={restaurant} sale={sale} /> : <TableList restaurant={restaurant} sale={sale} />}
      <Portal>
        <NameDialog restaurant={restaurant} />
      </Portal>
    </>
  );
});

const Head = observer(function Head({ restaurant }: { restaurant: Restaurant }) {
  // On the plan lounges has no "Todas", so more than one entry already means two rooms, where the
  // list needs more than two. If the remembered room is not among them, the index falls back to 0
  // and the first room's name is shown. Toggling the occupied tables only flips a flag and asks
  // the server for nothing.
  const { isPlan, lounges, loungeIndex, selectLounge, showsUsed, toggleUsed } = restaurant.lists;
  const { low } = useShape();
  // Opened by the help button, which exists only on the plan, since the two colours explained are
  // those of its shapes.
  const [legend, setLegend] = useState(false);
  // Set back only by the onClose of the options, which are mounted just while it is true.
  const [choosing, setChoosing] = useState(false);
  // The options get the same lounges and index as the button, so the position they report fits
  // selectLounge. Without the room button the checkbox takes the width that is left.
  return (
    <View style={[styles.head, low && styles.low]}>
      {isPlan && lounges && lounges.length > 1 && (
        <Pressable
          accessibilityRole="combobox"
          accessibilityLabel="Seleccionar salón"
          aria-expanded={choosing}
          onPress={() => setChoosing(true)}
          style={({ pressed }) => [styles.rooms, pressed && CommonStyles.pressed]}
        >
          <Icon name="table-furniture" size={20} color={Ink.faint} />
          <Text style={styles.room} numberOfLines={2}>
            {lounges[loungeIndex]?.name}
          </Text>
          <Icon name="chevron-down" size={22} color={Ink.faint} />
        </Pressable>
      )}
      <Pressable
        accessibilityRole="checkbox"
        accessibilityLabel="Mostrar mesas ocupadas"
        aria-checked={showsUsed}
        onPress={toggleUsed}
        style={({ pressed }) => [styles.used, pressed && CommonStyles.pressed]}
      >
        <Icon
          name={showsUsed ? 'checkbox-marked' : 'checkbox-blank-outline'}
          size={26}
          color={showsUsed ? Palette.success : 'white'}
        />
        <Text style={styles.usedText}>Mostrar mesas ocupadas</Text>
      </Pressable>
      {isPlan && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Ayuda"
          onPress={() => setLegend(true)}
          style={({ pressed }) => [styles.help, pressed && CommonStyles.pressed]}
        >
          <Icon name="help-circle-outline" size={26} color="white" />
        </Pressable>
      )}
      {choosing && (
        <Options
          title="Seleccionar salón"
          items={lounges ?? []}
          index={loungeIndex}
          renderRow={renderDropdownRow}
          onClose={() => setChoosing(false)}
          onSelect={selectLounge}
        />
      )}
      <Portal>
        <DialogCard visible={legend} title="Mesas" onClose={() => setLegend(false)}>
          <Legend color={Palette.warning} text="Mesa ocupada" />
          <Legend color={Palette.success} text="Mesa disponible" />
        </DialogCard>
      </Portal>
    </View>
  );
});

/**
 * The colours must remain the ones TableShape fills its tables with, warning for occupied and
 * success for free; the cards of the list have paler ones of their own.
 */
const Legend = ({ color, text }: { color: string; text: string }) => (
  <View style={[styles.legend, { backgroundColor: color }]}>
    <Icon name="silverware-fork-knife" color="black" />
    <Text style={CommonStyles.text}>{text}</Text>
  </View>
);

/**
 * Holds nothing itself: the table being renamed, the typed text and the error all belong to the
 * restaurant, and a renamed of null closes the dialog.
 */
const NameDialog = observer(function NameDialog({ restaurant }: { restaurant: Restaurant }) {
  // The functions are handed on without their object, so the restaurant has to keep them bound.
  const { renamed, typedName, typeName, nameError, canRename, saveName, cancelName } = restaurant;
  // While canRename is false the save button is disabled and a spinner stands below the field. The
  // field is controlled: each change goes through typeName and returns as typedName, so a text
  // that is not stored there would not stay visible.
  return (
    <DialogCard
      visible={renamed !== null}
      title="Editar nombre"
      onClose={cancelName}
      action={{ label: 'Guardar', onPress: saveName, disabled: !canRename }}
    >
      <Text style={CommonStyles.textBold}>¿Esta seguro de editar el nombre de la mesa?</Text>
      <Text style={[CommonStyles.note, styles.note]}>Este nombre será temporal que se asignará a la orden</Text>
      <Field
        placeholder="Nombre de la mesa"
        accessibilityLabel="Nombre de la mesa"
        value={typedName}
        error={nameError && 'Debe escribir el nombre de la mesa'}
        onChangeText={typeName}
        onSubmitEditing={saveName}
        autoFocus
      />
      {!canRename && (
        <View style={styles.loading}>
          <LoadingSpinner />
        </View>
      )}
    </DialogCard>
  );
});

/**
 * The room button and the checkbox share the bar equally. Two lines of a long room name take 2 ×
 * 18 = 36, which fits within the minimum height of 44.
 */
const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 8,
    paddingBottom: 6,
    backgroundColor: Palette.footer,
  },
  low: { paddingBottom: 2 },
  rooms: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 44,
    paddingHorizontal: 8,
    borderRadius: 10,
    backgroundColor: 'white',
  },
  room: { flex: 1, fontSize: 15, lineHeight: 18, fontWeight: '600' },
  used: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
  usedText: { flex: 1, color: 'white', fontSize: 15 },
  help: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  hint: { padding: 10, textAlign: 'center', fontSize: 16, fontWeight: '600', backgroundColor: '#fff4cf' },
  legend: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 52, paddingHorizontal: 14, marginTop: 8 },
  note: { marginTop: 4, marginBottom: 10 },
  loading: { height: 60 },
});
