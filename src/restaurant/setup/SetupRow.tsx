/*
 * Draws one row of a list: picture, name, a note below it and a menu. It keeps no state; the
 * caller supplies the texts and the menu's entries.
 */
import { StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import { Picture } from '../../ui/Picture';
import { Palette } from '../../ui/palette';
import { type MenuChoice, RowMenu } from '../../ui/RowMenu';
import { CommonStyles } from '../../ui/styles';

interface Props {
  name: string;
  note: string;
  /**
   * May be absent or null, for rows without a photo; the table icon is the fallback.
   */
  photo_url?: string | null;
  entries: MenuChoice[];
}

/** A table or a lounge in its list. */
export const SetupRow = ({ name, note, photo_url, entries }: Props) => (
  <View style={styles.row}>
    <Picture
      folder={UploadPaths.TABLE_URL}
      file={photo_url}
      fallback="table-furniture"
      size={52}
      style={CommonStyles.imageContainer}
    />
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.textBold} numberOfLines={2}>
        {name}
      </Text>
      <Text style={CommonStyles.note}>{note}</Text>
    </View>
    <RowMenu title={name} entries={entries} />
  </View>
);

/**
 * The text between picture and menu takes the free width. The height is a minimum, since a name
 * may run over two lines.
 */
const styles = StyleSheet.create({
  row: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 72,
    paddingLeft: 14,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
});
