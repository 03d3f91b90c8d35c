/*
 * Joins a telephone field, a button for its country, a switch for WhatsApp messages and the list
 * of countries. It keeps no state of its own: everything shown is read from the `notice` it is
 * given, and every input goes straight back to that object's methods. Being an observer, it is
 * drawn again when observable values it has read change. The country button opens nothing itself;
 * the list appears once `show_country_picker` says so.
 */
import { observer } from 'mobx-react-lite';
import { Platform, Pressable, StyleSheet, Text, View } from 'react-native';
import { COUNTRIES, type Country, flagOf } from '../core/countries';
import type { PhoneNotice } from '../core/PhoneNotice';
import { Field } from './Field';
import { Icon } from './Icon';
import { Ink, Palette } from './palette';
import { SearchPicker } from './SearchPicker';
import { CommonStyles } from './styles';
import { Toggle, ToggleRow } from './Toggle';

interface Props {
  /**
   * Its methods are handed on as bare functions, so they have to work when called apart from the
   * object.
   */
  notice: PhoneNotice;
  /** False where a number can't be typed before there is a customer. */
  editable?: boolean;
}

/** The customer's telephone with its country, and whether they are told by WhatsApp. */
export const PhoneNoticeField = observer(function PhoneNoticeField({ notice, editable }: Props) {
  // Read here, during the render, so that MobX notes what this component depends on.
  const { country, phone, phone_error, send_whatsapp, show_country_picker } = notice;
  return (
    <View>
      <Field
        label="Teléfono"
        placeholder="Telefono"
        inputMode="tel"
        editable={editable}
        error={phone_error}
        value={phone}
        onChangeText={notice.setCustomerPhone}
        before={
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`País del teléfono: ${country.name}`}
            onPress={notice.onPressFlag}
            style={({ pressed }) => [styles.country, pressed && CommonStyles.pressed]}
          >
            <Text style={styles.flag}>{markOf(country)}</Text>
            <Text style={CommonStyles.text}>{country.phone_code}</Text>
            <Icon name="menu-down" size={20} color={Ink.faint} />
          </Pressable>
        }
      />
      <ToggleRow style={[CommonStyles.spread, styles.switch]}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>¿Enviar notificación por whatsapp?</Text>
        <Toggle label="¿Enviar notificación por whatsapp?" value={send_whatsapp} onChange={notice.setSendWhatsapp} />
      </ToggleRow>
      <SearchPicker
        visible={show_country_picker}
        title="País"
        items={COUNTRIES}
        textOf={textOf}
        isSelected={({ country_code }) => country_code === country.country_code}
        renderRow={renderCountry}
        onSelect={notice.selectCountry}
        onClose={notice.closeCountries}
      />
    </View>
  );
});

/** Computers have no letters for flags. */
const markOf = (country: Country) => (Platform.OS === 'web' ? country.country_code.toUpperCase() : flagOf(country));

/**
 * One text for name and code together: "España" with the code "34" becomes "España 34".
 */
const textOf = ({ name, phone_code }: Country) => `${name} ${phone_code}`;

/**
 * Stands outside the component, so the picker gets the same function at every render. The name
 * fills what the flag and code leave over, which puts the codes at the right edge.
 */
const renderCountry = (country: Country) => (
  <View style={[CommonStyles.row, CommonStyles.fill, styles.row]}>
    <Text style={styles.flag}>{markOf(country)}</Text>
    <Text style={[CommonStyles.text, CommonStyles.fill]}>{country.name}</Text>
    <Text style={CommonStyles.text}>{country.phone_code}</Text>
  </View>
);

/**
 * In `country`, the negative margin and the equal padding cancel out: the flag stays where it was,
 * but the area that takes taps reaches 12 points further left. On the web, `flag` styles the
 * letters of a country code, hence the smaller bold type and the minimum width that keeps names in
 * line.
 */
const styles = StyleSheet.create({
  country: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 44,
    marginLeft: -12,
    paddingLeft: 12,
    borderRightWidth: 1,
    borderColor: Palette.divider,
  },
  flag: Platform.OS === 'web' ? { minWidth: 26, fontSize: 16, fontWeight: 'bold', color: Ink.soft } : { fontSize: 20 },
  row: { gap: 12 },
  switch: { gap: 12, marginTop: -8, marginBottom: 8 },
});
