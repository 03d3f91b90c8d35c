/*
 * Shows one stored order read-only: its general facts, the serials of what was installed, and its
 * photos. The screen fetches the order once through a Load, and Loaded hands the result to Detail,
 * which turns it into rows of facts and a list of photos. The grid and the full-size viewer share
 * that list, so a position means the same photo in both.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { StoredInstallation } from '../api/installation';
import { Load } from '../core/Load';
import type { SceneInputs } from '../core/scenes';
import { useBackButton } from '../platform/backButton';
import { HeaderBar } from '../ui/HeaderBar';
import { Loaded } from '../ui/Loaded';
import { leave } from '../ui/leave';
import { PhotoGrid } from '../ui/PhotoGrid';
import { PhotoViewer } from '../ui/PhotoViewer';
import { type FactRow, Facts, Section } from '../ui/Section';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { fetchOrder } from './orderService';

export default function OrderDetailScreen({ id }: SceneInputs['orderDetail']) {
  // The id is taken at the first render; a later change of the prop would not fetch another order.
  const [order] = useState(() => new Load(() => fetchOrder(id)));
  // `void` keeps the promise out of the effect's result, where React expects a cleanup function or
  // nothing.
  useEffect(() => void order.start(), [order]);
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Detalle de la orden" onBack={leave} />
      <Loaded of={order}>{(stored) => <Detail {...stored} />}</Loaded>
    </View>
  );
}

/**
 * A missing value becomes an empty text instead of the word "null" or "undefined", and a number
 * becomes its digits.
 */
const trimmed = (value: unknown): string => String(value ?? '').trim();
/**
 * One serial per line. Blank places at the end go, but one in between keeps its line: ['A', '',
 * 'B', ''] gives A, an empty line and B.
 */
const lines = (serials: readonly unknown[] | null): string => (serials ?? []).map(trimmed).join('\n').trimEnd();

/** A device and its SIM card, when there is one. */
const device = (label: string, serial: unknown, sim: unknown): FactRow[] =>
  trimmed(serial)
    ? [
        { label, value: trimmed(serial), icon: 'router-wireless' },
        { label: 'SIM INTERNET', value: trimmed(sim), icon: 'sim' },
      ]
    : [];

/**
 * Optional parts of the order are made harmless on the way in: a missing photo list counts as
 * empty, and a device without a serial yields no rows, not even for its SIM. The bottom inset is
 * added to the padding so that the last photos can be scrolled clear of the system bar.
 */
function Detail({ order, path }: StoredInstallation) {
  const { wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  // Position of the photo that is open in the viewer. Null means closed; 0 is the first photo, so
  // a test for truth would not do.
  const [at, setAt] = useState<number | null>(null);
  // The folder and the stored name are joined without anything in between, so `path` has to end
  // with its own separator.
  const photos = (order.photos ?? []).map(({ category, photo_url }) => ({
    uri: `${path}${photo_url}`,
    title: category,
  }));
  return (
    <ScrollView contentContainerStyle={[styles.body, { paddingBottom: 16 + bottom }]} style={styles.page}>
      <Section title="Información general de la orden" icon="information">
        <Facts
          facts={[
            { label: 'Técnico', value: order.created_by, icon: 'account-hard-hat' },
            { label: 'Fecha', value: trimmed(order.date).toLowerCase(), icon: 'calendar-clock' },
            { label: 'Numero de orden', value: order.order_number, icon: 'clipboard-text-outline' },
            {
              label: 'Identificación del cliente',
              value: order.customer_identification,
              icon: 'card-account-details-outline',
            },
            { label: 'Tipo de orden', value: order.order_type, icon: 'tools' },
            { label: 'Plan', value: order.package_name, icon: 'package-variant-closed' },
          ]}
        />
      </Section>
      <Section title="Inventario" icon="package-variant">
        <Facts
          facts={[
            { label: 'STB', value: lines(order.stb), icon: 'set-top-box' },
            { label: 'SMARTCARD', value: lines(order.smartcard), icon: 'smart-card-outline' },
            ...device('IMEI INTERNET', order.imei_internet, order.sim_imei_internet),
            ...device('LFI INTERNET', order.lfi_internet, order.sim_lfi_internet),
          ]}
        />
      </Section>
      <Section title="Fotografías" icon="image-multiple">
        <View style={styles.photos}>
          <PhotoGrid photos={photos} columns={wide ? 4 : 2} onPress={setAt} />
        </View>
      </Section>
      <PhotoViewer photos={photos} at={at} onClose={() => setAt(null)} />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { backgroundColor: 'white' },
  body: { width: '100%', maxWidth: 1000, alignSelf: 'center', padding: 16 },
  photos: { padding: 12 },
});
