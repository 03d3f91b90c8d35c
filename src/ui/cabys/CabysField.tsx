/*
 * Draws a form field with the current code and a pencil, and opens the catalogue when pressed.
 * Only whether the picker is open is kept here. The code comes from `cabys`, so a choice appears
 * once the caller has stored the answer and passed it back.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { CabysItem } from '../../api/pos';
import { fieldStyles, Labelled } from '../Field';
import { Icon } from '../Icon';
import { Ink, Palette } from '../palette';
import { CommonStyles } from '../styles';
import { CabysPicker } from './CabysPicker';
import type { CabysAnswer } from './CabysSearch';

interface Props {
  label?: string;
  /**
   * With null, or with an empty `code`, the placeholder text is shown; only null turns it grey.
   */
  cabys: CabysItem | null;
  error?: boolean;
  /** Gets every answer of the picker, null after the device's back button. */
  onChange: CabysAnswer;
}

/** Shows a CABYS code and opens the catalogue to choose another. */
export function CabysField({ label = 'Código cabys', cabys, error, onChange }: Props) {
  const [open, setOpen] = useState(false);
  return (
    <Labelled label={label} error={error}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        aria-expanded={open}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [
          fieldStyles.box,
          styles.box,
          error && { borderColor: Palette.danger },
          pressed && CommonStyles.pressed,
        ]}
      >
        <Text style={[CommonStyles.text, styles.code, !cabys && styles.empty]} numberOfLines={1}>
          {cabys?.code || 'Código Cabys'}
        </Text>
        <View style={styles.edit}>
          <Icon name="pencil" size={22} color="white" />
        </View>
      </Pressable>
      <CabysPicker
        visible={open}
        cabys={cabys}
        close={(answer) => {
          // Every answer of the picker comes through here, so it closes whatever the answer is.
          setOpen(false);
          // Not always a new code: closing the dialog without a choice hands back the same
          // `cabys`.
          onChange(answer);
        }}
      />
    </Labelled>
  );
}

/**
 * `box` comes after the shared field style and narrows its right padding, so the pencil sits close
 * to the border.
 */
const styles = StyleSheet.create({
  box: { paddingRight: 4 },
  code: { flex: 1 },
  empty: { color: Ink.faint },
  edit: {
    width: 44,
    height: 38,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#3f8f3f',
  },
});
