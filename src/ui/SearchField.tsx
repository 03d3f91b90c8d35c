import { observer } from 'mobx-react-lite';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { PagedList } from '../core/PagedList';
import { Field } from './Field';
import { Palette } from './palette';

interface Props {
  /** What is on the device is found at once, and not asked for again. */
  list: Pick<PagedList<unknown>, 'search' | 'setSearch'> &
    Partial<Pick<PagedList<unknown>, 'start' | 'rows' | 'searching'>>;
  placeholder?: string;
  autoFocus?: boolean;
  /** What the keyboard's search key does, where it is more than asking again. */
  onSubmit?: () => void;
  onFocus?: () => void;
}

/** Searches a paged list, above it. */
export const SearchField = observer(function SearchField({
  list,
  placeholder = 'Buscar...',
  autoFocus,
  onSubmit,
  onFocus,
}: Props) {
  return (
    <View style={styles.place}>
      <Field
        icon="magnify"
        placeholder={placeholder}
        autoFocus={autoFocus}
        autoCapitalize="words"
        autoCorrect={false}
        returnKeyType="search"
        value={list.search}
        onFocus={onFocus}
        onChangeText={list.setSearch}
        onSubmitEditing={() => (onSubmit ? onSubmit() : void list.start?.())}
      >
        {list.rows && list.searching && <ActivityIndicator color={Palette.main} />}
      </Field>
    </View>
  );
});

const styles = StyleSheet.create({
  // The field brings its own space below.
  place: { paddingTop: 12, paddingHorizontal: 12, marginBottom: -4 },
});
