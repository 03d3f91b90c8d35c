/*
 * Draws the client page of the reception: a search field over a list of clients, with the order's
 * present client marked. Both work on the list of the same ClientChoice, and a tap on a row hands
 * its client to attach. The mark is no state of its own but follows from the client on the order.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { WorkshopClient } from '../../api/workshop/records';
import { Avatar } from '../../ui/Avatar';
import { Icon } from '../../ui/Icon';
import { ListView } from '../../ui/ListView';
import { Ink, Palette } from '../../ui/palette';
import { SearchField } from '../../ui/SearchField';
import { CommonStyles, linesFor } from '../../ui/styles';
import type { ClientChoice } from './ClientChoice';
import type { PageProps } from './ReceptionFrame';

export const ClientStep = ({ order, page }: PageProps<ClientChoice>) => (
  <View style={styles.page}>
    <SearchField list={page.list} />
    <ListView
      list={page.list}
      keyOf={({ id }) => id ?? ''}
      icon="account-off"
      empty="No hay clientes registrados"
      renderRow={(client) => <Row client={client} order={order} page={page} />}
    />
  </View>
);

/**
 * An observer of its own, because the list draws the rows and the step around it observes nothing.
 * What the row reads of the order is tracked here, so the mark can move to another client while
 * the list's items stay the same.
 */
const Row = observer(function Row({ client, order, page }: PageProps<ClientChoice> & { client: WorkshopClient }) {
  const { id, name, identification, whatsapp_number, photo_url } = client;
  // Both ids go through whole, so that text on one side and a number on the other do not keep a
  // client from being marked.
  const selected = whole(order.client.id) === whole(id);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name ?? ''}
      aria-selected={selected}
      onPress={() => void page.attach(client)}
      style={({ pressed }) => [styles.row, selected && styles.selected, pressed && CommonStyles.pressed]}
    >
      <Avatar folder={UploadPaths.CUSTOMER_URL} file={photo_url} name={name ?? ''} size={48} round />
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.textBold} numberOfLines={linesFor(2)}>
          {name}
        </Text>
        {!!identification && <Text style={styles.note}>ID: {identification}</Text>}
        {!!whatsapp_number && <Text style={styles.note}>WhatsApp: {whatsapp_number}</Text>}
      </View>
      {selected && <Icon name="check-circle" size={30} color={Ink.go} />}
    </Pressable>
  );
});

/**
 * The avatar's 48 with 8 above and below makes 64, so minHeight decides for a row with a one-line
 * name alone.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: 'white' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 76,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  selected: { backgroundColor: Palette.alert_success },
  note: { fontSize: 15, color: Ink.faint },
});
