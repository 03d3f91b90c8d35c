/*
 * Holds the quantity and observation fields, with the widths and icon that go with them. Each
 * field reads its value from a draft and hands changes to the draft's setter, so nothing is stored
 * here.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import type { Value } from '../../api/pos';
import { AppConfig } from '../../core/config';
import { Field, Labelled } from '../../ui/Field';
import type { IconName } from '../../ui/Icon';
import { Stepper } from '../../ui/Stepper';

/** Two fields in a row where there is room; the wider one has the longer label. */
export const fieldWidths = StyleSheet.create({
  narrow: { flexGrow: 1, flexShrink: 1, flexBasis: 180 },
  wide: { flexGrow: 1, flexShrink: 1, flexBasis: 235 },
});

/**
 * Keyed by `COMPANY_TYPE_ID`; a number that isn't listed gives undefined, which the fallback below
 * turns into the package icon.
 */
const ICONS: Record<number, IconName> = { 3: 'pill', 7: 'silverware-fork-knife', 11: 'briefcase-outline' };

/** What the edition sells. */
export const itemIcon = ICONS[AppConfig.COMPANY_TYPE_ID] ?? 'package-variant-closed';

interface QuantityProps {
  /**
   * Any object with these two members will do, so different drafts can share the field.
   */
  draft: { quantity: Value; setQuantity: (value: Value) => void };
  error?: boolean | string;
}

/**
 * An error may be a text or a flag: the label gets it as it is, the stepper only whether there is
 * one. An empty text counts as none.
 */
export const QuantityField = observer(function QuantityField({ draft, error }: QuantityProps) {
  return (
    <Labelled label="Cantidad" error={error}>
      <Stepper large label="Cantidad" value={draft.quantity} onChange={draft.setQuantity} error={!!error} />
    </Labelled>
  );
});

interface ObservationProps {
  draft: { observation: string; setObservation: (text: string) => void };
  placeholder?: string;
}

export const ObservationField = observer(function ObservationField({
  draft,
  placeholder = 'Observaciones',
}: ObservationProps) {
  return (
    <Field
      label="Observaciones"
      placeholder={placeholder}
      multiline
      value={draft.observation}
      onChangeText={draft.setObservation}
    />
  );
});
