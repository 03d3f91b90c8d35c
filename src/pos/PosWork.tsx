/*
 * Stacks the three parts of the working side: the scanner or the search bar, the body of the
 * chosen tab, and the tab bar. `pos.tab` picks the body, which is the catalogue for `PRODUCTS` and
 * otherwise tables, take-away orders or a list of documents. `pos.showsScanner` is switched on
 * from the search bar and off from the scanner, so each of the two leads to the other.
 */
import { observer } from 'mobx-react-lite';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { TablesTab } from '../restaurant/tables/TablesTab';
import { SearchBox } from '../sale/views/SearchBox';
import { inkOnWhite } from '../ui/contrast';
import { Icon } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { BarcodeScanner } from '../ui/scanner/BarcodeScanner';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { DocumentTab } from './documents/DocumentTab';
import type { Pos } from './Pos';
import { PosBottomTabBar } from './PosBottomTabBar';
import { PosProducts } from './PosProducts';
import { TakeAwayTab } from './TakeAwayTab';
import { PRODUCTS, TABLES, TAKE_AWAY } from './tabs';

/** The working side of the sale screen: search or scanner, the chosen tab, and the tabs. */
export const PosWork = observer(function PosWork({ pos }: { pos: Pos }) {
  const { landscape } = useShape();
  // Upright, this component stays mounted underneath the cart. Without the look at `page`, the
  // scanner would go on running where nobody sees it; the search bar takes its place until the
  // catalogue is back on top.
  const inSight = landscape || pos.page === 'catalogue';
  return (
    <>
      {pos.showsScanner && inSight ? <Scanner pos={pos} /> : <SearchBar pos={pos} />}
      <View style={styles.body}>{pos.tab === PRODUCTS ? <PosProducts pos={pos} /> : <DocumentsBody pos={pos} />}</View>
      <PosBottomTabBar pos={pos} />
    </>
  );
});

const SearchBar = observer(function SearchBar({ pos }: { pos: Pos }) {
  const { low } = useShape();
  return (
    <View style={[styles.search, { paddingVertical: low ? 2 : 8 }]}>
      <SearchBox
        text={pos.search.text}
        busy={pos.entry.lookingUp || pos.catalogue.refreshing}
        onType={pos.search.type}
        onSubmit={pos.search.submit}
        onClear={pos.search.end}
      />
      {pos.tab === PRODUCTS && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Escaner"
          onPress={pos.showScanner}
          style={({ pressed }) => [styles.scan, pressed && CommonStyles.pressed]}
        >
          <Icon name="barcode-scan" color={LINK} />
          <Text style={styles.scanText}>Escaner</Text>
        </Pressable>
      )}
    </View>
  );
});

const Scanner = observer(function Scanner({ pos }: { pos: Pos }) {
  const { tablet, landscape, height } = useShape();
  // A share of the screen's height: an upright phone of 800 gives the scanner 360, an upright
  // tablet of 1200 gives it 396. Sideways it is 0.75 on a phone and 0.5 on a tablet.
  const share = landscape ? (tablet ? 0.5 : 0.75) : tablet ? 0.33 : 0.45;
  return (
    <View style={{ height: height * share }}>
      <BarcodeScanner pos onBarCodeRead={pos.entry.scan} hears={() => !pos.covered} close={pos.hideScanner} />
      {pos.entry.lookingUp && <ActivityIndicator size="large" color="white" style={styles.lookingUp} />}
    </View>
  );
});

/**
 * Tables and take-away orders have views of their own and are ruled out first. Any other tab
 * relies on `documents.kind`, and nothing is drawn while that is empty.
 */
const DocumentsBody = observer(function DocumentsBody({ pos }: { pos: Pos }) {
  const { restaurant, sale } = pos;
  if (pos.tab === TABLES) return <TablesTab restaurant={restaurant} sale={sale} />;
  if (pos.tab === TAKE_AWAY) return <TakeAwayTab restaurant={restaurant} sale={sale} />;
  const { documents, loader } = pos;
  return documents.kind && <DocumentTab name={documents.kind} sale={sale} loader={loader} list={documents} />;
});

/**
 * Has to stand above `styles`, which reads it while the module loads. The components further up
 * read it when they are drawn, by which time it is set.
 */
const LINK = inkOnWhite(Palette.primary);

const styles = StyleSheet.create({
  body: { flex: 1, backgroundColor: 'white' },
  search: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 8, backgroundColor: Palette.footer },
  scan: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 44,
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: 'white',
  },
  lookingUp: { position: 'absolute', right: 16, bottom: 16 },
  scanText: { fontSize: 15, fontWeight: '600', color: LINK },
});
