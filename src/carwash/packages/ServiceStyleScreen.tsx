/*
 * Lets the styles be ticked that a package is offered for. `PackageStyles` holds the loaded pages,
 * the search text and the marks; the screen draws the styles that match the search and turns each
 * tap into a mark. Nothing is sent before the form is saved.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { PackageStyle } from '../../api/workshop/records';
import type { SceneInputs } from '../../core/scenes';
import { EmptyState } from '../../ui/EmptyState';
import { Field } from '../../ui/Field';
import { FormScreen } from '../../ui/FormScreen';
import { LoadingOrFailed } from '../../ui/ListView';
import { MoreButton } from '../../ui/MoreButton';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { Tick } from '../../ui/Tick';
import { PackageStyles } from './PackageStyles';

export default observer(function ServiceStyleScreen({ service, company_id }: SceneInputs['serviceStyle']) {
  const [screen] = useState(() => new PackageStyles(service, company_id));
  // `shown` is worked out from the pages loaded so far: typing asks the back end for nothing, and
  // a style on a later page turns up after that page has been fetched.
  const { form, list, shown } = screen;
  const { wide } = useShape();
  // `void` drops the promise, as an effect may return nothing but a function that cleans up.
  useEffect(() => void list.start(), [list]);
  // Until the first page is there, saving isn't offered and the notice of loading or failure is
  // passed as `waiting`. An empty page counts as loaded, since `[]` is truthy.
  return (
    <FormScreen
      title={service.name}
      twoLines
      form={form}
      required={false}
      onBack={() => void screen.back()}
      onSave={list.rows ? () => void screen.save() : undefined}
      waiting={!list.rows && <LoadingOrFailed failed={list.failed} onRetry={() => void list.start()} />}
    >
      <Text style={styles.banner}>Seleccione los estilos para el servicio</Text>
      <Field icon="magnify" placeholder="Buscar..." value={screen.search} onChangeText={screen.setSearch} />
      {shown.length === 0 && <EmptyState icon="car-side" text="No hay estilos registrados" />}
      <View style={styles.grid}>
        {shown.map((style) => (
          <View key={style.id} style={{ width: wide ? '50%' : '100%' }}>
            <Cell style={style} screen={screen} />
          </View>
        ))}
      </View>
      <MoreButton label="Ver mas" visible={list.more} loading={list.loading} onPress={() => void list.next()} />
    </FormScreen>
  );
});

/**
 * An observer of its own, so a tap redraws the cell whose mark has changed and not the whole grid.
 */
const Cell = observer(function Cell({ style, screen }: { style: PackageStyle; screen: PackageStyles }) {
  // A mark made here goes before the stored one: a style stored with `is_select` 1 and tapped once
  // shows as not chosen.
  const chosen = screen.isChosen(style);
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={style.name}
      aria-checked={chosen}
      onPress={() => screen.toggle(style)}
      style={({ pressed }) => [styles.cell, chosen && styles.chosen, pressed && CommonStyles.pressed]}
    >
      <Tick on={chosen} />
      <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={2}>
        {style.name}
      </Text>
      <Picture folder="" file={style.photo_url} fallback="car-side" size={75} style={styles.picture} />
    </Pressable>
  );
});

/**
 * The grid's side margin of -4 takes back the cells' margin of 4, so their outer edges line up
 * with the fields above.
 */
const styles = StyleSheet.create({
  banner: {
    padding: 12,
    marginBottom: 16,
    borderRadius: 8,
    fontSize: 16,
    color: Palette.primary_text,
    backgroundColor: Palette.alert_warning,
  },
  grid: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -4 },
  cell: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    margin: 4,
    padding: 8,
    borderWidth: 1.5,
    borderRadius: 10,
    borderColor: Palette.divider,
    backgroundColor: 'white',
  },
  chosen: { backgroundColor: Palette.alert_success, borderColor: Ink.go },
  picture: { width: 100, borderRadius: 8 },
});
