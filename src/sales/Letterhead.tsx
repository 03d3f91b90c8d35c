/*
 * Draws the head of a document from the issuer's picture, name and email, leaving out the email
 * line when it is missing or blank.
 */
import { StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { SaleRow } from '../api/salesHistory';
import { Picture } from '../ui/Picture';
import { Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';

/**
 * Picked from the sale's row, so a whole sale can be spread into the component and the field types
 * follow `SaleRow`.
 */
type Issuer = Pick<SaleRow, 'company_image' | 'company_name' | 'company_email'>;

/** Who issued the document. */
export const Letterhead = ({ company_image, company_name, company_email }: Issuer) => (
  <View style={styles.row}>
    <Picture
      folder={UploadPaths.COMPANY_URL}
      file={company_image}
      fallback="store"
      size={48}
      style={CommonStyles.imageContainer}
    />
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.textBold}>{company_name?.trim()}</Text>
      {!!company_email?.trim() && <Text style={CommonStyles.note}>{company_email.trim()}</Text>}
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    borderBottomWidth: 1,
    borderBottomColor: Palette.divider,
  },
});
