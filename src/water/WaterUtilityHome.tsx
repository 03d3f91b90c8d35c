/*
 * Shows three tabs, meters, failures and connections, and draws the content of the chosen one
 * alone. One FieldWork lives as long as this screen: it starts when the screen mounts, stops when
 * it goes, and feeds both the two work lists and the counts on their tabs. The meter tab takes
 * nothing from it but gets the company's id directly. What the way into the field needs is loaded
 * ahead, once, while there may still be a signal.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { Company } from '../api/session';
import { router } from '../core/router';
import { network } from '../platform/network';
import { preloadPhotos } from '../platform/photos';
import { filled } from '../ui/contrast';
import { headerColor, headerInk } from '../ui/HeaderBar';
import { Icon, type IconName } from '../ui/Icon';
import { Legend } from '../ui/Legend';
import { Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { FieldWork } from './FieldWork';
import { MeterReadingTab } from './meters/MeterReadingTab';
import { ConnectionList } from './visits/ConnectionList';
import { FailureList } from './visits/FailureList';

/** Home of those who go from house to house: reading meters, mending failures, cutting off and connecting services. */
export default observer(function WaterUtilityHome({ company }: { company: Company }) {
  // The function makes the FieldWork on the first render only; a plain new FieldWork() here would
  // build another at every render.
  const [work] = useState(() => new FieldWork());
  const [index, select] = useState(0);
  // What start returns stops the polling and the following of sent reports, and React calls it as
  // the cleanup. Without that return both would go on after the screen has gone.
  useEffect(() => work.start(), [work]);
  useEffect(() => {
    // Where the work is there may be no signal.
    router.preload('failure', 'disconnection', 'reconnection');
    preloadPhotos();
  }, []);
  // This makes answers still on their way for the former company count as overtaken. It asks for
  // nothing itself: the next load brings the lists of the new company.
  useEffect(() => work.setCompany(company.id), [work, company.id]);
  return (
    <View style={CommonStyles.fill}>
      <View style={styles.bar} role="tablist">
        <Tab icon="gauge" title="Lectura de Medidores" chosen={index === 0} onPress={() => select(0)} />
        <Tab
          icon="pipe-leak"
          title="Reporte de Averías"
          count={work.openFailures}
          chosen={index === 1}
          onPress={() => select(1)}
        />
        <Tab
          icon="map-marker"
          title="Desconexión/Reconexión"
          count={work.openConnections}
          chosen={index === 2}
          onPress={() => select(2)}
        />
        <Connection />
      </View>
      {index === 0 && <MeterReadingTab company_id={company.id} />}
      {index === 1 && <FailureList work={work} />}
      {index === 2 && <ConnectionList work={work} />}
    </View>
  );
});

/**
 * A count left out means no badge and a bare title as the label; a count of 0 still shows its
 * badge.
 */
interface TabProps {
  icon: IconName;
  title: string;
  count?: number;
  chosen: boolean;
  onPress: () => void;
}

/** A phone has no room for a long word; it may go on in the next line after a stroke. */
const breakable = (title: string): string => title.replace('/', '/\u200b');

/**
 * The label takes the title as given, such as "Reporte de Averías, 3", without the capitals and
 * the invisible break of the drawn text. The marker keeps its height when the tab is not chosen,
 * so choosing one moves nothing.
 */
const Tab = ({ icon, title, count, chosen, onPress }: TabProps) => (
  <Pressable
    role="tab"
    aria-label={count === undefined ? title : `${title}, ${count}`}
    aria-selected={chosen}
    onPress={onPress}
    style={({ pressed }) => [styles.tab, pressed && CommonStyles.pressed]}
  >
    <View>
      <Icon name={icon} size={26} color={headerInk} />
      {count !== undefined && (
        <View style={styles.badge}>
          <Text style={styles.count}>{count}</Text>
        </View>
      )}
    </View>
    <Text style={styles.title} numberOfLines={2} adjustsFontSizeToFit maxFontSizeMultiplier={1.1}>
      {breakable(title.toUpperCase())}
    </Text>
    <View style={[styles.marker, chosen && { backgroundColor: headerInk }]} />
  </Pressable>
);

/**
 * The black is for the entries of the legend; the icon in the bar is drawn in the ink of the
 * header.
 */
const ONLINE = { icon: 'wifi', color: 'black', text: 'Con conexión a internet' } as const;
const OFFLINE = { icon: 'wifi-off', color: 'black', text: 'Sin conexión a internet' } as const;

/**
 * Being an observer of its own, it reads network.online here, so a change of signal does not draw
 * the whole home again.
 */
const Connection = observer(function Connection() {
  const { icon, text } = network.online ? ONLINE : OFFLINE;
  return <Legend label={text} icon={icon} color={headerInk} entries={[ONLINE, OFFLINE]} />;
});

/**
 * Surface and ink of the badge come as a pair from one colour; change them together, or the number
 * may become hard to read.
 */
const danger = filled(Palette.danger);

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', backgroundColor: headerColor },
  tab: { flex: 1, alignItems: 'center', alignSelf: 'stretch', paddingTop: 6 },
  title: {
    flex: 1,
    minHeight: 30,
    marginTop: 2,
    fontSize: 12,
    lineHeight: 15,
    textAlign: 'center',
    color: headerInk,
    paddingHorizontal: 2,
  },
  marker: { alignSelf: 'stretch', height: 5, marginTop: 3 },
  badge: {
    position: 'absolute',
    left: 18,
    top: -4,
    minWidth: 20,
    height: 20,
    borderRadius: 10,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: danger.surface,
  },
  count: { fontSize: 12, fontWeight: 'bold', color: danger.ink },
});
