/*
 * Shows the agenda: a bar to choose the company, a calendar, and the list of days with their
 * appointments. One Agenda object holds the state, and this observer redraws when something it has
 * read there changes. Taps on the bar, the calendar and the list go back to that object as calls.
 * While there are no rows, the list's place is taken by the loading or failure notice, whose retry
 * reloads.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { router } from '../../core/router';
import { getPermission } from '../../core/session';
import { useBackButton } from '../../platform/backButton';
import { AgendaDay, NothingOnDay } from '../../ui/AgendaDay';
import { Button } from '../../ui/Button';
import { CompanyBar } from '../../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { LoadingOrFailed } from '../../ui/ListView';
import { LongList } from '../../ui/LongList';
import { leave, leaveWith } from '../../ui/leave';
import { AgendaCalendar } from '../../ui/MonthCalendar';
import { Palette } from '../../ui/palette';
import { useReturned } from '../../ui/returned';
import { useShape } from '../../ui/shape';
import { CommonStyles, shadow } from '../../ui/styles';
import { Agenda, type Row } from './Agenda';
import { ReservationCard } from './ReservationCard';

export default observer(function ReservationScreen({ company_id }: { company_id?: number | null }) {
  // Made once for the life of the screen. The company_id counts at the first render only; a later
  // one would not reach this agenda.
  const [agenda] = useState(() => new Agenda(company_id));
  const { landscape } = useShape();
  // Opened after the first drawing and closed when the screen goes. The close method is handed
  // over without its object, so it has to stay bound to it, as do the others passed on this way.
  useEffect(() => {
    agenda.open();
    return agenda.close;
  }, [agenda]);
  useReturned<'reservation'>(agenda.returned);
  // The scenes an appointment can lead to are asked for once, ahead of the first tap.
  useEffect(() => router.preload('reservationDetail', 'addReservation', 'medicalConsultation'), []);
  useBackButton(leaveWith({ refresh: 1 }));
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Citas" onBack={leave}>
        {getPermission('addreservation') && <HeaderButton label="Agregar" icon="plus" onPress={() => agenda.add()} />}
      </HeaderBar>
      <CompanyBar index={agenda.company_index} onSelect={agenda.selectCompany} />
      <View style={[CommonStyles.fill, landscape && styles.beside]}>
        <AgendaCalendar
          date={agenda.date}
          today={agenda.today}
          last={agenda.lastDay}
          marked={agenda.countOn}
          onSelect={agenda.selectDay}
        />
        <View style={CommonStyles.fill}>
          {agenda.rows ? (
            <Rows rows={agenda.rows} agenda={agenda} />
          ) : (
            <LoadingOrFailed failed={agenda.failed} onRetry={() => void agenda.reload()} />
          )}
          {agenda.news && (
            <Button label="Ver los cambios" icon="refresh" onPress={agenda.showNews} style={styles.news} />
          )}
        </View>
      </View>
    </View>
  );
});

/**
 * A row without an item stands for a day with no appointments. Its key is the day and "undefined",
 * so a day may have only one such row. This is no observer: agenda.top is read whenever the rows
 * are drawn, and a change to it alone redraws nothing here.
 */
const Rows = ({ rows, agenda }: { rows: Row[]; agenda: Agenda }) => {
  // Without this permission an empty day still shows its notice, but pressing it does nothing.
  // With it, the press adds an appointment on that very day.
  const adds = getPermission('addreservation');
  return (
    <LongList
      data={rows}
      start={agenda.top}
      keyExtractor={({ day, item }) => `${day} ${item?.id}`}
      onRefresh={agenda.restart}
      refreshing={false}
      onSight={agenda.see}
      renderItem={({ item: { day, first, item } }) => (
        <AgendaDay day={day} first={first} color={Palette.secondary}>
          {item ? (
            <ReservationCard reservation={item} agenda={agenda} />
          ) : (
            <NothingOnDay
              text="No posee actividades para este día"
              icon="alert-outline"
              onPress={adds ? () => agenda.add(day) : undefined}
            />
          )}
        </AgendaDay>
      )}
    />
  );
};

const styles = StyleSheet.create({
  beside: { flexDirection: 'row' },
  // Over the list, which keeps its place.
  news: { position: 'absolute', bottom: 20, alignSelf: 'center', borderRadius: 24, ...shadow },
});
