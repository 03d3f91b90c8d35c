import type { ReactElement } from 'react';
import { FlatList, Platform, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { router } from '../core/router';
import { HeaderBar } from '../ui/HeaderBar';
import { CommonStyles } from '../ui/styles';
import { TornEdge } from '../ui/TornEdge';

/** Browsers would move a long element to the next line before they break it. */
export const breaksAnywhere = Platform.OS === 'web' ? ({ wordBreak: 'break-all' } as object) : undefined;

interface Props<Row> {
  /** There may be tens of thousands: only those in sight are drawn. */
  rows: readonly Row[];
  renderRow: (row: Row, position: number) => ReactElement;
  above?: ReactElement;
  below?: ReactElement;
}

/** A supplier's document as a strip of paper. */
export function DocumentStrip<Row>({ rows, renderRow, above, below }: Props<Row>) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Detalles del Documento" onBack={() => router.back()} />
      <FlatList
        data={rows}
        keyExtractor={(_row, position) => String(position)}
        renderItem={({ item, index }) => <View style={styles.paper}>{renderRow(item, index)}</View>}
        initialNumToRender={20}
        contentContainerStyle={[styles.list, { paddingBottom: 16 + bottom }]}
        ListHeaderComponent={
          <>
            <TornEdge />
            <View style={styles.paper}>{above}</View>
          </>
        }
        ListFooterComponent={
          <>
            <View style={styles.paper}>{below}</View>
            <TornEdge lower />
          </>
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { padding: 10, alignSelf: 'center', width: '100%', maxWidth: 900 },
  paper: { backgroundColor: 'white' },
});
