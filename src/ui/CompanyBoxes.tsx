import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CheckBox } from './CheckBox';
import { Labelled } from './Field';
import { Place } from './FormScreen';
import { Palette } from './palette';

interface Props {
  label: string;
  note?: string;
  error?: string | boolean;
  companies: readonly { id: number; name: string; checked: boolean }[];
  onPress: (position: number) => void;
  /** Above the companies, in the same frame. */
  children?: ReactNode;
}

/** The field `companies` of a form: to which of them somebody belongs. With a single one there is nothing to choose. */
export const CompanyBoxes = ({ label, note, error, companies, onPress, children }: Props) =>
  companies.length < 2 ? null : (
    <Place name="companies">
      <Labelled label={label} note={note} required error={error}>
        <View style={[styles.frame, !!error && { borderColor: Palette.danger }]}>
          {children}
          {companies.map(({ id, name, checked }, position) => (
            <CheckBox key={id} label={name} checked={checked} onPress={() => onPress(position)} />
          ))}
        </View>
      </Labelled>
    </Place>
  );

const styles = StyleSheet.create({
  frame: {
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
    paddingHorizontal: 12,
    paddingVertical: 4,
  },
});
