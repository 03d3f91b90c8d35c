/*
 * Lets somebody give each part of a vehicle a condition and a quantity. `PartsChecklist` waits for
 * `page.parts` and hands the loaded array to `Parts`, which lays it out as a list under a head
 * with the switches for all parts. The state lives in `CarParts` and in each `CarPart`; the
 * components only read it and call back. `Head` and each card are observers of their own, so a
 * change to one part's mark needn't redraw the whole list.
 */
import { observer } from 'mobx-react-lite';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { textOf } from '../../core/shown';
import { EmptyState } from '../../ui/EmptyState';
import { AmountField } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { KeyboardRoom } from '../../ui/KeyboardRoom';
import { Loaded } from '../../ui/Loaded';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles, searchedList } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { CONDITIONS, type Condition } from '../conditions';
import type { CarPart } from './CarPart';
import type { CarParts } from './CarParts';

/** All parts of the vehicle, each with its condition. It stands in the reception and over an order's summary. */
export const PartsChecklist = ({ page }: { page: CarParts }) => (
  <Loaded of={page.parts}>{(parts) => <Parts page={page} parts={parts} />}</Loaded>
);

/**
 * Not an observer itself: it draws the array it is given, and what changes within a part is
 * followed by that part's card.
 */
function Parts({ page, parts }: { page: CarParts; parts: CarPart[] }) {
  const { wide } = useShape();
  const columns = wide ? 2 : 1;
  // `FlatList` doesn't allow `numColumns` to change while it is mounted. With the column count as
  // its key, a turn of the device that changes `wide` mounts a new list instead. The width in
  // percent keeps a lone last card in its column: with 5 parts in 2 columns, the fifth is still
  // 50% wide.
  return (
    <KeyboardRoom style={CommonStyles.fill}>
      <FlatList
        {...searchedList}
        key={columns}
        numColumns={columns}
        data={parts}
        keyExtractor={({ part }) => String(part.id)}
        initialNumToRender={16}
        contentContainerStyle={styles.list}
        ListHeaderComponent={<Head page={page} />}
        ListEmptyComponent={<EmptyState icon="car-door" text="No hay partes registradas" />}
        renderItem={({ item }) => (
          <View style={{ width: `${100 / columns}%` }}>
            <PartConditionCard part={item} />
          </View>
        )}
      />
    </KeyboardRoom>
  );
}

/**
 * The legend is drawn from the same `CONDITIONS` as the buttons on the cards, so icons, colours
 * and order agree. The names are written out only here; on the cards they are only spoken.
 */
const Head = observer(function Head({ page }: { page: CarParts }) {
  return (
    <View style={[CommonStyles.card, styles.head]}>
      <ToggleRow style={styles.toggle}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>Selecionar Todas las partes</Text>
        <Toggle label="Selecionar Todas las partes" value={page.all} onChange={(on) => void page.selectAll(on)} />
      </ToggleRow>
      <ToggleRow style={styles.toggle}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>{IN_DOCUMENTS}</Text>
        <Toggle label={IN_DOCUMENTS} value={page.inDocuments} onChange={page.showInDocuments} />
      </ToggleRow>
      <View style={styles.legend}>
        {CONDITIONS.map(({ name, icon, color }) => (
          <View key={name} style={styles.word}>
            <View style={[styles.disc, { backgroundColor: color }]}>
              <Icon name={icon} size={22} color="white" />
            </View>
            <Text style={CommonStyles.text}>{name}</Text>
          </View>
        ))}
      </View>
    </View>
  );
});

/**
 * Shared by the visible text and the switch's label, so that a screen reader says what is on the
 * screen. It may stand below `Head` because it is read at render time, after the module has run.
 */
const IN_DOCUMENTS = 'Mostrar la seleccion de las partes, en los documentos DPF';

/**
 * The prop is renamed to `card` because a `CarPart` has a `part` of its own, the record with the
 * name.
 */
const PartConditionCard = observer(function PartConditionCard({ part: card }: { part: CarPart }) {
  const { part, mark, refused } = card;
  // Read during the render, so that the observer follows the mark. A `status_id` of 0 means no
  // condition, and then there is no quantity to enter. A quantity of 0 becomes an empty field
  // showing its placeholder, while 3 becomes '3'.
  const { status_id, quantity } = mark.value;
  // The view around the quantity field stays when the field is absent: it fills the row and keeps
  // the buttons at the right edge. Each button passes on its `status_id` even when it is already
  // chosen, so what a second tap does is decided in `card.tap`.
  return (
    <View style={[CommonStyles.card, styles.card, !!refused && styles.refused]} role="group" aria-label={part.name}>
      <View style={styles.title}>
        <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={1}>
          {part.name}
        </Text>
        {!!refused && <Text style={styles.refusal}>No se guardó</Text>}
      </View>
      <View style={styles.marks}>
        <View style={CommonStyles.fill}>
          {status_id !== 0 && (
            <AmountField
              icon="counter"
              placeholder="Cantidad"
              accessibilityLabel={`Cantidad de ${textOf(part.name)}`}
              value={quantity === 0 ? '' : String(quantity)}
              onChangeText={card.setQuantity}
            />
          )}
        </View>
        {CONDITIONS.map((condition) => (
          <Mark
            key={condition.status_id}
            condition={condition}
            chosen={condition.status_id === status_id}
            onPress={() => card.tap(condition.status_id)}
          />
        ))}
      </View>
    </View>
  );
});

interface MarkProps {
  condition: Condition;
  chosen: boolean;
  onPress: () => void;
}

/**
 * Its label is the condition alone; the group around it names the part. `chosen` comes from the
 * card, so a tap shows only once the card's mark has changed.
 */
const Mark = ({ condition: { name, icon, color }, chosen, onPress }: MarkProps) => (
  <Pressable
    role="checkbox"
    aria-checked={chosen}
    accessibilityLabel={name}
    onPress={onPress}
    style={({ pressed }) => [styles.mark, chosen && { backgroundColor: color }, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={30} color={chosen ? 'white' : color} />
  </Pressable>
);

/**
 * Each card has its border from the start, in white, so a refusal changes only the colour and
 * moves nothing. `disc` and `mark` are circles because the radius is half the side: 16 of 32, 25
 * of 50.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 1, padding: 6, paddingBottom: 24 },
  head: { margin: 6, padding: 12, paddingVertical: 6 },
  toggle: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  legend: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, paddingVertical: 8 },
  word: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  disc: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  card: { margin: 6, paddingHorizontal: 12, paddingVertical: 10, gap: 6, borderWidth: 1.5, borderColor: 'white' },
  refused: { borderColor: Palette.danger },
  title: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  refusal: { fontSize: 15, fontWeight: 'bold', color: Ink.stop },
  // Always the same height: a card that grew with its mark would push the next one away from the finger.
  marks: { flexDirection: 'row', gap: 8, height: 50 },
  mark: {
    width: 50,
    height: 50,
    borderRadius: 25,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#eeeeee',
  },
});
