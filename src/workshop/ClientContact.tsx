/*
 * Shows the client of an order by name, number and email, with a way to act on each. The mail
 * button and the two round buttons are built once and then set in one of two places, by the
 * `tight` prop and by the width of the screen. Each press hands the whole order to a function of
 * `./client`, which picks the address itself and does nothing where there is none. So the buttons
 * stand there even for a client who can't be reached.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { RepairOrder } from '../api/workshop/records';
import { inkOnWhite } from '../ui/contrast';
import { Icon, type IconName } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, linesFor } from '../ui/styles';
import { callClient, writeClientEmail, writeWhatsapp } from './client';

interface Props {
  order: RepairOrder;
  /** All in one line, where there is hardly any height. */
  tight?: boolean;
}

/** Whose order it is, and the ways to reach him. */
export const ClientContact = observer(function ClientContact({ order, tight }: Props) {
  // Width and `tight` are independent: the first moves the round buttons, the second the email.
  const { wide } = useShape();
  const { name, whatsapp_number, email } = order.client;
  // When tight it is a column of the outer row and takes `fill` to share the width with the name;
  // otherwise it lies under the number.
  const mail = (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Correo ${email ?? ''}`}
      onPress={() => writeClientEmail(order)}
      style={({ pressed }) => [styles.email, tight && CommonStyles.fill, pressed && CommonStyles.pressed]}
    >
      <Icon name="email-outline" size={22} color={Ink.soft} />
      <Text style={[CommonStyles.text, CommonStyles.fill]} numberOfLines={linesFor(1)}>
        {email}
      </Text>
    </Pressable>
  );
  // On a wide screen they end the outer row, otherwise they follow the number. The number shown is
  // `whatsapp_number` alone, while both buttons fall back on `phone` where that is null.
  const buttons = (
    <>
      <Round label="WhatsApp" icon="whatsapp" color={Palette.success} onPress={() => writeWhatsapp(order)} />
      <Round label="Llamar" icon="phone" color={Palette.info} onPress={() => callClient(order)} />
    </>
  );
  return (
    <View style={styles.contact}>
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.textBold} numberOfLines={linesFor(tight ? 1 : 2)}>
          {name}
        </Text>
        <View style={styles.contact}>
          <Text style={[CommonStyles.text, CommonStyles.fill]}>{whatsapp_number}</Text>
          {!wide && buttons}
        </View>
        {!tight && mail}
      </View>
      {tight && mail}
      {wide && buttons}
    </View>
  );
});

interface RoundProps {
  label: string;
  icon: IconName;
  color: string;
  onPress: () => void;
}

/**
 * The icon is white, so the background goes through `inkOnWhite`: contrast between two colours is
 * the same whichever of them lies behind.
 */
const Round = ({ label, icon, color, onPress }: RoundProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.round, { backgroundColor: inkOnWhite(color) }, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={28} color="white" />
  </Pressable>
);

const styles = StyleSheet.create({
  contact: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  email: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
  round: { width: 52, height: 52, borderRadius: 26, alignItems: 'center', justifyContent: 'center' },
});
