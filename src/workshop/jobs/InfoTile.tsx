/*
 * Lays out what is known of a vehicle as a grid of tiles, each with a drawing or picture above a
 * text. `vehicleTiles` turns an order into tiles by name, from which a screen can pick and add its
 * own, and `Tiles` draws the list it gets. A tile can be pressed only if it has an `onPress`.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import type { RepairOrder } from '../../api/workshop/records';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';

export interface Tile {
  /** Read aloud: the tile shows a drawing. */
  label: string;
  /**
   * Needed even with a `picture`, as it is drawn when that is null or empty.
   */
  icon: IconName;
  /** In place of the drawing. */
  picture?: string | null;
  /**
   * Whatever is falsy counts as missing, a year of 0 too. The tile then shows its label in a faint
   * colour if it can be pressed, as something to fill in, and otherwise no text.
   */
  text: unknown;
  onPress?: () => void;
  /** As wide as two. */
  double?: boolean;
}

/** Something known of the vehicle. */
const InfoTile = ({ label, icon, picture, text, onPress, double }: Tile) => (
  <Pressable
    accessibilityRole={onPress ? 'button' : undefined}
    accessibilityLabel={`${label}: ${text || ''}`}
    disabled={!onPress}
    onPress={onPress}
    style={({ pressed }) => [styles.tile, double && styles.double, pressed && CommonStyles.pressed]}
  >
    {picture ? (
      <Image source={{ uri: picture }} resizeMode="contain" style={styles.picture} aria-hidden />
    ) : (
      <Icon name={icon} size={30} color={Ink.soft} />
    )}
    <Text style={[styles.text, !text && styles.missing]} numberOfLines={2}>
      {text ? String(text) : onPress && label}
    </Text>
  </Pressable>
);

/**
 * The label is also the key, so no two tiles of one list may share it.
 */
export const Tiles = ({ tiles }: { tiles: readonly Tile[] }) => (
  <View style={styles.tiles}>
    {tiles.map((tile) => (
      <InfoTile key={tile.label} {...tile} />
    ))}
  </View>
);

/** What every trade tells of the vehicle. */
export const vehicleTiles = ({
  vehicle,
}: RepairOrder): Record<'plate' | 'style' | 'brand' | 'model' | 'year', Tile> => ({
  plate: { label: 'Placa', icon: 'card-text-outline', text: vehicle.plaque },
  style: { label: 'Estilo', icon: 'palette', picture: vehicle.style_photo_url, text: vehicle.style_name },
  brand: { label: 'Marca', icon: 'tag-multiple', text: vehicle.brand_name },
  model: { label: 'Modelo', icon: 'car-info', text: vehicle.model_name },
  year: { label: 'Año', icon: 'calendar', text: whole(vehicle.year) },
});

/**
 * Two tiles of 46 % leave 8 % of the row for the gap, and a third no longer fits. `flexGrow` takes
 * up what is left, so a single tile in the last row becomes as wide as a double one.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 12 },
  tile: {
    flexGrow: 1,
    flexBasis: '46%',
    minHeight: 76,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    padding: 8,
    borderWidth: 1,
    borderColor: Palette.divider,
    borderRadius: 10,
  },
  double: { flexBasis: '94%' },
  picture: { width: 120, height: 60 },
  text: { fontSize: 15, textAlign: 'center', color: Palette.primary_text },
  missing: { color: Ink.faint },
});
