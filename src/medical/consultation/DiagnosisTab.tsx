/*
 * Shows what the doctor records in a consultation: diagnoses, studies, procedures and
 * prescriptions. One DoctorsFindings object wraps the diagnosis and tells which finding is being
 * edited and whether the service picker is open. Findings written by hand go from edit to the
 * dialog, then to store or cancel. Procedures skip the dialog: they are chosen in the picker and
 * can only be removed.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Diagnosis } from '../../api/medical';
import type { Company } from '../../api/session';
import { currencyFormat } from '../../core/money';
import { quantityText } from '../../core/shown';
import { amountOf, durationText, totalOf } from '../../sale/services/booked';
import { ServicePicker } from '../../sale/services/ServicePicker';
import { DialogCard } from '../../ui/DialogCard';
import { Labelled } from '../../ui/Field';
import { FormField } from '../../ui/FormScreen';
import { Portal } from '../../ui/Portal';
import { Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { Section } from '../../ui/Section';
import { Stepper } from '../../ui/Stepper';
import { CommonStyles } from '../../ui/styles';
import { Nothing } from '../Nothing';
import { DoctorsFindings, type FindingForm } from './DoctorsFindings';
import { FindingRow, ProcedureRow } from './FindingRows';
import { DIAGNOSTICS, type FindingKind, nameOf, PRESCRIPTIONS, PROCEDURES, STUDIES } from './findings';

/**
 * The company gives the currency of the procedures and is handed to the picker.
 */
interface Props {
  diagnosis: Diagnosis;
  company: Company;
}

export const DiagnosisTab = observer(function DiagnosisTab({ diagnosis, company }: Props) {
  // Made once, around the diagnosis of the first render. To show another diagnosis, the tab has to
  // be mounted anew.
  const [findings] = useState(() => new DoctorsFindings(diagnosis));
  // Null while nothing is edited, which is what keeps the dialog closed. Its title and fields come
  // from this object, so both are guarded against null: the dialog stays mounted while it is
  // hidden.
  const { editing } = findings;
  return (
    <>
      <FindingList findings={findings} kind={DIAGNOSTICS} />
      <FindingList findings={findings} kind={STUDIES} />
      <Procedures findings={findings} currency={company.currency} />
      <FindingList findings={findings} kind={PRESCRIPTIONS} />
      <Portal>
        <DialogCard
          visible={editing !== null}
          title={editing?.kind.form ?? ''}
          onClose={findings.cancel}
          action={{ label: 'Agregar', onPress: findings.store }}
        >
          {editing && <FindingFields editing={editing} />}
        </DialogCard>
      </Portal>
      <ServicePicker
        visible={findings.choosing}
        company={company}
        selectService={findings.selectProcedure}
        close={() => findings.choose(false)}
      />
    </>
  );
});

/**
 * Serves three of the four lists; the kind supplies the title, the icon, the nouns of the menu and
 * the text for an empty list.
 */
const FindingList = observer(function FindingList({
  findings,
  kind,
}: {
  findings: DoctorsFindings;
  kind: FindingKind;
}) {
  // The positions in this list are what edit expects, so the rows must be drawn in its order,
  // unsorted and unfiltered. Calling edit without a position is how a new finding begins.
  const list = findings.listOf(kind);
  return (
    <Section title={kind.title} icon={kind.icon} onAdd={() => findings.edit(kind)}>
      {list.map((finding, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: one may stand there twice, and a row keeps no state
        <FindingRow key={position} finding={finding}>
          <RowMenu
            title={nameOf(finding)}
            entries={[
              { label: `Editar ${kind.noun}`, icon: 'pencil', onPress: () => findings.edit(kind, position) },
              {
                label: `Eliminar ${kind.noun}`,
                icon: 'delete',
                danger: true,
                // Removing names the finding itself, while editing names its place.
                onPress: () => void findings.remove(kind, finding),
              },
            ]}
          />
        </FindingRow>
      ))}
      {list.length === 0 && <Nothing text={kind.empty} />}
    </Section>
  );
});

/**
 * Kept apart from the other lists because a procedure is a service with a quantity, a duration and
 * a price. Rows are keyed by the procedure's id, so the same id can't stand here twice.
 */
const Procedures = observer(function Procedures({
  findings,
  currency,
}: {
  findings: DoctorsFindings;
  currency: string;
}) {
  // Read through findings at each drawing. With none given, an empty list takes their place, and
  // the notice is shown instead of a total.
  const procedures = findings.diagnosis.procedures ?? [];
  // Used for the amount of each row and for the total, so both are written alike, with the
  // currency in front.
  const money = (amount: number) => `${currency} ${currencyFormat(amount)}`;
  return (
    <Section title={PROCEDURES.title} icon={PROCEDURES.icon} onAdd={() => findings.choose(true)}>
      {procedures.map((procedure, position) => (
        <ProcedureRow
          key={procedure.id}
          procedure={procedure}
          note={`Cantidad: ${quantityText(procedure.quantity)}\nDuración: ${durationText(procedure)}\nPrecio: ${money(amountOf(procedure))}`}
          onRemove={() => void findings.removeProcedure(position)}
        />
      ))}
      {procedures.length === 0 ? (
        <Nothing text={PROCEDURES.empty} />
      ) : (
        <View style={styles.total}>
          <Text style={CommonStyles.textBold}>Total: </Text>
          <Text style={CommonStyles.textBold}>{money(totalOf(procedures))}</Text>
        </View>
      )}
    </Section>
  );
});

/**
 * The fields of the dialog, bound to the form of the finding being edited. A null position means a
 * new finding, and only then does the name take the focus at once. The quantity appears for
 * prescriptions alone, and the kind is compared by identity: a copy of PRESCRIPTIONS would lose
 * the stepper. Unlike the two FormFields, the stepper doesn't know the form, so its value, its
 * error mark and its changes are connected by hand.
 */
const FindingFields = observer(function FindingFields({ editing: { form, kind, position } }: { editing: FindingForm }) {
  return (
    <>
      <FormField
        form={form}
        name="name"
        label={kind.nameLabel}
        placeholder
        icon={kind.icon}
        autoFocus={position === null}
      />
      {kind === PRESCRIPTIONS && (
        <Labelled label="Cantidad" error={form.marks.quantity}>
          <Stepper
            label="Cantidad"
            value={form.values.quantity}
            onChange={(quantity) => form.set('quantity', quantity)}
            error={!!form.marks.quantity}
          />
        </Labelled>
      )}
      <FormField
        form={form}
        name="observation"
        label={kind.noteLabel}
        placeholder={kind.notePlaceholder}
        icon="pencil"
        multiline
        numberOfLines={6}
      />
    </>
  );
});

const styles = StyleSheet.create({
  total: {
    flexDirection: 'row',
    justifyContent: 'flex-end',
    padding: 14,
    borderTopWidth: 1.5,
    borderTopColor: Palette.divider,
  },
});
