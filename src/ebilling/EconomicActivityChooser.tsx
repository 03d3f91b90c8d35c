/*
 * Asks in a dialog which economic activity to use, and draws whatever state the given
 * ActivityChoice is in. The dialog is open as long as there is a question. Its body moves from
 * loading, or a failure with a retry, to either a list to choose from or a notice that there are
 * no activities. All state lives in the choice, so the screen that asks only has to render this
 * and hand it over.
 */
import { observer } from 'mobx-react-lite';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Button } from '../ui/Button';
import { DialogCard } from '../ui/DialogCard';
import { fieldStyles, Labelled } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import type { ActivityChoice } from './ActivityChoice';

/** Put it last in the screen that asks. */
export const EconomicActivityChooser = observer(function EconomicActivityChooser({
  choice,
}: {
  choice: ActivityChoice;
}) {
  // The button to apply exists only once there is at least one activity, so nothing can be applied
  // while they load, after a failure or when there are none.
  const { question, activities } = choice;
  return (
    <DialogCard
      visible={question !== null}
      title={question?.title ?? ''}
      onClose={() => choice.close()}
      action={activities?.length ? { label: 'Aplicar', onPress: choice.apply } : undefined}
    >
      {!!question?.about && <Text style={styles.about}>{question.about}</Text>}
      <Activity choice={choice} />
    </DialogCard>
  );
});

const LABEL = 'Actividad económica';

const Activity = observer(function Activity({ choice }: { choice: ActivityChoice }) {
  const { question, activities, index } = choice;
  if (activities?.length) {
    // Handed over without its object, as is choice.apply above, so both must work when called on
    // their own.
    return <SelectField label={LABEL} items={activities} index={index} onSelect={choice.select} />;
  }
  // An empty array is still truthy, so this is the case of activities that have loaded and turned
  // out to be none. Before they load, the value is falsy and falls through to the end.
  if (activities) {
    return (
      <Labelled label={LABEL} error>
        <View style={[fieldStyles.box, styles.none]}>
          <Icon name="alert" color={Ink.stop} />
          <Text style={styles.text}>
            Debe de seleccionar una actividad econónmica en la configuración de factura electrónica
          </Text>
        </View>
      </Labelled>
    );
  }
  // Not loaded yet: a failure offers to start again, anything else counts as loading. That
  // includes having no question, when the dialog is not visible anyway.
  return (
    <Labelled label={LABEL}>
      {question?.activities.failed ? (
        <Button label="Reintentar" icon="reload" kind="outline" onPress={() => void question.activities.start()} />
      ) : (
        <View style={fieldStyles.box}>
          <Text style={[CommonStyles.text, CommonStyles.fill, { color: Ink.faint }]}>Cargando...</Text>
          <ActivityIndicator color={Palette.main} />
        </View>
      )}
    </Labelled>
  );
});

const styles = StyleSheet.create({
  about: { fontSize: 16, marginBottom: 14 },
  none: { backgroundColor: Palette.alert_danger, borderColor: Palette.danger, paddingVertical: 10 },
  text: { flex: 1, fontSize: 16, color: Ink.stop },
});
