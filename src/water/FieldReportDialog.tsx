/*
 * Shows a dialog in which somebody writes the note of one FieldReport and adds or removes its
 * photos. The field and the grid change the report itself, and the observer draws the dialog again
 * from it, so no copy of the text or the photos is held here. Sending and closing are left to the
 * caller through action and onClose.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DialogCard } from '../ui/DialogCard';
import { Field } from '../ui/Field';
import { HeaderButton } from '../ui/HeaderBar';
import { Icon } from '../ui/Icon';
import { PhotoGrid } from '../ui/PhotoGrid';
import { Palette } from '../ui/palette';
import type { FieldReport } from './FieldReport';

/**
 * Whatever is not report or error goes on to DialogCard as it is, through the rest of the props.
 */
interface Props {
  report: FieldReport;
  visible: boolean;
  title: string;
  /** Sends it. */
  action: { label: string; onPress: () => void; disabled?: boolean };
  onClose: () => void;
  /** What is wrong with the note. */
  error?: string | false;
}

/** The note and the photos of something in the field, on their way to the back end. */
export const FieldReportDialog = observer(function FieldReportDialog({ report, error, ...frame }: Props) {
  // The report's write and the add and remove of photos are handed on without their object, so
  // they must stay bound to it.
  const { photos, pictures } = report;
  return (
    <DialogCard {...frame} footer={<PhotoBar onAdd={photos.add} />}>
      <Field
        multiline
        numberOfLines={6}
        placeholder="Observaciones"
        value={report.note}
        onChangeText={report.write}
        error={error}
      />
      {pictures.length > 0 && <PhotoGrid photos={pictures} onRemove={photos.remove} />}
    </DialogCard>
  );
});

/**
 * It gets a callback and no report, so it needs no observer.
 */
const PhotoBar = ({ onAdd }: { onAdd: () => void }) => (
  <View style={styles.bar}>
    <Icon name="image-multiple" color="white" />
    <Text style={styles.title}>Fotos</Text>
    <HeaderButton label="Agregar" icon="plus" onPress={onAdd} ink="white" />
  </View>
);

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 16,
    paddingRight: 4,
    backgroundColor: Palette.footer,
  },
  title: { flex: 1, fontSize: 17, fontWeight: 'bold', color: 'white' },
});
