/*
 * Lays out a dish's add-ons as tiles under their group's name and colour. `AddOnChoice` holds the
 * whole choice: tiles read their state from its groups and send taps, steps and typed text back to
 * it with the ids of group and option. An option whose `apply` is set is drawn with a counter, any
 * other as one large button. Nothing is kept in the components themselves.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { decimal, isSet } from '../../api/answers';
import type { Modifier, ModifierOption } from '../../api/pos';
import { textOf } from '../../core/shown';
import { TextInput } from '../../platform/textInput';
import type { Money } from '../../sale/Money';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { spoken } from '../../ui/spoken';
import { CommonStyles, noOutline } from '../../ui/styles';
import type { AddOnChoice } from './AddOnChoice';

interface Props {
  addOns: AddOnChoice;
  money: Money;
}

/** The add-ons of a dish by group: a tap chooses one, then its tile counts how many. */
export const ModifierOptionGrid = observer(function ModifierOptionGrid({ addOns, money }: Props) {
  return (
    <View>
      <Text style={styles.heading}>Aditivos</Text>
      {addOns.groups.map((group) => (
        <View key={group.id} style={styles.group}>
          <View style={styles.groupName}>
            <View style={[styles.dot, { backgroundColor: group.color }]} />
            <Text style={[CommonStyles.text, CommonStyles.fill]} numberOfLines={1}>
              {group.name}
            </Text>
          </View>
          <View style={styles.grid}>
            {group.options.map((option) => (
              <Option key={option.id} group={group} option={option} addOns={addOns} money={money} />
            ))}
          </View>
        </View>
      ))}
    </View>
  );
});

interface OptionProps extends Props {
  group: Modifier;
  option: ModifierOption;
}

/**
 * An observer of its own, so a change to one option can redraw its tile without the whole grid.
 */
const Option = observer(function Option({ group, option, addOns, money }: OptionProps) {
  const { wide } = useShape();
  const chosen = isSet(option.apply);
  // Built once for both forms of the tile, and also given to `spoken` for the button's label. A
  // price of zero or less reads "Gratis".
  const price = (
    <Text style={styles.price} numberOfLines={1}>
      {decimal(option.price) > 0 ? money.showCart(decimal(option.price)) : 'Gratis'}
    </Text>
  );
  const name = (
    <Text style={styles.name} numberOfLines={2}>
      {option.name}
    </Text>
  );
  // Three cells of 33.33% come to 99.99%, just under the full width, so the third doesn't wrap. A
  // chosen tile is a plain view and not a button: taps on it reach the steps and the field, and
  // one beside them doesn't toggle the option off.
  return (
    <View style={[styles.cell, { width: wide ? '33.33%' : '50%' }]}>
      {chosen ? (
        <View style={[styles.tile, styles.chosen]}>
          {price}
          <Quantity group={group} option={option} addOns={addOns} />
          {name}
        </View>
      ) : (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={spoken(option.name, price)}
          onPress={() => addOns.toggle(group.id, option.id)}
          style={({ pressed }) => [styles.tile, pressed && CommonStyles.pressed]}
        >
          {price}
          <View style={styles.add}>
            <Icon name="plus" size={26} color={Ink.faint} />
          </View>
          {name}
        </Pressable>
      )}
    </View>
  );
});

/**
 * Two different `textOf` are at work: the imported one turns the option's name into text for the
 * labels, the one of `addOns` supplies what the field shows. Typing goes to `type` on every key,
 * and `endTyping` follows when the field loses focus.
 */
const Quantity = observer(function Quantity({ group, option, addOns }: Omit<OptionProps, 'money'>) {
  return (
    <View style={styles.quantity}>
      <Step icon="minus" label={`Menos ${textOf(option.name)}`} onPress={() => addOns.step(group.id, option.id, -1)} />
      <TextInput
        accessibilityLabel={`Cantidad de ${textOf(option.name)}`}
        inputMode="decimal"
        selectTextOnFocus
        value={addOns.textOf(group.id, option)}
        onChangeText={(text) => addOns.type(group.id, option.id, text)}
        onBlur={addOns.endTyping}
        style={styles.field}
      />
      <Step icon="plus" label={`Más ${textOf(option.name)}`} onPress={() => addOns.step(group.id, option.id, 1)} />
    </View>
  );
});

/**
 * The icon measures 24, but the pressable area is 48 by 48, easier to hit with a finger.
 */
const Step = ({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.step, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={24} color="#0b3d63" />
  </Pressable>
);

const styles = StyleSheet.create({
  heading: { fontSize: 15, fontWeight: '600', color: Ink.soft, marginBottom: 5 },
  group: { marginBottom: 10 },
  groupName: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 36 },
  dot: { width: 20, height: 20, borderRadius: 10 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -4 },
  cell: { padding: 4 },
  tile: {
    height: 110,
    borderRadius: 10,
    borderWidth: 1.5,
    borderColor: Palette.divider,
    backgroundColor: 'white',
    justifyContent: 'space-between',
    overflow: 'hidden',
  },
  chosen: { backgroundColor: '#cfe8fc', borderColor: Palette.info },
  price: { fontSize: 13, color: Ink.soft, textAlign: 'right', paddingHorizontal: 8, paddingTop: 3 },
  name: {
    fontSize: 15,
    lineHeight: 18,
    color: Palette.primary_text,
    textAlign: 'center',
    marginHorizontal: 6,
    marginBottom: 4,
  },
  add: { alignItems: 'center' },
  quantity: { flexDirection: 'row', alignItems: 'center', height: 48 },
  step: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  field: {
    flex: 1,
    minWidth: 0,
    height: 36,
    padding: 0,
    borderRadius: 8,
    backgroundColor: 'white',
    textAlign: 'center',
    fontSize: 17,
    fontWeight: '600',
    color: Palette.primary_text,
    ...noOutline,
  },
});
