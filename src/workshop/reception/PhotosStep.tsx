/*
 * Shows an order's photo places in a grid, with a switch for all of them and one below each photo.
 * `OrderPhotos` holds the state and does the sending; this screen turns its places into plain grid
 * entries and turns a pressed position back into a place. A removal only sets `chosen`, which the
 * dialog gets, and its confirmation calls `onDelete`.
 */
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { textOf } from '../../core/shown';
import { EmptyState } from '../../ui/EmptyState';
import { LoadingOrFailed } from '../../ui/ListView';
import { PhotoGrid } from '../../ui/PhotoGrid';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { PhotoDeleteDialog } from '../PhotoDeleteDialog';
import type { OrderPhotos } from './OrderPhotos';
import type { PhotoPlace } from './PhotoPlace';

/** The vehicle's photos: each place shows its own, or waits for one. */
export const PhotosStep = observer(function PhotosStep({ page }: { page: OrderPhotos }) {
  // The callbacks below look positions up in this same array. That holds because `OrderPhotos`
  // replaces `places` instead of changing it in place.
  const { places, stored, chosen } = page;
  const { tablet, landscape } = useShape();
  // The grid is there even before the list has loaded, so a photo can be added meanwhile.
  // Landscape is tested first: a tablet has 3 columns lying and 4 upright, a phone 3 and 2.
  return (
    <>
      <ScrollView contentContainerStyle={styles.page}>
        <ToggleRow style={[CommonStyles.card, styles.all]}>
          <Text style={[CommonStyles.text, CommonStyles.fill]}>{ALL}</Text>
          <Toggle label={ALL} value={page.allInReport} onChange={page.selectAll} />
        </ToggleRow>
        {!stored.value && <LoadingOrFailed failed={stored.failed} onRetry={() => void stored.start()} />}
        {stored.value && places.length === 0 && <EmptyState icon="image-off-outline" text="No hay fotos registradas" />}
        <PhotoGrid
          photos={places.map((place) => ({
            uri: place.uri,
            title: place.name_category,
            state: page.stateOf(place),
          }))}
          columns={landscape ? 3 : tablet ? 4 : 2}
          onPress={(position) => void page.press(places[position])}
          onRemove={(position) => page.choose(places[position])}
          onAdd={() => void page.add()}
          below={(position) => <InReport place={places[position]} />}
        />
      </ScrollView>
      <PhotoDeleteDialog photo={chosen} onDelete={page.onDelete} onPressCancel={() => page.choose(null)} />
    </>
  );
});

/**
 * The switch shows `allInReport`, not a sum of the photos' own marks: it can be off while some of
 * them are marked.
 */
const ALL = 'Mostrar fotos del vehículo en el reporte PDF';

/** It is there with the photo: coming with its answer, it would push the places below from under the finger. */
const InReport = observer(function InReport({ place: { id, uri, name_category, inReport } }: { place: PhotoPlace }) {
  // An empty place has no switch. A photo just taken has a `uri` but still the id 0, so its switch
  // is disabled until the back end's answer brings an id.
  if (!uri) return null;
  return (
    <ToggleRow style={styles.one}>
      <Text style={[CommonStyles.text, CommonStyles.fill]}>Visible en PDF</Text>
      <Toggle
        label={`Visible en PDF ${textOf(name_category)}`.trim()}
        value={inReport.value}
        disabled={!id}
        onChange={(on) => void inReport.set(on)}
      />
    </ToggleRow>
  );
});

const styles = StyleSheet.create({
  page: { padding: 12, gap: 12, flexGrow: 1 },
  all: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 12 },
  one: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
