/*
 * Shows how far each mechanic of a job is and lets the user change his state and worked time.
 * WorkStatus loads the rows and owns every change; the cards read those observable rows and hand
 * touches back to it. The two kinds of change travel differently: a state is sent at once through
 * Touches, while typed hours and minutes wait in WorkStatus until the user leaves. Both ways out,
 * the header and the back button, therefore run the same function.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { ServiceItemMechanicStatus } from '../../api/workshop/records';
import type { SceneInputs } from '../../core/scenes';
import { useBackButton } from '../../platform/backButton';
import { Avatar } from '../../ui/Avatar';
import { EmptyState } from '../../ui/EmptyState';
import { Field } from '../../ui/Field';
import { HeaderBar } from '../../ui/HeaderBar';
import { KeyboardRoom } from '../../ui/KeyboardRoom';
import { Loaded } from '../../ui/Loaded';
import { Ink } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { StateLine } from './StateLine';
import { stateOf } from './state';
import { isIn, WorkStatus } from './WorkStatus';

export default function ServiceStatusScreen({ service_item, order }: SceneInputs['serviceStatus']) {
  // Kept for the whole mount, since it holds the times that are typed and not stored yet.
  const [work] = useState(() => new WorkStatus(service_item, order));
  const { bottom } = useSafeAreaInsets();
  useEffect(() => void work.mechanics.start(), [work]);
  // Answers true at once, though the screen may stay: with typed times pending, WorkStatus saves
  // them first and goes back only if saveAndLeave agrees.
  const back = () => {
    void work.back();
    return true;
  };
  useBackButton(back);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={service_item.name} onBack={back} twoLines />
      <Loaded of={work.mechanics}>
        {(mechanics) => (
          <KeyboardRoom style={CommonStyles.fill}>
            <ScrollView
              keyboardShouldPersistTaps="handled"
              contentContainerStyle={[styles.page, { paddingBottom: 16 + bottom }]}
            >
              {mechanics.length === 0 && <EmptyState icon="account-off" text="No hay mecánicos que mostrar" />}
              {mechanics.map((mechanic) => (
                <Card key={mechanic.repair_order_mechanic_id} mechanic={mechanic} work={work} />
              ))}
            </ScrollView>
          </KeyboardRoom>
        )}
      </Loaded>
    </View>
  );
}

/**
 * The toggles of a card stand in this order.
 */
const STATES = [Is.STATUS_PENDING, Is.STATUS_WORKING, Is.STATUS_FINALIZED];

interface CardProps {
  /**
   * Must be the very row of work.mechanics: WorkStatus writes into it and keeps typed times by
   * object, so a copy would lose touch with what is shown.
   */
  mechanic: ServiceItemMechanicStatus;
  work: WorkStatus;
}

/**
 * A press asks for that state whatever the toggle would turn to, and setStatus deselects the
 * others. All three toggles are disabled while the request of this mechanic runs, and the other
 * cards stay free. The duration comes from the back end and is not worked out from the two fields.
 */
const Card = observer(function Card({ mechanic, work }: CardProps) {
  const { name, photo_url, duration } = mechanic;
  return (
    <View role="group" aria-label={name} style={[CommonStyles.card, styles.card]}>
      <View style={styles.head}>
        <Avatar folder="" file={photo_url} name={name} size={48} round />
        <Text style={[CommonStyles.textBold, CommonStyles.fill]}>{name}</Text>
      </View>
      <View style={styles.states}>
        {STATES.map((status_id) => (
          <ToggleRow key={status_id} style={styles.state}>
            <Toggle
              label={stateOf(status_id).word}
              value={isIn(mechanic, status_id)}
              disabled={work.touches.isBusy(mechanic)}
              onChange={() => void work.setStatus(mechanic, status_id)}
            />
            <StateLine state={stateOf(status_id)} />
          </ToggleRow>
        ))}
      </View>
      <View style={styles.times}>
        <Time label="Horas" part="hours" mechanic={mechanic} work={work} />
        <Time label="Minutos" part="minutes" mechanic={mechanic} work={work} />
        <View style={styles.duration}>
          <Text style={styles.label}>Duración</Text>
          <Text style={CommonStyles.textBold}>{duration || '-- --:--:--'}</Text>
        </View>
      </View>
    </View>
  );
});

const Time = observer(function Time({
  label,
  part,
  mechanic,
  work,
}: CardProps & { label: string; part: 'hours' | 'minutes' }) {
  // A number is a time that was understood, a string is text that was not. Zero shows as an empty
  // field, so the placeholder is seen. Typing 75 as minutes gives 59, while "0,5" stays as typed
  // with the error below, and WorkStatus does not store this mechanic's times until it is
  // corrected.
  const time = mechanic[part];
  return (
    <View style={styles.time}>
      <Field
        label={label}
        placeholder={label}
        inputMode="numeric"
        selectTextOnFocus
        value={time ? String(time) : ''}
        error={typeof time === 'string' && 'Sin decimales'}
        onChangeText={(text) => work.setTime(mechanic, part, text)}
      />
    </View>
  );
});

/**
 * Each state asks for 180, so two need 180 + 16 + 180 = 376 in a line; with less room they wrap
 * and grow to the full width.
 */
const styles = StyleSheet.create({
  page: { flexGrow: 1, padding: 8, gap: 10 },
  card: { padding: 12, gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  states: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
  state: { flexDirection: 'row', alignItems: 'center', gap: 10, flexGrow: 1, flexBasis: 180 },
  times: { flexDirection: 'row', gap: 12 },
  time: { flex: 1, maxWidth: 160 },
  duration: { flex: 1, gap: 14 },
  label: { fontSize: 15, fontWeight: '600', color: Ink.soft },
});
