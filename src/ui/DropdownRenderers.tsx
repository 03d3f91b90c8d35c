/*
 * Turns named items, currencies and companies into the texts and rows that dropdowns show, and
 * draws the signed-in user's picture. The row renderers share the parameters item, position and
 * selected, so a list can take any of them. Plain and currency rows go through one helper and look
 * alike, while company rows build their own layout around a picture.
 */
import { StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { Currency } from '../api/pos';
import type { Company } from '../api/session';
import { currentUser } from '../core/session';
import { textOf } from '../core/shown';
import { inkOnWhite } from './contrast';
import { Picture } from './Picture';
import { Palette } from './palette';
import { CommonStyles } from './styles';

/**
 * The least an item needs to be shown by its name; whole records can be passed as they are.
 */
interface Named {
  name: string;
}

/** The signed-in user's small round picture. */
export const getProfileAvatar = (size = 34) => (
  <Picture
    folder={UploadPaths.USER_URL}
    file={currentUser()?.photo_url}
    fallback="account"
    size={size}
    style={[CommonStyles.imageContainer, { borderRadius: size / 2 }]}
  />
);

export const renderButtonText = (item: Named): string => item.name;
/**
 * Trimming drops the blank that is left when either part is empty: an empty symbol with "Euro"
 * gives "Euro", not " Euro".
 */
export const renderCurrencyButtonText = ({ symbol, name }: Pick<Currency, 'symbol' | 'name'>): string =>
  `${textOf(symbol)} ${textOf(name)}`.trim();

/**
 * Marks the selected row by colour and weight.
 */
const row = (text: string, selected: boolean) => (
  <Text style={[CommonStyles.text, styles.text, selected && styles.selected]}>{text}</Text>
);

export const renderDropdownRow = (item: Named, _position: number, selected: boolean) => row(item.name, selected);

/**
 * Uses the same text as the closed field, so a currency reads alike before and after it is chosen.
 */
export const renderCurrencyDropdownRow = (
  currency: Pick<Currency, 'symbol' | 'name'>,
  _position: number,
  selected: boolean,
) => row(renderCurrencyButtonText(currency), selected);

/**
 * Needs `photo_url` besides the name, so lists that come without pictures must have it added
 * first. The selected company is marked by the bold text style alone, without the colour of the
 * other rows.
 */
export const renderCompanyDropdownRow = (
  company: Named & Pick<Company, 'photo_url'>,
  _position: number,
  selected: boolean,
) => (
  <View style={[CommonStyles.row, styles.company]}>
    <Picture
      folder={UploadPaths.COMPANY_URL}
      file={company.photo_url}
      fallback="store"
      size={34}
      style={CommonStyles.imageContainer}
    />
    <Text style={[CommonStyles.text, styles.text, selected && CommonStyles.textBold]}>{company.name}</Text>
  </View>
);

/**
 * `flex: 1` lets the text fill the row beside the picture and wrap there.
 */
const styles = StyleSheet.create({
  text: { flex: 1 },
  selected: { color: inkOnWhite(Palette.primary), fontWeight: '600' },
  company: { flex: 1, gap: 12 },
});
