/*
 * Draws the form in which a cashier enters a tax exoneration, with one set of fields for Costa
 * Rica and a shorter one for elsewhere. No state is kept here: the fields show what the
 * Exoneration object holds in values and errors, and send every change back through its set. The
 * card around them takes its visibility from the same object and leads to its back and apply.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, View } from 'react-native';
import { tell } from '../platform/dialogs';
import type { Exoneration } from '../sale/Exoneration';
import { DateField } from '../ui/DateField';
import { DialogCard } from '../ui/DialogCard';
import { AmountField, Field } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';

const NUMBER_HELP =
  'Ingresar número de exoneración vigente emitida por el Ministerio de Hacienda, en caso de haber sido emitida por EXONET, ingresar el número asignado por EXONET';

export const ExonerationDialog = observer(function ExonerationDialog({ exoneration }: { exoneration: Exoneration }) {
  return (
    <DialogCard
      visible={exoneration.open}
      title="Aplicar exoneración"
      onClose={exoneration.back}
      action={{ label: 'Aplicar', onPress: exoneration.apply }}
    >
      <Fields exoneration={exoneration} />
    </DialogCard>
  );
});

/**
 * An observer of its own, so a keystroke that changes values draws the fields again and not the
 * card around them.
 */
const Fields = observer(function Fields({ exoneration }: { exoneration: Exoneration }) {
  // Taken off its object, set is called bare: it has to work without exoneration as its this.
  const { values, errors, set, types, inCostaRica } = exoneration;
  // Both forms below place this one element, so the number behaves alike in them; just the help
  // button depends on the country.
  const number = (
    <Field
      label="Número de documento"
      placeholder="Número de documento"
      value={values.number}
      error={errors.includes('number')}
      onChangeText={(text) => set({ number: text })}
    >
      {inCostaRica && <NumberHelp />}
    </Field>
  );
  // The error is false, true or a text. With 'percent' among the errors, Costa Rica gets the
  // sentence about 13%, while elsewhere the field gets a plain true.
  const percent = (
    <AmountField
      label="Porcentaje de exoneración"
      placeholder="Porcentaje de exoneración"
      icon="percent-outline"
      value={values.percent}
      error={errors.includes('percent') && (!inCostaRica || '¡No puede exonerar más de 13%!')}
      onChangeText={(text) => set({ percent: text })}
    />
  );
  if (!inCostaRica) {
    return (
      <>
        {number}
        {percent}
        <Field
          label="Orden de Exoneración"
          placeholder="Orden de Exoneración"
          multiline
          value={values.order}
          error={errors.includes('order')}
          onChangeText={(text) => set({ order: text })}
        />
      </>
    );
  }
  // The document type is kept as its position in types, not as an id, so the order of that list
  // matters to values.type_index.
  return (
    <>
      <Field
        label="Nombre de institución exonerada"
        placeholder="Nombre de institución exonerada"
        value={values.institution_name}
        error={errors.includes('institution_name')}
        onChangeText={(text) => set({ institution_name: text })}
      />
      <SelectField
        label="Tipo de documento de exoneración"
        items={types}
        index={values.type_index}
        onSelect={(type_index) => set({ type_index })}
      />
      {number}
      <View style={CommonStyles.columns}>
        <View style={CommonStyles.column}>
          <DateField
            label="Fecha de emisión (de exoneración)"
            value={values.date}
            withTime
            onChange={(date) => set({ date })}
          />
        </View>
        <View style={CommonStyles.column}>{percent}</View>
      </View>
    </>
  );
});

const NumberHelp = () => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel="Ayuda"
    onPress={() => tell('Ayuda', NUMBER_HELP)}
    hitSlop={10}
  >
    <Icon name="help-circle-outline" color={Palette.primary} />
  </Pressable>
);
