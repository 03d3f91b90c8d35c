import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { ActivityIndicator, Platform, Pressable, StyleSheet, Text, TextInput, View } from 'react-native';
import { TablesTab } from '../restaurant/tables/TablesTab';
import { inkOnWhite } from '../ui/contrast';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { BarcodeScanner } from '../ui/scanner/BarcodeScanner';
import { useShape } from '../ui/shape';
import { CommonStyles, noOutline } from '../ui/styles';
import { DocumentTab } from './documents/DocumentTab';
import type { Pos } from './Pos';
import { PosBottomTabBar } from './PosBottomTabBar';
import { PosProducts } from './PosProducts';
import { TakeAwayTab } from './TakeAwayTab';
import { PRODUCTS, TABLES, TAKE_AWAY } from './tabs';

/** The working side of the sale screen: search or scanner, the chosen tab, and the tabs. */
export const PosWork = observer(function PosWork({ pos }: { pos: Pos }) {
  const { landscape } = useShape();
  const inSight = landscape || pos.page === 'catalogue';
  return (
    <>
      {pos.showsScanner && inSight ? <Scanner pos={pos} /> : <SearchBar pos={pos} />}
      <View style={styles.body}>{pos.tab === PRODUCTS ? <PosProducts pos={pos} /> : <DocumentsBody pos={pos} />}</View>
      <PosBottomTabBar pos={pos} />
    </>
  );
});

/** The field of the browser has a method of its own for it. */
function selectAll(field: (TextInput & { select?: () => void }) | null, length: number): void {
  if (field?.select) field.select();
  else field?.setSelection(0, length);
}

const SearchBar = observer(function SearchBar({ pos }: { pos: Pos }) {
  const input = useRef<TextInput>(null);
  /** The text last searched for, until somebody touches it again. */
  const searched = useRef<string>(null);
  const { low, tablet } = useShape();
  /** The first touch after a search begins a new one, the second sets the cursor to correct it. */
  const touch = () => {
    // A moment later: the click itself still sets the cursor.
    if (searched.current === pos.search) setTimeout(() => selectAll(input.current, pos.search.length));
    searched.current = null;
  };
  return (
    <View style={[styles.search, { paddingVertical: low ? 2 : 8 }]}>
      <View style={styles.searchBox}>
        {pos.entry.lookingUp || pos.catalogue.refreshing ? (
          <ActivityIndicator size={24} color={Palette.main} />
        ) : (
          <Icon name="magnify" color={Ink.faint} />
        )}
        <TextInput
          ref={input}
          accessibilityLabel="Buscar"
          placeholder="Buscar..."
          placeholderTextColor={Ink.faint}
          value={pos.search}
          onChangeText={pos.setSearch}
          // A hand scanner types a code and ends with Enter: the next code replaces this one.
          selectTextOnFocus
          // The keyboard of a phone's browser would stay over what was found.
          blurOnSubmit={Platform.OS === 'web' && !tablet}
          onSubmitEditing={() => {
            pos.submitSearch();
            selectAll(input.current, pos.search.length);
            searched.current = pos.search;
          }}
          onPress={touch}
          {...{ onClick: touch }}
          returnKeyType="search"
          autoCorrect={false}
          style={[styles.searchInput, noOutline]}
        />
        {pos.search !== '' && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Borrar búsqueda"
            onPress={() => {
              pos.endSearch();
              input.current?.focus();
            }}
            style={styles.clear}
          >
            <Icon name="close-circle" color={Ink.faint} />
          </Pressable>
        )}
      </View>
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
  const share = landscape ? (tablet ? 0.5 : 0.75) : tablet ? 0.33 : 0.45;
  return (
    <View style={{ height: height * share }}>
      <BarcodeScanner pos onBarCodeRead={pos.entry.scan} close={pos.hideScanner} />
      {pos.entry.lookingUp && <ActivityIndicator size="large" color="white" style={styles.lookingUp} />}
    </View>
  );
});

const DocumentsBody = observer(function DocumentsBody({ pos }: { pos: Pos }) {
  const { restaurant, sale } = pos;
  if (pos.tab === TABLES) return <TablesTab restaurant={restaurant} sale={sale} />;
  if (pos.tab === TAKE_AWAY) return <TakeAwayTab restaurant={restaurant} sale={sale} />;
  const { documents, loader } = pos;
  return documents.kind && <DocumentTab name={documents.kind} sale={sale} loader={loader} list={documents} />;
});

const LINK = inkOnWhite(Palette.primary);

const styles = StyleSheet.create({
  body: { flex: 1, backgroundColor: 'white' },
  search: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 8, backgroundColor: Palette.footer },
  searchBox: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 44,
    borderRadius: 10,
    paddingLeft: 10,
    backgroundColor: 'white',
  },
  searchInput: { flex: 1, minWidth: 0, height: 44, paddingVertical: 0, fontSize: 17, color: Palette.primary_text },
  clear: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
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
