/*
 * Lists the catalogue page by page under a search field and passes the pressed entry to
 * `onSelect`. Each mount has its own `CabysSearch`: its `codes` feed the field, the rows and the
 * button for more, and its `item` opens the categories dialog. As a MobX observer the component
 * redraws when what it reads from them changes. Until there are rows, a view for loading or
 * failure takes the whole place.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import type { CabysEntry } from '../../api/cabys';
import type { CabysItem } from '../../api/pos';
import { AppConfig } from '../../core/config';
import { openLink } from '../../core/links';
import { textOf } from '../../core/shown';
import { EmptyState } from '../EmptyState';
import { Icon } from '../Icon';
import { LoadingOrFailed } from '../ListView';
import { MoreButton } from '../MoreButton';
import { Ink, Palette } from '../palette';
import { SearchField } from '../SearchField';
import { CommonStyles, searchedList } from '../styles';
import { CabysCategoriesModal } from './CabysCategoriesModal';
import { type CabysAnswer, CabysSearch } from './CabysSearch';

interface Props {
  /** Its code is ticked in the list. */
  cabys: CabysItem | null;
  /**
   * Pressing the ticked row sends its entry again; it doesn't clear the choice. The type allows
   * null, but no row sends it.
   */
  onSelect: CabysAnswer;
}

/** The catalogue with its search: what the scene and the dialog have below their headers. */
export const CabysCodes = observer(function CabysCodes({ cabys, onSelect }: Props) {
  // The initializer makes one search per mount; made in the body, it would lose rows and text at
  // each render.
  const [search] = useState(() => new CabysSearch());
  // `codes` is the same object for as long as the search lives, so taking it out here misses no
  // change.
  const { codes } = search;
  // Asks for the first page after mounting; `void` keeps the promise from being returned to React
  // as a cleanup.
  useEffect(() => void codes.start(), [codes]);
  // An empty array is truthy, so a search without results goes on to the list and its "No se
  // encontraron códigos"; only missing rows stop here. Hooks have to stay above this return, or
  // their number would differ between renders.
  if (!codes.rows) return <LoadingOrFailed failed={codes.failed} onRetry={() => void codes.start()} />;
  // `renderItem` is a new function at each render, which makes `FlatList` draw its rows again when
  // `cabys` changes, though `data` is the same.
  return (
    <View style={styles.body}>
      <SearchField list={codes} />
      <FlatList
        {...searchedList}
        data={codes.rows}
        keyExtractor={(item) => String(item.id)}
        // Gives its place to what was found.
        ListHeaderComponent={codes.search ? null : Help}
        ItemSeparatorComponent={Separator}
        ListEmptyComponent={<EmptyState icon="magnify" text="No se encontraron códigos" />}
        ListFooterComponent={<MoreButton visible={codes.more} loading={codes.loading} onPress={codes.next} />}
        renderItem={({ item }) => (
          <Row item={item} chosen={item.code === cabys?.code} onPress={onSelect} onMore={search.showCategories} />
        )}
      />
      <CabysCategoriesModal is_visible={!!search.item} code={search.item} close={search.hideCategories} />
    </View>
  );
});

interface RowProps {
  item: CabysEntry;
  chosen: boolean;
  onPress: (item: CabysEntry) => void;
  /**
   * Gets `showCategories` without its object, which works because `CabysSearch` binds its methods.
   */
  onMore: (item: CabysEntry) => void;
}

/**
 * Two buttons side by side, not one inside the other, so looking at the categories doesn't choose
 * the entry.
 */
const Row = ({ item, chosen, onPress, onMore }: RowProps) => (
  <View style={[CommonStyles.row, chosen && styles.chosen]}>
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={item.name}
      aria-checked={chosen}
      onPress={() => onPress(item)}
      style={({ pressed }) => [styles.row, pressed && CommonStyles.pressed]}
    >
      <Icon
        name={chosen ? 'checkbox-marked' : 'checkbox-blank-outline'}
        size={26}
        color={chosen ? Palette.main : Ink.faint}
      />
      <View style={CommonStyles.fill}>
        <Text style={styles.name} numberOfLines={3}>
          {item.name}
        </Text>
        <Text style={styles.code}>Código: {item.code}</Text>
      </View>
    </Pressable>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Categorías de ${textOf(item.name)}`}
      onPress={() => onMore(item)}
      style={({ pressed }) => [styles.more, pressed && CommonStyles.pressed]}
    >
      <Icon name="dots-vertical" size={26} color={Ink.faint} />
    </Pressable>
  </View>
);

/**
 * Defined at module level because the list takes it as a component type: one created during render
 * would be mounted anew each time.
 */
const Help = () => (
  <View style={styles.help}>
    <Text style={styles.question}>¿No sabes configurar el código cabys?</Text>
    <View style={styles.answer}>
      <Text style={styles.hint}>Con este video te podemos ayudar </Text>
      <Pressable
        accessibilityRole="link"
        accessibilityLabel="Ver video"
        hitSlop={8}
        onPress={() => openLink(AppConfig.CABYS_VIDEO)}
        style={({ pressed }) => [styles.video, pressed && CommonStyles.pressed]}
      >
        <Icon name="youtube" size={20} color="white" />
        <Text style={styles.videoText}>Ver video</Text>
      </Pressable>
    </View>
  </View>
);

/**
 * `FlatList` puts it between rows only, not before the first or after the last.
 */
const Separator = () => <View style={CommonStyles.separator} />;

/**
 * `chosen` colours the outer row, so the tint also runs behind the button for the categories.
 */
const styles = StyleSheet.create({
  body: { flex: 1, backgroundColor: 'white' },
  chosen: { backgroundColor: Palette.alert_info },
  row: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingVertical: 10,
    paddingLeft: 14,
  },
  name: { fontSize: 16, color: Palette.primary_text },
  code: { fontSize: 14, color: Ink.faint, marginTop: 3 },
  more: { width: 48, minHeight: 56, alignItems: 'center', justifyContent: 'center' },
  help: { backgroundColor: Palette.light, paddingHorizontal: 14, paddingVertical: 10, gap: 4 },
  question: { fontSize: 15, fontWeight: 'bold', color: Palette.primary_text },
  answer: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: 4 },
  hint: { fontSize: 15, color: Ink.soft },
  video: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 34,
    paddingHorizontal: 10,
    borderRadius: 8,
    backgroundColor: Ink.stop,
  },
  videoText: { color: 'white', fontSize: 14, fontWeight: '600' },
});
