/*
 * Opens a dialog that lists the stored companies and hands the one tapped to a choice object. That
 * object owns the state: its `asking` flag shows the dialog, and its `choose` and `cancel` take
 * the outcome. Nothing here closes the dialog, which stays until `asking` turns false.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import type { Company } from '../api/session';
import type { CompanyChoice } from '../core/CompanyChoice';
import { storedCompanies } from '../core/session';
import { DialogCard } from './DialogCard';
import { Icon } from './Icon';
import { Picture } from './Picture';
import { Ink, Palette } from './palette';
import { spoken } from './spoken';
import { CommonStyles, notSelectable } from './styles';

/** Put it last in the screen that asks. */
export const CompanyChooser = observer(function CompanyChooser({ choice }: { choice: CompanyChoice }) {
  // `asking` is read during the observed render, so a change to it, if observable, is enough to
  // show or hide the dialog. `choose` and `cancel` are passed as bare functions and must work
  // without being called on `choice`.
  return (
    <DialogCard visible={choice.asking} title="Seleccionar compañía" onClose={choice.cancel}>
      {storedCompanies().map((company) => (
        <CompanyRow key={company.id} company={company} onPress={choice.choose} />
      ))}
    </DialogCard>
  );
});

/**
 * Passes on the whole company, not its position, unlike the dropdowns that select by index. The
 * label read aloud joins name and `ced_juridical`, the two texts that the row shows.
 */
const CompanyRow = ({ company, onPress }: { company: Company; onPress: (company: Company) => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={spoken(company.name, company.ced_juridical)}
    onPress={() => onPress(company)}
    style={({ pressed }) => [styles.row, notSelectable, pressed && CommonStyles.pressed]}
  >
    <Picture
      folder={UploadPaths.COMPANY_URL}
      file={company.photo_url}
      fallback="store"
      size={60}
      style={styles.picture}
    />
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.textBold}>{company.name}</Text>
      <Text style={CommonStyles.note}>{company.ced_juridical}</Text>
    </View>
    <Icon name="chevron-right" color={Ink.faint} />
  </Pressable>
);

/**
 * The picture's radius of 30 is half its size of 60, which makes it a circle; change both
 * together.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 84,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
  picture: { borderRadius: 30, borderWidth: 1, borderColor: 'black', overflow: 'hidden' },
});
