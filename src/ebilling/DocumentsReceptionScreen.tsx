/*
 * Lists the documents that suppliers have sent to a company and lets the user answer them. One
 * Reception holds the state and does the work: the search, the upload, the mail, the confirmation
 * and the question for an economic activity. SearchedListScreen draws the frame, and each row
 * becomes a Card whose menu calls back into the Reception. The two dialogs are always in the tree
 * and open by that shared state, not by state of their own.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isSet, whole } from '../api/answers';
import type { ReceivedDocument } from '../api/document';
import { amountOf, amountText, textOf } from '../core/shown';
import { EmailDialog } from '../ui/EmailDialog';
import { RowMenu } from '../ui/RowMenu';
import { SearchedListScreen } from '../ui/SearchedListScreen';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { DocumentCard, Fact, StateInk } from './card';
import { EconomicActivityChooser } from './EconomicActivityChooser';
import { Reception, STATES, TYPES } from './Reception';
import { UploadMenu } from './UploadMenu';

export default observer(function DocumentsReceptionScreen() {
  // The initializer runs once, so the same Reception lasts as long as the screen. Calling the
  // constructor in the body would make a new one on each render and lose the list.
  const [reception] = useState(() => new Reception());
  // The document whose email dialog is open, or null when it is closed. Its emisor_email is what
  // the dialog is given to begin with.
  const { documents, mailing } = reception;
  // The state in the bar belongs to list.filter and is applied as soon as it is chosen; the type
  // in the panel belongs to draft and waits for the search. The state is itself a position in
  // STATES, but types count from 1: document_type 1 is TYPES[0]. That holds only while the ids in
  // TYPES run 1, 2, 3 in order.
  const { list, draft } = documents;
  return (
    <SearchedListScreen
      searched={documents}
      title="Recepción de documentos"
      placeholder="Buscar factura"
      chosen={[TYPES[list.filter.document_type - 1].name]}
      keyOf={({ id }) => id}
      renderRow={(document) => <Card document={document} reception={reception} />}
      icon="file-document-outline"
      empty="No hay documentos registrados"
      bar={
        <View style={styles.bar}>
          <View style={CommonStyles.fill}>
            <SelectField
              items={STATES}
              index={list.filter.state}
              placeholder="Estado"
              onSelect={(state) => void documents.choose({ state })}
            />
          </View>
          <UploadMenu disabled={!documents.settled} onSelect={(option) => void reception.upload(option)} />
        </View>
      }
      fields={
        <SelectField
          label="Tipo de documento"
          items={TYPES}
          index={draft.document_type - 1}
          onSelect={(position) => documents.set({ document_type: TYPES[position].id })}
        />
      }
    >
      <EmailDialog
        visible={mailing !== null}
        title="Enviar a:"
        email={mailing?.emisor_email}
        onSend={(email) => void reception.sendEmail(email)}
        onClose={() => reception.mail(null)}
      />
      <EconomicActivityChooser choice={reception.activity} />
    </SearchedListScreen>
  );
});

/**
 * By document_type. Any other number gets an empty title on the card.
 */
const TITLES: Record<number, string> = {
  1: 'Factura Electrónica',
  2: 'Nota Débito Electrónica',
  3: 'Nota Crédito Electrónica',
  4: 'Tiquete Electrónico',
};

/**
 * By callback_confirmation_type. The card's menu sends 5 and 7; 6 is only shown here, as no entry
 * of that menu sends it.
 */
const CONFIRMED: Record<number, string> = {
  5: 'Aceptado correctamente',
  6: 'Aceptado parcial correctamente',
  7: 'Rechazado correctamente',
};

/** The company's answer to the document, as far as there is one. */
function confirmationOf(document: ReceivedDocument): { text: string; color: string } | undefined {
  // The order of these tests matters. A state of 0 outranks the rest: a document that is also
  // marked as pending still reads "Rechazado por hacienda".
  if (whole(document.callback_confirmation_state) === 0) return { text: 'Rechazado por hacienda', color: StateInk.bad };
  // Comes before the type is looked at, so an answer still under way is not shown as a finished
  // one.
  if (isSet(document.document_aceptation_pending)) return { text: 'Pendiente', color: StateInk.waiting };
  // May be false or undefined as well as a text: false when no answer is set, undefined for a type
  // that is not in CONFIRMED. Both end in no line on the card.
  const text = isSet(document.document_aceptation_state) && CONFIRMED[whole(document.callback_confirmation_type)];
  // The good colour stands for an answer that went through, whichever it was, so "Rechazado
  // correctamente" has it too.
  return text ? { text, color: StateInk.good } : undefined;
}

/**
 * An observer of its own, so a change in what one card reads need not draw the whole screen again.
 */
const Card = observer(function Card({ document, reception }: { document: ReceivedDocument; reception: Reception }) {
  // When this is empty, the menu's title is the supplier's name alone, since blank parts are
  // removed before " de " joins them.
  const title = TITLES[whole(document.document_type)] ?? '';
  const confirmation = confirmationOf(document);
  // Splits the menu in two: a document that can be confirmed offers accepting and rejecting, any
  // other offers the email. The entries that don't apply are passed to RowMenu as false.
  const open = reception.canConfirm(document);
  return (
    <DocumentCard
      title={title}
      date={`Fecha Emision: ${textOf(document.emision_date)}`}
      side={
        <RowMenu
          title={[title, document.emisor_name].filter(Boolean).join(' de ')}
          entries={[
            {
              label: 'Ver detalles',
              icon: 'receipt-text-outline',
              onPress: () => void reception.seeDetail(document),
            },
            { label: 'Ver XML', icon: 'xml', onPress: () => reception.seeXml(document) },
            open && {
              label: 'Aceptar Documento',
              icon: 'check-circle-outline',
              // 5 and 7 are the same codes that CONFIRMED turns into text, so they have to change
              // together.
              onPress: () => void reception.confirm(document, 5),
            },
            open && {
              label: 'Rechazar Documento',
              icon: 'close-circle-outline',
              danger: true,
              onPress: () => void reception.confirm(document, 7),
            },
            !open && { label: 'Enviar email', icon: 'email-outline', onPress: () => reception.mail(document) },
          ]}
        />
      }
    >
      <Fact label="Emisor: " value={document.emisor_name} strong />
      <Fact label="Clave: " value={document.document_key} oneLine />
      {!!document.activity_code_name && <Fact label="Actividad: " value={document.activity_code_name} />}
      <Fact
        label="Moneda: "
        value={`${textOf(document.currency_code)} (${amountOf(document.currency_exchange).toFixed(2)})`}
      />
      <Fact label="Total IVA: " value={amountText(document.total_tax)} />
      <Fact label="Total Documento: " value={amountText(document.total_invoice)} strong />
      {confirmation && (
        <Fact label="Estado de confirmación: " value={confirmation.text} color={confirmation.color} strong />
      )}
    </DocumentCard>
  );
});

const styles = StyleSheet.create({
  // The field brings its own space below.
  bar: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 10,
    paddingTop: 10,
    paddingHorizontal: 8,
    marginBottom: -10,
  },
});
