/*
 * Shows the documents that can go to the tax authority again, lets the user tick them and starts
 * the sending. One Resending holds the list, the selection and the busy flag; the screen hands it
 * to the notice, the rows and one of two send buttons, which read it and call back into it. Each
 * of these parts is an observer of its own, so a tick redraws what read it. The rules on what may
 * be sent live in Resending, not here.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { whole } from '../api/answers';
import type { ResendDocument } from '../api/document';
import { moneyText, textOf } from '../core/shown';
import { Button } from '../ui/Button';
import { CheckBox } from '../ui/CheckBox';
import { HeaderButton } from '../ui/HeaderBar';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SelectField } from '../ui/SelectField';
import { useShape } from '../ui/shape';
import { spoken } from '../ui/spoken';
import { CommonStyles } from '../ui/styles';
import { DocumentCard, Fact, StateInk } from './card';
import { isSent, Resending, TYPES } from './Resending';

/**
 * Ids are not positions: 0, 1 and 4 stand at 0, 1 and 2. An id that TYPES lacks gives -1, and
 * reading the name at that position would throw, so a filter may hold no other id.
 */
const typeIndex = (id: number) => TYPES.findIndex((type) => type.id === id);

export default observer(function ResendDocumentsScreen() {
  // Built by the initializer function, thus once per mounted screen: a new instance at a later
  // render would lose the list and the selection.
  const [resending] = useState(() => new Resending());
  const { documents } = resending;
  // The name under "chosen" comes from the filter of the list on screen, the select field from the
  // draft being edited. The two may differ until the draft is searched with.
  const { draft, list } = documents;
  // A phone held sideways has no room for a bar below the rows.
  const { low } = useShape();
  // Exactly one way to send is shown: the header button when the screen is low, the bar otherwise.
  // The select field reports a position, which is turned back into an id: position 2 sets
  // document_type 4.
  return (
    <SearchedListScreen
      searched={documents}
      title="Reenvio de facturas"
      placeholder="Buscar Factura..."
      chosen={[TYPES[typeIndex(list.filter.document_type)].name]}
      keyOf={({ id }) => id}
      renderRow={(document) => <Row document={document} resending={resending} />}
      icon="file-document-outline"
      empty="No hay documentos que mostrar"
      header={<Notice resending={resending} />}
      actions={low && <SendButton resending={resending} />}
      footer={!low && <SendBar resending={resending} />}
      fields={
        <SelectField
          label="Tipo de documento"
          items={TYPES}
          index={typeIndex(draft.document_type)}
          onSelect={(position) => documents.set({ document_type: TYPES[position].id })}
        />
      }
    />
  );
});

/**
 * The box mirrors a derived value, so it clears by itself when a single row is toggled or when a
 * new list begins with another row.
 */
const Notice = observer(function Notice({ resending }: { resending: Resending }) {
  return (
    <View style={styles.top}>
      <View style={styles.notice}>
        <Icon name="alert" color={StateInk.waiting} />
        <Text style={styles.noticeText}>
          Una vez enviada una factura e intentar nuevamente, es necesario en algunos casos, esperar al menos 3 horas
          para que hacienda dé una respuesta. Sí después de 3 horas no se obtiene una respuesta, por favor contactar a{' '}
          <Text style={styles.strong}>soporte</Text>.
        </Text>
      </View>
      <CheckBox label="Re-enviar todas la facturas" checked={resending.all} onPress={resending.toggleAll} />
    </View>
  );
});

/**
 * A code other than these two adds no kind to the title.
 */
const KINDS: Record<number, string> = { 1: '(Factura electrónica)', 4: '(Tiquete electrónico)' };

const Row = observer(function Row({ document, resending }: { document: ResendDocument; resending: Resending }) {
  const sent = isSent(document);
  // For rows ticked by hand isChosen asks just the selection, not whether the row was sent; the
  // second condition keeps a sent row from showing a tick.
  const chosen = resending.isChosen(document) && !sent;
  const title = `Factura No: ${textOf(document.invoice_number)} ${KINDS[whole(document.electronic_billing_document_type)] ?? ''}`;
  // A sent row can't be pressed, and toggle would ignore it as well. Its empty box takes the
  // divider colour, to differ from the faint one of a row that can still be ticked.
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={spoken(title, sent && 'Enviada', textOf(document.date))}
      aria-checked={chosen}
      disabled={sent}
      onPress={() => resending.toggle(document)}
      style={({ pressed }) => [styles.row, pressed && CommonStyles.pressed]}
    >
      <DocumentCard
        title={title}
        marks={
          <>
            {sent && <Text style={{ color: Ink.go }}> Enviada</Text>}
            {whole(document.is_active) === 0 && <Text style={{ color: Ink.stop }}> Anulada</Text>}
          </>
        }
        date={`Fecha: ${textOf(document.date)}`}
        side={
          <View style={styles.box}>
            <Icon
              name={chosen ? 'checkbox-marked' : 'checkbox-blank-outline'}
              size={30}
              color={chosen ? Ink.go : sent ? Palette.divider : Ink.faint}
            />
          </View>
        }
      >
        <Fact label="Consecutivo: " value={document.invoice_number_hacienda} />
        <Fact label="Clave: " value={document.key_number_hacienda} oneLine />
        <Fact label="Total IVA: " value={moneyText(document.currency, document.total_tax)} />
        <Fact label="Total: " value={moneyText(document.currency, document.total)} strong />
      </DocumentCard>
    </Pressable>
  );
});

/**
 * An empty selection doesn't disable it: send then answers with a warning. While busy it is
 * disabled, from the tap until the sending has ended.
 */
const SendButton = observer(function SendButton({ resending }: { resending: Resending }) {
  const { length } = resending.chosen;
  return (
    <HeaderButton
      label={length > 0 ? `Enviar (${length})` : 'Enviar'}
      icon="redo"
      disabled={resending.busy}
      onPress={() => void resending.send()}
    />
  );
});

const SendBar = observer(function SendBar({ resending }: { resending: Resending }) {
  const { bottom } = useSafeAreaInsets();
  const { length } = resending.chosen;
  // The bottom inset is added to the padding, so an inset of 34 gives 44 and the button stays
  // above the system's own area.
  return (
    <View style={[styles.bar, { paddingBottom: 10 + bottom }]}>
      <Text style={[CommonStyles.text, CommonStyles.fill]}>
        {length === 1 ? '1 seleccionada' : `${length} seleccionadas`}
      </Text>
      <Button label="Enviar" icon="redo" disabled={resending.busy} onPress={() => void resending.send()} />
    </View>
  );
});

const styles = StyleSheet.create({
  top: { marginHorizontal: 8, marginTop: 10, gap: 6 },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 10,
    backgroundColor: Palette.alert_warning,
  },
  noticeText: { flex: 1, fontSize: 14, lineHeight: 19, color: Ink.soft },
  strong: { fontWeight: 'bold' },
  row: { flexGrow: 1 },
  box: { width: 52, height: 52, alignItems: 'center', justifyContent: 'center' },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingTop: 10,
    backgroundColor: 'white',
    borderTopWidth: 1,
    borderTopColor: Palette.divider,
  },
});
