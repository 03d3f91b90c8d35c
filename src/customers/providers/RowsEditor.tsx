/*
 * Draws one of the provider's lists as rows of text fields, with a heading that adds a row and a
 * button on each row that removes it. The rows are read from the form in `screen`, and what is
 * typed goes back there through `setRow`, which replaces the list and so draws it again. Nothing
 * typed is kept here. The heading, the empty text and the icon button are exported for use on
 * their own.
 */
import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { AddProvider, ListName } from './AddProvider';

interface Column {
  /**
   * Must be a field of the rows in the chosen list, such as `phone_number` for `phones`: it is
   * used both to read the text and to write it back.
   */
  name: string;
  label: string;
  /**
   * Besides choosing the keyboard, `email` turns off automatic capitals.
   */
  inputMode?: ComponentProps<typeof Field>['inputMode'];
}

interface Props {
  screen: AddProvider;
  list: ListName;
  title: string;
  empty: string;
  columns: Column[];
}

/** A list whose rows are typed in place; a new one comes first. */
export const RowsEditor = observer(function RowsEditor({ screen, list, title, empty, columns }: Props) {
  const rows = screen.form.values[list];
  // Each field takes its text from its row, so after row 0 is removed the first field simply shows
  // what was row 1. Focusing a field already touches the list, before the first letter changes it.
  return (
    <>
      <AddHead title={title} onAdd={() => screen.addRow(list)} />
      {rows.length === 0 && <EmptyRows text={empty} />}
      {rows.map((row, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows have no other name, and hold nothing themselves
        <View key={position} style={styles.row}>
          <View style={[CommonStyles.columns, CommonStyles.fill]}>
            {columns.map(({ name, label, inputMode }) => (
              <View key={name} style={CommonStyles.column}>
                <Field
                  placeholder={label}
                  inputMode={inputMode}
                  autoCapitalize={inputMode === 'email' ? 'none' : undefined}
                  value={row[name]}
                  onFocus={() => screen.form.touch(list)}
                  onChangeText={(text) => screen.setRow(list, position, { [name]: text })}
                />
              </View>
            ))}
          </View>
          <IconButton icon="delete" label="Quitar" danger onPress={() => screen.removeRow(list, position)} />
        </View>
      ))}
    </>
  );
});

/**
 * Works from its props alone and therefore needs no observer, unlike the list above.
 */
export const AddHead = ({ title, onAdd }: { title: string; onAdd: () => void }) => (
  <View style={[CommonStyles.spread, styles.head]}>
    <Text style={CommonStyles.textBold}>{title}</Text>
    <Button label="Agregar" icon="plus" color={Ink.go} onPress={onAdd} />
  </View>
);

export const EmptyRows = ({ text }: { text: string }) => <Text style={styles.empty}>{text}</Text>;

interface IconButtonProps {
  icon: IconName;
  label: string;
  danger?: boolean;
  onPress: () => void;
}

/**
 * Shows no text, so `label` is what a screen reader announces. `danger` changes only the colour;
 * `onPress` runs at once, without a question.
 */
export const IconButton = ({ icon, label, danger, onPress }: IconButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} color={danger ? Ink.stop : Ink.soft} />
  </Pressable>
);

/**
 * `flex-start` keeps the delete button at the top when the fields beside it grow taller.
 */
const styles = StyleSheet.create({
  head: { marginBottom: 16 },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: 4 },
  empty: { padding: 32, textAlign: 'center', fontSize: 16, color: Ink.faint },
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
});
