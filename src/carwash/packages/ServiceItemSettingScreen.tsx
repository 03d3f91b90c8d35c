/*
 * Shows one package with its name, its strip of styles and its sub-services. A single
 * `PackageEditor` holds the state, and the two inner components observe it on their own, so each
 * part is redrawn for its own data. The lists are loaded when the screen opens and once more when
 * a screen above comes back with a change. Buttons that lead further go through the editor, as it
 * may have to store the package first.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import type { SceneInputs } from '../../core/scenes';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { FormField, FormScreen } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { LoadingOrFailed } from '../../ui/ListView';
import { Loaded } from '../../ui/Loaded';
import { MoreButton } from '../../ui/MoreButton';
import { Picture } from '../../ui/Picture';
import { Palette } from '../../ui/palette';
import { useReturned } from '../../ui/returned';
import { SearchField } from '../../ui/SearchField';
import { Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { MenuRow } from './MenuRow';
import { PackageEditor } from './PackageEditor';
import { priceNote } from './SubServiceForm';

export default observer(function ServiceItemSettingScreen({
  service,
  company_id,
  service_type,
}: SceneInputs['serviceItemSetting']) {
  // Made once per opening: the editor takes on the stored id after a save, and a new one at each
  // render would lose that.
  const [editor] = useState(() => new PackageEditor(service, company_id, service_type));
  const { form } = editor;
  useEffect(() => editor.load(), [editor]);
  // The style screen and the sub-service form return with `refresh: 1` after a save. A sub-service
  // that was looked at and left untouched sends no record, and then nothing is loaded again.
  useReturned<'serviceItemSetting'>(({ refresh }) => isSet(refresh) && editor.load());
  return (
    <FormScreen
      title={form.values.name}
      twoLines
      form={form}
      required={false}
      onBack={() => void editor.back()}
      onSave={() => void editor.save()}
    >
      <FormField
        form={form}
        name="name"
        label="Nombre del servicio"
        icon="car"
        placeholder
        autoCapitalize="sentences"
      />
      <Section title="Lista de estilos">
        <Styles editor={editor} />
      </Section>
      <Section title="Lista de sub-servicios">
        <SubServices editor={editor} />
        <View style={styles.foot}>
          <Button label="Agregar sub-servicio" icon="plus" kind="outline" onPress={() => void editor.addItem()} />
        </View>
      </Section>
    </FormScreen>
  );
});

const Styles = observer(function Styles({ editor }: { editor: PackageEditor }) {
  // The add button stands outside `Loaded`, so styles can be chosen while the strip is still
  // loading or has failed.
  return (
    <ScrollView horizontal contentContainerStyle={styles.strip}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Agregar estilos"
        onPress={() => void editor.chooseStyles()}
        style={({ pressed }) => [styles.round, styles.add, pressed && CommonStyles.pressed]}
      >
        <Icon name="plus" size={30} color={Palette.main} />
      </Pressable>
      <Loaded of={editor.styles}>
        {(chosen) =>
          chosen.map(({ id, name, photo_url }) => (
            <View key={id} style={styles.style}>
              <Picture folder="" file={photo_url} fallback="car-side" size={64} style={styles.round} />
              <Text style={styles.name} numberOfLines={2}>
                {name}
              </Text>
            </View>
          ))
        }
      </Loaded>
    </ScrollView>
  );
});

const SubServices = observer(function SubServices({ editor }: { editor: PackageEditor }) {
  const { items } = editor;
  // `rows` has three states: unset before the first page is there (loading or failed), an empty
  // array (the notice that there is nothing), and rows to draw.
  const { rows, failed, more, loading, searching, searched } = items;
  // `searched` keeps the search field in place when a search finds nothing; by the number of rows
  // alone it would vanish together with the text that has to be changed. While a search runs, the
  // button for more doesn't show itself as loading.
  return (
    <>
      {(!!rows?.length || searched) && rows && <SearchField list={items} />}
      {!rows && <LoadingOrFailed failed={failed} onRetry={() => void items.start()} />}
      {rows?.length === 0 && <EmptyState icon="car-wash" text="No hay servicios que mostrar" />}
      {rows?.map((item) => (
        <MenuRow
          key={item.id}
          name={item.name}
          notes={priceNote(item)}
          edit="Edidar"
          onEdit={() => editor.openItem(item)}
          onRemove={() => void editor.removeItem(item)}
        />
      ))}
      <MoreButton visible={!!rows && more} loading={loading && !searching} onPress={() => void items.next()} />
    </>
  );
});

/**
 * `round` is shared by the button and the pictures: a radius of 32 is half of 64, which makes a
 * circle. `add` comes after it in the button's list of styles, so its border of 1.5 wins over that
 * of 1.
 */
const styles = StyleSheet.create({
  strip: { flexGrow: 1, gap: 12, padding: 12 },
  round: { width: 64, height: 64, borderRadius: 32, borderWidth: 1, borderColor: Palette.divider },
  add: { alignItems: 'center', justifyContent: 'center', borderWidth: 1.5, borderColor: Palette.main },
  style: { minWidth: 80, alignItems: 'center', gap: 4 },
  name: { maxWidth: 120, fontSize: 13, textAlign: 'center', color: Palette.primary_text },
  foot: { padding: 12 },
});
