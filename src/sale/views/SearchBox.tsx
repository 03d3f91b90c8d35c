import { useRef } from 'react';
import { ActivityIndicator, Platform, Pressable, StyleSheet, View } from 'react-native';
import { TextInput } from '../../platform/textInput';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { noOutline } from '../../ui/styles';

/** The field of the browser has a method of its own for it. */
function selectAll(field: (TextInput & { select?: () => void }) | null, length: number): void {
  if (field?.select) field.select();
  else field?.setSelection(0, length);
}

interface Props {
  text: string;
  /** Something is being looked for. */
  busy: boolean;
  onType: (text: string) => void;
  onSubmit: () => void;
  onClear: () => void;
}

/** Searches what can be sold, by hand or with a scanner that types. */
export function SearchBox({ text, busy, onType, onSubmit, onClear }: Props) {
  const input = useRef<TextInput>(null);
  /** The text last searched for, until somebody touches it again. */
  const searched = useRef<string>(null);
  const { tablet } = useShape();
  /** The first touch after a search begins a new one, the second sets the cursor to correct it. */
  const touch = () => {
    // A moment later: the click itself still sets the cursor.
    if (searched.current === text) setTimeout(() => selectAll(input.current, text.length));
    searched.current = null;
  };
  return (
    <View style={styles.box}>
      {busy ? <ActivityIndicator size={24} color={Palette.main} /> : <Icon name="magnify" color={Ink.faint} />}
      <TextInput
        ref={input}
        accessibilityLabel="Buscar"
        placeholder="Buscar..."
        placeholderTextColor={Ink.faint}
        value={text}
        onChangeText={onType}
        // A hand scanner types a code and ends with Enter: the next code replaces this one.
        selectTextOnFocus
        // The keyboard of a phone's browser would stay over what was found.
        blurOnSubmit={Platform.OS === 'web' && !tablet}
        onSubmitEditing={() => {
          onSubmit();
          selectAll(input.current, text.length);
          searched.current = text;
        }}
        onPress={touch}
        {...{ onClick: touch }}
        returnKeyType="search"
        autoCorrect={false}
        style={[styles.input, noOutline]}
      />
      {text !== '' && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Borrar búsqueda"
          onPress={() => {
            onClear();
            input.current?.focus();
          }}
          style={styles.clear}
        >
          <Icon name="close-circle" color={Ink.faint} />
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 44,
    borderRadius: 10,
    paddingLeft: 10,
    backgroundColor: 'white',
  },
  input: { flex: 1, minWidth: 0, height: 44, paddingVertical: 0, fontSize: 17, color: Palette.primary_text },
  clear: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
