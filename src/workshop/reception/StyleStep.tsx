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

export const StyleStep = (props: PageProps<StyleChoice>) => (
  <Loaded of={props.page.styles}>
    {(styles) =>
      styles.length ? <Grid {...props} styles={styles} /> : <EmptyState icon="car" text="No hay estilos registrados" />
    }
  </Loaded>
);

function Grid({ styles: all, ...props }: PageProps<StyleChoice> & { styles: VehicleStyle[] }) {
  const { wide } = useShape();
  return (
    <ScrollView contentContainerStyle={styles.grid}>
      {all.map((style) => (
        <View key={style.id} style={{ width: wide ? '25%' : '50%' }}>
          <Card style={style} {...props} />
        </View>
      ))}
    </ScrollView>
  );
}

const Card = observer(function Card({ style, order, page }: PageProps<StyleChoice> & { style: VehicleStyle }) {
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
        selected && styles.selected,
        pressed && CommonStyles.pressed,
      ]}
    >
      <Picture folder={UploadPaths.KORVESSA_STYLE} file={style.photo_url} fallback="car-side" size={110} />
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

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', padding: 6 },
  card: { alignItems: 'center', gap: 8, margin: 6, padding: 10, borderWidth: 2, borderColor: 'white' },
  selected: { backgroundColor: Palette.alert_success, borderColor: Ink.go },
  check: { position: 'absolute', top: 6, right: 6 },
});
