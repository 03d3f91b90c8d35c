/*
 * Lists the documents of one kind as cards in one or two columns, with a loading or failure view
 * as long as there are no rows. A tap on a card, like a removal, goes to the loader, which changes
 * the cart and the list; the outcome comes back through what the cards observe and the rows passed
 * in. The tab's own state is the proforma to be mailed, which a card's menu sets and the email
 * dialog uses.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import type { DocumentRow } from '../../api/pos';
import type { ProformRow } from '../../api/proform';
import { getPermission } from '../../core/session';
import { isIOS } from '../../platform/device';
import type { Sale } from '../../sale/Sale';
import { EmailDialog } from '../../ui/EmailDialog';
import { EmptyState } from '../../ui/EmptyState';
import { Guard } from '../../ui/Guard';
import { LoadingOrFailed } from '../../ui/ListView';
import { Portal } from '../../ui/Portal';
import { RowMenu } from '../../ui/RowMenu';
import { useShape } from '../../ui/shape';
import { searchedList } from '../../ui/styles';
import { raiseShield } from '../../ui/TapShield';
import { CARDS, type CardText } from './cards';
import { DocumentCard, RemoveButton } from './DocumentCard';
import type { DocumentLoader, KindName } from './DocumentLoader';
import { KINDS } from './kinds';
import { sendProform, shareProform } from './proformSending';

interface Props {
  name: KindName;
  sale: Sale;
  loader: DocumentLoader;
  list: { rows: DocumentRow[] | null; failed: boolean; reload: () => void };
}

/** The documents of one kind that wait to be billed. */
export const DocumentTab = observer(function DocumentTab({ name, list, ...shared }: Props) {
  const { tablet, landscape, low } = useShape();
  // The row doubles as the dialog's open state: null means closed.
  const [mailed, setMailed] = useState<ProformRow | null>(null);
  // Has to stay below the hooks, which React needs to run in the same order at every render. An
  // empty array passes this check and gets the empty state instead.
  if (!list.rows) return <LoadingOrFailed failed={list.failed} onRetry={list.reload} />;
  // An upright phone gets 1 column, a tablet 2, and a phone on its side 2 unless the shape is low.
  // The number is part of the list's key because a mounted FlatList refuses a new numColumns:
  // "proforms1" becoming "proforms2" mounts a fresh one.
  const columns = tablet || (landscape && !low) ? 2 : 1;
  return (
    // A row that can't be drawn takes the list away, not the cart beside it.
    <Guard>
      <FlatList
        {...searchedList}
        key={`${name}${columns}`}
        numColumns={columns}
        data={list.rows}
        keyExtractor={({ id }) => String(id)}
        contentContainerStyle={styles.rows}
        ListEmptyComponent={<EmptyState icon={CARDS[name].icon} text={KINDS[name].empty} />}
        renderItem={({ item }) => (
          <View style={{ width: `${100 / columns}%` }}>
            <Card name={name} row={item} onMail={setMailed} {...shared} />
          </View>
        )}
      />
      <Portal>
        <EmailDialog
          visible={mailed !== null}
          title="Enviar a:"
          email={mailed?.client_email}
          onClose={() => setMailed(null)}
          onSend={(email) => {
            // Not awaited: the dialog closes at once, while the sending goes on.
            if (mailed) void sendProform(mailed, email);
            setMailed(null);
          }}
        />
      </Portal>
    </Guard>
  );
});

interface CardProps extends Pick<Props, 'name' | 'sale' | 'loader'> {
  row: DocumentRow;
  onMail: (row: ProformRow) => void;
}

const Card = observer(function Card({ name, row, sale, loader, onMail }: CardProps) {
  // The cast stops the compiler from checking that the row is of the kind that the name says, so
  // both must come from the same list.
  const text = CARDS[name] as unknown as CardText<DocumentRow>;
  const { action, needs } = KINDS[name].removal;
  const remove = () => void loader.remove(name, row);
  // On a phone the cart takes the place of the list: a second tap would change a line, or throw it away.
  const open = () => void loader.open(name, row).then(() => raiseShield());
  const title = text.title(row);
  // While a document is being loaded this is true for the awaited one, and no longer for the one
  // that the cart held before.
  const chosen = loader.isChosen(name, row);
  // Other kinds than proformas get a plain button, and none at all when the removal needs a
  // permission that is not there.
  const corner =
    name === 'proforms' ? (
      <ProformMenu row={row as unknown as ProformRow} onMail={onMail} onRemove={remove} />
    ) : (
      (!needs || getPermission(needs)) && <RemoveButton label={`${action} ${title}`} onPress={remove} />
    );
  // The cart has one loading flag for all cards; combined with chosen, it shows the spinner on the
  // awaited card alone.
  return (
    <DocumentCard
      icon={text.icon}
      title={title}
      note={text.note(row)}
      chosen={chosen}
      loading={chosen && sale.cart.loading}
      onPress={open}
      corner={corner}
    >
      {text.content(row, sale.money)}
    </DocumentCard>
  );
});

interface MenuProps {
  row: ProformRow;
  onMail: (row: ProformRow) => void;
  onRemove: () => void;
}

/**
 * The permission for removing travels with its entry here, instead of being checked first as for
 * the plain button. On iOS the entry for sharing is just false.
 */
const ProformMenu = ({ row, onMail, onRemove }: MenuProps) => (
  <RowMenu
    title={`Proforma #${row.proform_number}`}
    entries={[
      { label: 'Enviar por email', icon: 'email-outline', onPress: () => onMail(row) },
      !isIOS && { label: 'Compatir proforma', icon: 'share-variant', onPress: () => void shareProform(row) },
      {
        label: 'Eliminar proforma',
        icon: 'trash-can-outline',
        onPress: onRemove,
        needs: KINDS.proforms.removal.needs,
        danger: true,
      },
    ]}
  />
);

/**
 * Growing lets the content fill the height of the list even when there are few rows or none.
 */
const styles = StyleSheet.create({
  rows: { flexGrow: 1, padding: 5 },
});
