/*
 * Shows a `NoteComposer` as a dialog and passes each input straight back to it; the components
 * here keep no state of their own. The composer decides what is visible: without one the panel is
 * hidden, an annulling reference hides the lines, and a form in `line` opens the second dialog.
 * Handlers go down as bare composer methods, which works because the composer binds them.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { whole } from '../api/answers';
import type { NoteLine } from '../api/electronicInvoice';
import { priceFormat } from '../core/money';
import { amountText, quantityText, textOf } from '../core/shown';
import { guardWork } from '../platform/unsavedWork';
import { Button } from '../ui/Button';
import { DialogCard } from '../ui/DialogCard';
import { Field } from '../ui/Field';
import { FormField } from '../ui/FormScreen';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { Segments } from '../ui/Segments';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { consecutiveOf } from './IssuedDocuments';
import { type NoteComposer, REFERENCES } from './NoteComposer';

/**
 * A `composer` of null means that no note is being written, which hides both dialogs.
 */
interface Props {
  composer: NoteComposer | null;
  onClose: () => void;
}

/** Writes a note over the list. Put it last in the screen. */
export const NotePanel = observer(function NotePanel({ composer, onClose }: Props) {
  // The dialog for a line stands beside the note's card, not inside it, and is told of the
  // composer even when that is null. "Agregar" is disabled while the composer is busy, so a second
  // tap during the question or the sending does nothing.
  return (
    <>
      <DialogCard
        visible={composer !== null}
        title={composer?.credit ? 'Nota de crédito' : 'Nota de débito'}
        onClose={onClose}
        action={{ label: 'Agregar', onPress: () => void composer?.issue(), disabled: composer?.busy }}
      >
        {composer && <Note composer={composer} />}
      </DialogCard>
      <LineDialog composer={composer} />
    </>
  );
});

/**
 * The segments work with numbers, the composer with a boolean: 1 stands for credit and becomes
 * true, 0 for debit and becomes false.
 */
const KINDS = [
  { value: 1, label: 'Nota Crédito' },
  { value: 0, label: 'Nota Débito' },
];

/**
 * Rendered only when there is a composer, so nothing below it has to check for null.
 */
const Note = observer(function Note({ composer }: { composer: NoteComposer }) {
  // A function is handed over, not its result, so `written` is read when somebody asks and not
  // once at mounting. What `guardWork` returns becomes the effect's cleanup, for when the note
  // closes or another composer comes.
  useEffect(() => guardWork(() => composer.written), [composer]);
  return (
    <>
      <Reference composer={composer} />
      <Segments choices={KINDS} value={composer.credit ? 1 : 0} onChange={(value) => composer.setCredit(value === 1)} />
      <SelectField
        label="Referencia Nota"
        items={REFERENCES}
        index={composer.reference}
        onSelect={composer.setReference}
      />
      {!composer.annuls && <Lines composer={composer} />}
      <Field
        label="Observaciones"
        placeholder="Observaciónes"
        multiline
        value={composer.observation}
        onChangeText={composer.setObservation}
      />
    </>
  );
});

/**
 * Names by `document_type_id`. Codes 2 and 3 are the same ones the composer sends as `note_type`:
 * 2 for debit, 3 for credit. An id outside 1 to 4 finds no name and leaves that text empty.
 */
const TYPES: Record<number, string> = {
  1: 'Factura Electrónica',
  2: 'Nota Débito Electrónica',
  3: 'Nota Crédito Electrónica',
  4: 'Tiquete Electrónico',
};

/** The document that the note is about. */
const Reference = ({ composer: { document } }: { composer: NoteComposer }) => (
  <View style={styles.reference}>
    <Text style={styles.strong}>{TYPES[whole(document.document_type_id)]}</Text>
    <Text style={styles.light}>{document.client_name}</Text>
    <Text style={styles.light}>Doc: #{consecutiveOf(document)}</Text>
    <Text style={styles.light}>
      {document.date} · {whole(document.state_id) === 1 ? 'Aceptado' : 'Rechazado'}
    </Text>
    <Text style={styles.strong}>Monto: {amountText(document.sale_total)}</Text>
  </View>
);

/**
 * After an attempt to issue without lines, `lines_missing` colours the border and adds the
 * message. Both go away as soon as a line is added or another reference is chosen, because the
 * composer clears the flag there.
 */
const Lines = observer(function Lines({ composer }: { composer: NoteComposer }) {
  const { lines, lines_missing } = composer;
  return (
    <View style={[styles.lines, lines_missing && { borderColor: Palette.danger }]}>
      {lines.length === 0 && <Text style={styles.none}>No hay items en la nota</Text>}
      {lines.map((line) => (
        <Line key={line.id} line={line} onDelete={composer.deleteLine} />
      ))}
      <View style={[CommonStyles.spread, styles.foot]}>
        <Button label="Agregar" icon="plus" kind="outline" onPress={composer.openLine} />
        <Text style={styles.total}>Total: {amountText(composer.total)}</Text>
      </View>
      {lines_missing && <Text style={styles.missing}>¡Debe de agregar al menos un item!</Text>}
    </View>
  );
});

/**
 * Needs no observer: a line is added or removed as a whole and never edited in place, so its props
 * tell everything.
 */
const Line = ({ line, onDelete }: { line: NoteLine; onDelete: (id: number) => void }) => (
  <View style={styles.line}>
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.text}>{line.description}</Text>
      <View style={styles.amounts}>
        <Text style={CommonStyles.note}>
          {quantityText(line.quantity)} × {priceFormat(line.price, line.quantity)}
        </Text>
        <Text style={CommonStyles.textBold}>{amountText(line.total)}</Text>
      </View>
    </View>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Quitar ${textOf(line.description)}`}
      onPress={() => onDelete(line.id)}
      style={({ pressed }) => [styles.delete, pressed && CommonStyles.pressed]}
    >
      <Icon name="delete" color={Ink.stop} />
    </Pressable>
  </View>
);

/**
 * Lives as long as the panel and shows itself when the composer has a form. Closing drops the
 * form, so the next line starts empty again. The button and the submit key of the last field both
 * call `addLine`, which closes the dialog only if the values pass.
 */
const LineDialog = observer(function LineDialog({ composer }: { composer: NoteComposer | null }) {
  // Undefined without a composer and null without an open line; both hide the dialog.
  const form = composer?.line;
  return (
    <DialogCard
      visible={!!form}
      title="Agregar Item a la nota"
      onClose={() => composer?.closeLine()}
      action={{ label: 'Agregar', onPress: () => composer?.addLine() }}
    >
      {form && (
        <>
          <FormField form={form} name="quantity" label="Cantidad" placeholder="Cantidad" amount autoFocus />
          <FormField form={form} name="description" label="Descripción" placeholder="Descripción" />
          <FormField
            form={form}
            name="price"
            label="Monto"
            placeholder="Monto"
            amount
            onSubmitEditing={() => composer?.addLine()}
          />
        </>
      )}
    </DialogCard>
  );
});

/**
 * The box of lines has its border at all times and only the colour changes for a missing line, so
 * nothing shifts when the warning appears. The foot may wrap, which gives a long total a row of
 * its own under the button.
 */
const styles = StyleSheet.create({
  reference: { marginBottom: 14, padding: 12, borderRadius: 8, gap: 2, backgroundColor: Palette.footer },
  strong: { fontSize: 16, fontWeight: 'bold', color: 'white' },
  light: { fontSize: 15, color: 'white' },
  lines: { marginBottom: 14, borderWidth: 1.5, borderColor: Palette.divider, borderRadius: 10 },
  none: { padding: 16, fontSize: 16, textAlign: 'center', color: Ink.faint },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 12,
    paddingVertical: 4,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  // Below the description: long amounts must leave it its room.
  amounts: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    alignItems: 'baseline',
    columnGap: 12,
  },
  delete: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  foot: { padding: 10, flexWrap: 'wrap', gap: 10 },
  total: { fontSize: 18, fontWeight: 'bold' },
  missing: { paddingHorizontal: 12, paddingBottom: 10, fontSize: 15, color: Ink.stop },
});
