/*
 * Fills a dialog with one catalogue entry: its name, its tax and the categories it belongs to. It
 * keeps no state, so the caller decides both what is shown and when, and has to react to `close`.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { CabysEntry } from '../../api/cabys';
import { DialogCard } from '../DialogCard';
import { Portal } from '../Portal';
import { Ink, Palette } from '../palette';
import { CommonStyles } from '../styles';

interface Props {
  is_visible: boolean;
  /**
   * May be null while the dialog is closed; the card then has no content.
   */
  code: CabysEntry | null;
  close: () => void;
}

/** Shows the whole name of a code and where the catalogue keeps it. */
export const CabysCategoriesModal = ({ is_visible, code, close }: Props) => (
  <Portal>
    <DialogCard visible={is_visible} title="Categorías de Cabys" onClose={close}>
      {code && <Categories code={code} />}
    </DialogCard>
  </Portal>
);

/**
 * A component of its own, so that it can count on an entry being there. The categories keep the
 * order in which the entry lists them, and without any only the heading is left. `branch` is the
 * code of a category, renamed because `code` is already the entry.
 */
const Categories = ({ code }: { code: CabysEntry }) => (
  <>
    <View style={styles.heading}>
      <Text style={CommonStyles.textBold}>{code.name}</Text>
      <Text style={styles.text}>Nombre: {code.name}</Text>
      <Text style={styles.text}>
        IVA: <Text style={styles.bold}>{code.tax}</Text>
      </Text>
    </View>
    {code.cabys_category.map(({ id, name, level, code: branch }) => (
      <View key={id} style={styles.category}>
        <Text style={CommonStyles.text}>{name}</Text>
        <Text style={styles.note}>Nivel: {level}</Text>
        <Text style={styles.note}>Código: {branch}</Text>
      </View>
    ))}
  </>
);

const styles = StyleSheet.create({
  heading: { borderWidth: 1, borderColor: Palette.divider, borderRadius: 10, padding: 12, gap: 4 },
  text: { fontSize: 16, color: Ink.soft },
  bold: { fontWeight: 'bold', color: Palette.primary_text },
  category: { paddingVertical: 10, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: Palette.divider },
  note: { fontSize: 14, color: Ink.faint, marginTop: 2 },
});
