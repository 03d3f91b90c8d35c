/*
 * Lists the price lists and edits them in a panel that lies over the list. `PriceLists` holds both
 * the rows and the current `editor`: adding and editing go through it, and the panel is there for
 * as long as `editor` is not null. Adding is offered once the rows have loaded and the person has
 * the permission.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import type { PriceListRow } from '../api/priceList';
import { getPermission } from '../core/session';
import { ListRow } from '../ui/ListRow';
import { ListScreen } from '../ui/ListScreen';
import { Overlay } from '../ui/Overlay';
import { Ink } from '../ui/palette';
import { useShape } from '../ui/shape';
import { priceListNote } from './priceListNote';
import { PriceListPanel } from './priceLists/PriceListPanel';
import { PriceLists } from './priceLists/PriceLists';

export default observer(function PriceListScreen() {
  const [lists] = useState(() => new PriceLists());
  const { width } = useShape();
  // Read here, inside the observer, so that a new `editor` opens the overlay. The panel is mounted
  // only with an editor, so closing also throws away what the panel itself kept.
  const { list, editor } = lists;
  return (
    <ListScreen
      title="Lista de precios"
      onAdd={list.rows !== null && getPermission('addproductpricelist') && lists.add}
      companies={lists.companies}
      list={list}
      keyOf={({ id }) => id}
      icon="tag-multiple-outline"
      empty="No hay lista de precios para mostrar"
      renderRow={(row) => <Row row={row} lists={lists} />}
    >
      <Overlay visible={editor !== null} side="left" onClose={lists.close}>
        <View style={{ width, height: '100%' }}>
          {editor && <PriceListPanel editor={editor} onClose={lists.close} />}
        </View>
      </Overlay>
    </ListScreen>
  );
});

const Row = ({ row, lists }: { row: PriceListRow; lists: PriceLists }) => {
  // One flag drives the note after the name, the label and the icon: an active row offers
  // "Desactivar", an inactive one "Activar". Both call the same `activate` with the row as it is,
  // so the direction is worked out there.
  const active = isSet(row.is_enable);
  return (
    <ListRow
      name={row.name}
      title={
        <>
          {row.name}
          {!active && <Text style={styles.off}> (Desactivado)</Text>}
        </>
      }
      notes={[priceListNote(row)]}
      entries={[
        { label: 'Editar', icon: 'pencil', onPress: () => lists.edit(row) },
        {
          label: active ? 'Desactivar' : 'Activar',
          icon: active ? 'toggle-switch-off-outline' : 'toggle-switch',
          onPress: () => void lists.activate(row),
        },
        { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void lists.remove(row) },
      ]}
    />
  );
};

const styles = StyleSheet.create({
  off: { color: Ink.stop },
});
