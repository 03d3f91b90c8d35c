/*
 * Shows a company's issued electronic documents as a searchable list and lets the user view, mail,
 * annul or write a note about each. One IssuedDocuments store, made on the first render, is handed
 * to the cards and dialogs, so they share its state instead of passing results to each other. A
 * card's button sets a field of that store, and the dialog bound to the field opens because it is
 * no longer null. Closing a dialog goes back through the store too.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { whole } from '../api/answers';
import type { IssuedDocument } from '../api/electronicInvoice';
import { positionOf } from '../core/positions';
import { textOf } from '../core/shown';
import { Button } from '../ui/Button';
import { DialogCard } from '../ui/DialogCard';
import { EmailDialog } from '../ui/EmailDialog';
import { Field } from '../ui/Field';
import { Ink } from '../ui/palette';
import { RowMenu } from '../ui/RowMenu';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { DocumentCard, Fact, StateInk } from './card';
import { IssuedDetail } from './IssuedDetail';
import { consecutiveOf, IssuedDocuments, TYPES, VERDICTS } from './IssuedDocuments';
import { NotePanel } from './NotePanel';

export default observer(function ElectronicInvoiceReportScreen() {
  // The initializer form makes the store once per mounted screen. A plain `new` in the body would
  // make another on each render and lose the list, the open dialog and the composer.
  const [issued] = useState(() => new IssuedDocuments());
  const { documents, mailing, currencies } = issued;
  // The labels of the current search read `list.filter`, while the select fields show `draft`.
  // Mixing them up would label the listed rows with choices that they were not asked with.
  const { list, draft } = documents;
  // The three values count differently. `document_type` is an id from 1, so 3 reads TYPES[2],
  // 'Notas de crédito'. `verdict` is a position, so 2 reads 'Rechazadas' and 0 adds no label.
  // `currency_id` is an id looked up in `currencies`, and one that is not found gives undefined
  // instead of a name.
  const { document_type, verdict, currency_id } = list.filter;
  return (
    <SearchedListScreen
      searched={documents}
      title="Reporte de facturas electrónicas"
      placeholder="Buscar Factura..."
      chosen={[
        TYPES[document_type - 1].name,
        verdict > 0 && VERDICTS[verdict].name,
        currency_id > 0 && currencies.find(({ id }) => id === currency_id)?.name,
      ]}
      onCompany={(index) => void issued.selectCompany(index)}
      keyOf={({ id }) => id}
      renderRow={(document) => <Card document={document} issued={issued} />}
      icon="file-document-outline"
      empty="No hay datos que mostrar"
      fields={
        <>
          <SelectField
            label="Tipo de documento"
            items={TYPES}
            index={draft.document_type - 1}
            onSelect={(position) => documents.set({ document_type: TYPES[position].id })}
          />
          <SelectField
            label="Estado de factura"
            items={VERDICTS}
            index={draft.verdict}
            onSelect={(position) => documents.set({ verdict: position })}
          />
          <SelectField
            label="Moneda"
            items={currencies}
            index={positionOf(currencies, draft.currency_id)}
            showsFirst
            onSelect={(position) => documents.set({ currency_id: currencies[position].id })}
          />
        </>
      }
    >
      <EmailDialog
        visible={mailing !== null}
        title="¿Enviar factura por correo electrónico?"
        label="Correo electrónico"
        email={mailing?.sended_email}
        onSend={(email) => void issued.sendEmail(email)}
        onClose={() => issued.mail(null)}
      />
      <AnnulDialog issued={issued} />
      <NotePanel composer={issued.composer} onClose={() => void issued.leaveComposer()} />
      <IssuedDetail detail={issued.detail} country_id={documents.company?.country_id} onClose={issued.closeDetail} />
    </SearchedListScreen>
  );
});

/**
 * Has no entry for type 4: a type that is not found here is shown as 'Tiquete electrónico' by the
 * card.
 */
const NAMES: Record<number, string> = { 1: 'Factura electrónica', 2: 'Nota de débito', 3: 'Nota de crédito' };

/**
 * The receiver's own answer, which is separate from the tax authority's. The card looks here for
 * type 1 alone.
 */
const RECEIVER: Record<number, { text: string; color: string }> = {
  1: { text: 'Pendiente', color: StateInk.waiting },
  2: { text: 'Aceptado', color: StateInk.good },
  3: { text: 'Rechazado', color: StateInk.bad },
};

/**
 * An observer of its own, because it reads `isAnnulled` and `takesNotes` while rendering. When a
 * row joins the annulled set, its mark appears and its menu empties without waiting for the list
 * to load again.
 */
const Card = observer(function Card({ document, issued }: { document: IssuedDocument; issued: IssuedDocuments }) {
  const title = `Factura: No.${textOf(document.invoice_number)}`;
  const type = whole(document.document_type_id);
  // Two outcomes are shown: 1 is accepted, and any other state appears as 'Rechazado'.
  const accepted = whole(document.state_id) === 1;
  // Both a type other than 1 and an unknown state fall through to 'No Aplica'. An invoice with
  // state 2 gives 'Aceptado', but a credit note (type 3) with state 2 still gives 'No Aplica'.
  const receiver = (type === 1 && RECEIVER[whole(document.electronic_billing_state)]) || {
    text: 'No Aplica',
    color: StateInk.none,
  };
  return (
    <DocumentCard
      title={title}
      marks={issued.isAnnulled(document) && <Text style={styles.annulled}> Anulada </Text>}
      date={document.date}
      side={
        <RowMenu
          title={title}
          entries={
            issued.takesNotes(document)
              ? [
                  {
                    label: 'Nota de crédito',
                    icon: 'file-document-minus-outline',
                    // The flag chooses credit (true) or debit (false). The call makes a composer
                    // in the store, which NotePanel then edits.
                    onPress: () => issued.compose(document, true),
                  },
                  {
                    label: 'Nota de débito',
                    icon: 'file-document-plus-outline',
                    onPress: () => issued.compose(document, false),
                  },
                  {
                    label: 'Anular documento',
                    icon: 'delete',
                    danger: true,
                    // Sends nothing yet: it opens the dialog and clears the reason left from an
                    // earlier one.
                    onPress: () => issued.askToAnnul(document),
                  },
                ]
              : []
          }
        />
      }
      actions={[
        { label: 'Ver detalles', icon: 'receipt-text-outline', onPress: () => issued.show(document) },
        { label: 'Enviar email', icon: 'email-outline', onPress: () => issued.mail(document) },
      ]}
    >
      {!!document.client_name && <Fact label="Cliente: " value={document.client_name} strong />}
      <Fact label="Tipo de documento: " value={NAMES[type] ?? 'Tiquete electrónico'} />
      <Fact label="Consecutivo: " value={consecutiveOf(document)} />
      <Fact label="Clave: " value={document.key_number} oneLine />
      <Fact
        label="Estado Hacienda: "
        value={accepted ? 'Aceptado' : 'Rechazado'}
        color={accepted ? StateInk.good : StateInk.bad}
        strong
      />
      <Fact label="Estado Confirmación: " value={receiver.text} color={receiver.color} strong />
    </DocumentCard>
  );
});

/**
 * Typing and closing both go through the store. `annul` takes the document out of `annulling`
 * before it sends, so the dialog closes at once and a second press finds nothing to annul. The
 * optional chaining covers the renders in which no document is chosen.
 */
const AnnulDialog = observer(function AnnulDialog({ issued }: { issued: IssuedDocuments }) {
  const { annulling, observation } = issued;
  // Passing null leaves the typed reason in place; it is emptied when the dialog is next opened
  // for a document.
  const close = () => issued.askToAnnul(null);
  return (
    <DialogCard visible={annulling !== null} title="Anular documento" onClose={close}>
      <Text style={CommonStyles.textBold}>¿Está seguro de anular el documento?</Text>
      <Text style={styles.subject}>
        Factura: No.{annulling?.invoice_number} {annulling?.client_name}
      </Text>
      <Field placeholder="Observaciones" multiline value={observation} onChangeText={issued.setObservation} />
      <View style={styles.buttons}>
        <Button label="Cancelar" kind="outline" color={Ink.faint} onPress={close} style={CommonStyles.fill} />
        <Button label="Anular" color={Ink.stop} onPress={() => void issued.annul()} style={CommonStyles.fill} />
      </View>
    </DialogCard>
  );
});

const styles = StyleSheet.create({
  annulled: { fontSize: 14, fontWeight: 'normal', color: Ink.stop },
  subject: { fontSize: 16, marginTop: 4, marginBottom: 14 },
  buttons: { flexDirection: 'row', gap: 12 },
});
