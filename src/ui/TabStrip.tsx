/*
 * Draws a row of tabs and reports the position of the pressed one. The highlight follows `index`
 * alone, so a tap changes nothing here until the caller passes a new one. One font size is
 * reckoned for all titles from the width at hand and the number of tabs. `BottomTabStrip` wraps
 * the same strip and adds the safe area below it.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { lightOn } from './contrast';
import { Icon, type IconName } from './Icon';
import { Palette } from './palette';
import { useShape } from './shape';
import { fittingWords } from './styles';

export interface Tab {
  icon: IconName;
  /**
   * Also the React key and the spoken name of the tab, so no two tabs of a strip may share a
   * title.
   */
  title: string;
}

interface Props {
  index: number;
  /**
   * The order decides the positions, counted from 0, that `index` and `onSelect` use.
   */
  data: readonly Tab[];
  onSelect: (index: number) => void;
}

/** Side by side, titles can't grow without end: a word would be cut in two. */
export const LARGEST = 1.3;

/**
 * Reckoned once, when the module loads: the secondary colour is lightened until its contrast with
 * the footer reaches 4.5.
 */
const MARKER = lightOn(Palette.secondary, Palette.footer);

/** Equal tabs on a dark strip; the screen keeps which one is selected. */
export function TabStrip({ index, data, onSelect }: Props) {
  const { width } = useShape();
  const titles = data.map(({ title }) => title).join(' ');
  // The 8 is the title's padding, 4 on either side: 4 tabs on a width of 360 leave 82 for the
  // words. `LARGEST` also caps the growth of the text below, so both places must use the same
  // limit.
  const fontSize = fittingWords(titles, width / data.length - 8, 13, LARGEST);
  return (
    <View style={styles.strip} role="tablist">
      {data.map(({ icon, title }, position) => (
        <Pressable
          key={title}
          role="tab"
          aria-label={title}
          aria-selected={position === index}
          onPress={() => onSelect(position)}
          style={styles.tab}
        >
          <View
            style={[
              styles.marker,
              { width: 300 / data.length, backgroundColor: position === index ? MARKER : '#555555' },
            ]}
          />
          <Icon name={icon} size={28} color="white" />
          <Text
            style={[styles.title, { fontSize }, position === index && styles.selected]}
            numberOfLines={2}
            maxFontSizeMultiplier={LARGEST}
          >
            {title}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

/** The strip at the foot of a screen, with the room that the device's own bar needs. */
export function BottomTabStrip(props: Props) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.foot, { paddingBottom: bottom }]}>
      <TabStrip {...props} />
    </View>
  );
}

/**
 * The marker is 300 divided by the number of tabs, but at most 90% of its tab: with 3 tabs it is
 * 100 wide, and 90 where a tab has only 100.
 */
const styles = StyleSheet.create({
  foot: { backgroundColor: Palette.footer },
  strip: { flexDirection: 'row', backgroundColor: Palette.footer },
  tab: { flex: 1, alignItems: 'center', paddingBottom: 8, minHeight: 64 },
  marker: { height: 8, maxWidth: '90%', borderBottomLeftRadius: 4, borderBottomRightRadius: 4, marginBottom: 4 },
  title: { color: 'white', textAlign: 'center', paddingHorizontal: 4 },
  selected: { fontWeight: 'bold' },
});
