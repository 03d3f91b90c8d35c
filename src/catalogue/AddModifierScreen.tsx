/*
 * Draws the form for adding or changing a modifier, with its colour, name, company and options.
 * One `AddModifier` object holds all the state, and every part drawn here gets that same object.
 * The main form lives in `screen.form`, while the dialog for a new option fills a second form,
 * `screen.option`. Both dialogs stand beside the `FormScreen`, not inside it, and open and close
 * by flags on `screen`. Changes go back through methods of `screen` or `form.set`, and the
 * observers draw themselves again from what those change.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { ModifierRow } from '../api/modifier';
import { currencyFormat } from '../core/money';
import { CompanyField } from '../ui/CompanyField';
import { DialogCard } from '../ui/DialogCard';
import { FormField, FormScreen, Place } from '../ui/FormScreen';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { ChosenRow, Section } from '../ui/Section';
import { CommonStyles } from '../ui/styles';
import { AddModifier } from './modifiers/AddModifier';
import { Swatch } from './Swatch';

/**
 * What the three smaller parts below share: they keep no state of their own and read and change
 * everything through `screen`.
 */
interface Props {
  screen: AddModifier;
}

/**
 * With null the form is titled for adding, with a row for changing. This part reads the colour,
 * the company index and its mark, so a change in one of those redraws it; the options and the
 * dialogs track what they read themselves.
 */
export default observer(function AddModifierScreen({ modifier }: { modifier: ModifierRow | null }) {
  // Made once, on the first render, so that what has been typed survives later renders. A
  // different `modifier` passed to a mounted screen is therefore not picked up.
  const [screen] = useState(() => new AddModifier(modifier));
  const { form } = screen;
  return (
    <>
      <FormScreen
        title={modifier ? 'Modificar Aditivo' : 'Agregar Aditivo'}
        form={form}
        onBack={() => void form.leave()}
        onSave={() => void screen.addModifier()}
      >
        <View style={styles.top}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Elegir Color"
            onPress={() => screen.showColors(true)}
            style={({ pressed }) => [styles.color, pressed && CommonStyles.pressed]}
          >
            <Swatch color={form.values.color} size={52} />
            <Text style={styles.colorText}>Elegir Color</Text>
          </Pressable>
          <View style={CommonStyles.fill}>
            <FormField
              form={form}
              name="name"
              label="Nombre del aditivo"
              placeholder="Nombre del aditivo"
              required
              autoCapitalize="words"
            />
          </View>
        </View>
        <Place name="company_index">
          <CompanyField
            index={form.values.company_index}
            error={form.marks.company_index}
            placeholder="Seleccione compañía"
            onSelect={(position) => form.set('company_index', position)}
          />
        </Place>
        <Options screen={screen} />
      </FormScreen>
      <OptionDialog screen={screen} />
      <Colors screen={screen} />
    </>
  );
});

/**
 * An option without an id is keyed by its position and name, so two called "Queso" at positions 0
 * and 1 get "0 Queso" and "1 Queso" and do not clash. Removal goes by position for the same
 * reason: an id may be absent. A missing price is shown as 0.
 */
const Options = observer(function Options({ screen }: Props) {
  const { modifier_option } = screen.form.values;
  return (
    <Section title="Opciones" icon="silverware-variant" onAdd={screen.openOptionModal}>
      {modifier_option.map(({ id, name, price }, position) => (
        <ChosenRow
          key={id ?? `${position} ${name}`}
          name={name}
          note={currencyFormat(price ?? 0)}
          onRemove={() => screen.removeOption(position)}
        />
      ))}
      {modifier_option.length === 0 && <Text style={styles.none}>No hay opciones agregadas</Text>}
    </Section>
  );
});

/**
 * The button and submitting the price field both run `screen.addOption`, so whatever checks an
 * option needs belong there and not in this dialog. The methods are handed over without a wrapper
 * and have to work when called apart from `screen`.
 */
const OptionDialog = observer(function OptionDialog({ screen }: Props) {
  const { option } = screen;
  return (
    <DialogCard
      visible={screen.add_option_modal}
      title="Agregar Opción"
      onClose={screen.closeOptionModal}
      action={{ label: 'Agregar', onPress: screen.addOption }}
    >
      <FormField
        form={option}
        name="name"
        label="Nombre de la opción"
        placeholder="Nombre de la opción"
        autoFocus
        autoCapitalize="sentences"
      />
      <FormField
        form={option}
        name="price"
        label="Precio de la opción"
        placeholder="Precio de la opción"
        amount
        onSubmitEditing={screen.addOption}
      />
    </DialogCard>
  );
});

/**
 * The colour itself is the key and the mark of the choice, so the palette must not hold the same
 * one twice. The comparison is of plain text: a stored "#FFF" would not tick a palette entry
 * written "#fff". The dialog stays open until `color_modal` turns false.
 */
const Colors = observer(function Colors({ screen }: Props) {
  return (
    <DialogCard visible={screen.color_modal} title="Seleccionar Color" onClose={() => screen.showColors(false)}>
      <View style={styles.colors}>
        {Palette.modifier_pallete.map(({ color }) => (
          <Pressable
            key={color}
            accessibilityRole="button"
            accessibilityLabel={`Color ${color}`}
            aria-selected={color === screen.form.values.color}
            onPress={() => screen.selectColor(color)}
            style={({ pressed }) => [styles.choice, pressed && CommonStyles.pressed]}
          >
            <Swatch color={color} size={52} />
            {color === screen.form.values.color && (
              <View style={styles.check}>
                <Icon name="check-bold" color="white" />
              </View>
            )}
          </Pressable>
        ))}
      </View>
    </DialogCard>
  );
});

/**
 * `choice` has the same 52 as the swatches drawn in it, so that `check`, which fills its parent,
 * puts the tick in the middle of the circle. Change the two sizes together.
 */
const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'flex-start', gap: 16 },
  color: { alignItems: 'center', gap: 4, minWidth: 80 },
  colorText: { fontSize: 14, color: Ink.soft },
  none: { padding: 24, textAlign: 'center', fontSize: 16, color: Ink.faint },
  colors: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 12 },
  choice: { width: 52, height: 52 },
  check: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
