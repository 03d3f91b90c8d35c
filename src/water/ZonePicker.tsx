/*
 * Lets somebody choose a zone from a list, and draws a look-alike of the field when the list is
 * empty.
 */
import { Pressable, StyleSheet, Text } from 'react-native';
import type { Choice } from '../api/reference';
import { fieldStyles } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Ink } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';

interface Props {
  zones: readonly Choice[];
  index: number | null;
  /**
   * It passes a position in zones, not the id of a zone; FieldWork.selectZone expects the same.
   */
  onSelect: (position: number) => void;
  /** Tells why there is nothing to choose from. */
  onNone: () => void;
}

/**
 * The look-alike is faint but still takes a tap, because that tap is what brings the explanation
 * through onNone.
 */
export const ZonePicker = ({ zones, index, onSelect, onNone }: Props) =>
  zones.length > 0 ? (
    <SelectField icon="map-marker" placeholder="Zonas" items={zones} index={index} onSelect={onSelect} />
  ) : (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Zonas"
      onPress={onNone}
      style={[fieldStyles.box, styles.none]}
    >
      <Icon name="map-marker" size={22} color={Ink.faint} />
      <Text style={[CommonStyles.text, styles.text]}>Zonas</Text>
      <Icon name="chevron-down" color={Ink.faint} />
    </Pressable>
  );

const styles = StyleSheet.create({
  none: { marginBottom: 14 },
  text: { flex: 1, color: Ink.faint },
});
