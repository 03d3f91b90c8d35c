/*
 * Shows the loaded body styles as cards, in a grid or in rows, and passes a tap to `page.select`.
 * `Styles` waits for the list and handles an empty one, `Grid` works out the widths, and `Card`
 * marks the choice. The mark follows the order's `style_id` and not the tap, so it moves when the
 * order itself changes.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { VehicleStyle } from '../../api/workshop/records';
import { EmptyState } from '../../ui/EmptyState';
import { Icon } from '../../ui/Icon';
import { Loaded } from '../../ui/Loaded';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import type { PageProps } from './ReceptionFrame';
import type { StyleChoice } from './StyleChoice';

type Props = PageProps<StyleChoice>;

export const StyleStep = (props: Props) => <Styles {...props} />;

/** The same in rows, as a car wash has it. */
export const StyleRows = (props: Props) => <Styles {...props} rows />;

interface Look {
  rows?: boolean;
}

const Styles = (props: Props & Look) => (
  <Loaded of={props.page.styles}>
    {(styles) =>
      styles.length ? <Grid {...props} styles={styles} /> : <EmptyState icon="car" text="No hay estilos registrados" />
    }
  </Loaded>
);

/**
 * The list is renamed to `all` so that `styles` still means the style sheet in here.
 */
function Grid({ styles: all, ...props }: Props & Look & { styles: VehicleStyle[] }) {
  const { wide } = useShape();
  // A wide screen doubles the columns and rows halve them: a narrow grid has 2 (50% each), a wide
  // grid 4 (25%), narrow rows 1 and wide rows 2.
  const columns = (wide ? 2 : 1) * (props.rows ? 1 : 2);
  return (
    <ScrollView contentContainerStyle={styles.grid}>
      {all.map((style) => (
        <View key={style.id} style={{ width: `${100 / columns}%` }}>
          <Card style={style} {...props} />
        </View>
      ))}
    </ScrollView>
  );
}

/**
 * An observer of its own, because it is the card that reads the order's `style_id` during render;
 * `Grid` doesn't, and needs no redraw when the choice changes.
 */
const Card = observer(function Card({ style, order, page, rows }: Props & Look & { style: VehicleStyle }) {
  // Both ids pass through `whole` before they are compared, as `StyleChoice` does too.
  const selected = whole(order.vehicle.style_id) === whole(style.id);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={style.name}
      aria-selected={selected}
      onPress={() => void page.select(style)}
      style={({ pressed }) => [
        CommonStyles.card,
        styles.card,
        rows && styles.row,
        selected && styles.selected,
        pressed && CommonStyles.pressed,
      ]}
    >
      <Picture folder={UploadPaths.KORVESSA_STYLE} file={style.photo_url} fallback="car-side" size={rows ? 72 : 110} />
      <Text style={CommonStyles.textBold} numberOfLines={1}>
        {style.name}
      </Text>
      {selected && (
        <View style={styles.check}>
          <Icon name="check-circle" size={28} color={Ink.go} />
        </View>
      )}
    </Pressable>
  );
});

/**
 * Each card has a 2 wide border, white until selected, so choosing one changes its colour without
 * shifting the layout. `row` and `selected` override parts of `card` and so must come after it in
 * the style array.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', padding: 6 },
  card: { alignItems: 'center', gap: 8, margin: 6, padding: 10, borderWidth: 2, borderColor: 'white' },
  selected: { backgroundColor: Palette.alert_success, borderColor: Ink.go },
  row: { flexDirection: 'row', gap: 16, paddingVertical: 4 },
  check: { position: 'absolute', top: 6, right: 6 },
});
