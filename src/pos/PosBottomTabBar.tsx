/*
 * Draws the row of tabs at the foot of the sale screen, with a quick item button beside it in some
 * cases. The bar works out what the tabs must agree on, their height and one font size, and hands
 * it down. Each tab then reads its own selection and badge count from pos as an observer, so a
 * change there redraws tabs and not the bar. A tap goes through pos.leaving instead of setting
 * pos.tab here.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { whole } from '../api/answers';
import { AppConfig, Edition } from '../core/config';
import { getPermission } from '../core/session';
import { QuickItemButton } from '../sale/views/QuickItemButton';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { useShape, useWidth } from '../ui/shape';
import { spoken } from '../ui/spoken';
import { fittingWords } from '../ui/styles';
import { LARGEST } from '../ui/TabStrip';
import type { Pos } from './Pos';
import { type PosTab, posTabs } from './tabs';

const EDITION = AppConfig.COMPANY_TYPE_ID;
/**
 * 250 is shared out by edition: 125 for online invoicing, 62.5 for a restaurant, about 83 for the
 * others. The maxWidth of 90% in the styles still caps it, so a tab 60 wide gets a marker of 54.
 */
const MARKER = 250 / (EDITION === Edition.ONLINE_INVOICING ? 2 : EDITION === Edition.RESTAURANT ? 4 : 3);

export const PosBottomTabBar = ({ pos }: { pos: Pos }) => {
  const { bottom } = useSafeAreaInsets();
  const { low, landscape } = useShape();
  const { width, view } = useWidth();
  const tabs = posTabs();
  const titles = tabs.map(({ title }) => title).join(' ');
  // All titles are fitted together, so one long word sets the size for every tab. The 8 is the
  // title's padding of 4 on both sides: a row of 360 with four tabs leaves 82 for a word. LARGEST
  // is also the title's maxFontSizeMultiplier, and the two must stay equal for the fit to hold.
  const fontSize = fittingWords(titles, width / tabs.length - 8, 13, LARGEST);
  // Upright, who charges has it beside the total. Over the tiles it would hide a price.
  const quickItem = landscape || !getPermission('possalepayment');
  return (
    <View style={[styles.bar, { paddingBottom: bottom }]}>
      <View {...view} style={styles.tabs} role="tablist">
        {tabs.map((tab) => (
          <Tab key={tab.id} tab={tab} pos={pos} low={low} fontSize={fontSize} />
        ))}
      </View>
      {quickItem && <QuickItemButton sale={pos.sale} size={low ? 44 : 52} onPress={pos.entry.showQuickItem} />}
    </View>
  );
};

interface TabProps {
  tab: PosTab;
  pos: Pos;
  low: boolean;
  fontSize: number;
}

const Tab = observer(function Tab({ tab, pos, low, fontSize }: TabProps) {
  const selected = pos.tab === tab.id;
  const ink = selected ? 'white' : '#c9c9c9';
  // A tab without a badge gives undefined and draws no bubble. A count of 0 still draws one, in
  // the faint colour, and from 1 on it takes the colour of waiting.
  const count = tab.badge ? pos.documents.badges[tab.badge] : undefined;
  return (
    <Pressable
      role="tab"
      aria-selected={selected}
      aria-label={spoken(tab.title, count)}
      onPress={() => void pos.leaving.turnTo(tab.id)}
      style={[styles.tab, low && styles.low]}
    >
      <View style={[styles.marker, { backgroundColor: selected ? Palette.secondary : Ink.faint }]} />
      <View>
        <Icon name={tab.icon} size={low ? 22 : 28} color={ink} />
        {count !== undefined && (
          <View style={[styles.badge, whole(count) > 0 && styles.waiting]}>
            <Text style={styles.count}>{count}</Text>
          </View>
        )}
      </View>
      <Text
        style={[styles.title, { color: ink, fontSize }]}
        numberOfLines={low ? 1 : 2}
        maxFontSizeMultiplier={LARGEST}
      >
        {tab.title}
      </Text>
    </Pressable>
  );
});

/**
 * The division of the row's width by the number of tabs relies on flex: 1 in tab, which makes them
 * equally wide. low overrides tab only because it comes later in the style array.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingRight: 10, backgroundColor: Palette.footer },
  tabs: { flex: 1, flexDirection: 'row' },
  tab: { flex: 1, alignItems: 'center', minHeight: 62, paddingBottom: 6 },
  low: { minHeight: 48, paddingBottom: 2 },
  marker: {
    height: 6,
    width: MARKER,
    maxWidth: '90%',
    borderBottomLeftRadius: 4,
    borderBottomRightRadius: 4,
    marginBottom: 3,
  },
  badge: {
    position: 'absolute',
    top: -3,
    right: -16,
    minWidth: 20,
    height: 20,
    borderRadius: 10,
    paddingHorizontal: 5,
    backgroundColor: Ink.faint,
    alignItems: 'center',
    justifyContent: 'center',
  },
  waiting: { backgroundColor: Ink.stop },
  count: { color: 'white', fontSize: 12, fontWeight: 'bold' },
  title: { lineHeight: 15, textAlign: 'center', paddingHorizontal: 4 },
});
