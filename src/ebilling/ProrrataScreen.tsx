/*
 * Shows the report of a `Prorrata` as a web page under a bar for the company and optional filters.
 * The activities have to be loaded first, since the report's address is made from one of them;
 * until then, and while the company changes, a loading or failed view takes the place of the
 * report. `Report` is keyed by its address, so every change of company, activity or period that
 * gives another address mounts a new page with a fresh state.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBackButton } from '../platform/backButton';
import { WebPage } from '../platform/webPage';
import { CompanyBar } from '../ui/CompanyBar';
import { EmptyState } from '../ui/EmptyState';
import { DateRange } from '../ui/FilterPanel';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { LoadingOrFailed } from '../ui/ListView';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { leave } from '../ui/leave';
import { Palette } from '../ui/palette';
import { SelectField } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';
import { Prorrata } from './Prorrata';

export default observer(function ProrrataScreen() {
  // Made in the initializer, so one object serves the screen through all its renders.
  const [prorrata] = useState(() => new Prorrata());
  const { activities, address } = prorrata;
  useEffect(() => void activities.start(), [activities]);
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Prorrata" onBack={leave}>
        <HeaderButton label="Buscar" icon="magnify" onPress={prorrata.toggleSearch} />
      </HeaderBar>
      <CompanyBar index={activities.filter.company_index} onSelect={(index) => void prorrata.selectCompany(index)} />
      {activities.rows && !activities.changing ? (
        <>
          {prorrata.searching && <Filters prorrata={prorrata} />}
          <View style={styles.report}>
            {address ? (
              <Report key={address} address={address} />
            ) : (
              <EmptyState icon="alert-circle-outline" text={'Error\nLa compañía no tiene actividades económicas'} />
            )}
          </View>
        </>
      ) : (
        <LoadingOrFailed failed={activities.failed} onRetry={() => void activities.start()} />
      )}
    </View>
  );
});

/**
 * With a single activity there is nothing to choose, so only the dates are offered.
 */
const Filters = observer(function Filters({ prorrata }: { prorrata: Prorrata }) {
  const activities = prorrata.activities.rows ?? [];
  return (
    <View style={styles.filters}>
      {activities.length > 1 && (
        <SelectField
          label="Actividad económica"
          items={activities}
          index={prorrata.activity_index}
          onSelect={prorrata.selectActivity}
        />
      )}
      <DateRange from={prorrata.start_date} to={prorrata.end_date} onChange={prorrata.setPeriod} />
    </View>
  );
});

/** After so many milliseconds without an answer nobody waits any more. */
const PATIENCE = 30_000;

/** Each address is a page of its own, with its own wait. */
function Report({ address }: { address: string }) {
  // Starts as waiting; the page's callbacks or the timer end that, and a retry brings it back.
  const [state, setState] = useState<'waiting' | 'loaded' | 'failed'>('waiting');
  useEffect(() => {
    if (state !== 'waiting') return;
    // Runs only while waiting. A page that loads after 10 seconds changes the state, and the
    // cleanup stops the timer before it can report a failure; a retry gets the full 30 seconds
    // again.
    const timer = setTimeout(() => setState('failed'), PATIENCE);
    return () => clearTimeout(timer);
  }, [state]);
  // This takes the web page out of the tree, so a retry mounts a new one that loads from the
  // start. While waiting, by contrast, the page is already mounted beneath the spinner.
  if (state === 'failed') return <LoadingOrFailed failed onRetry={() => setState('waiting')} />;
  return (
    <>
      <WebPage address={address} onLoaded={() => setState('loaded')} onFailed={() => setState('failed')} />
      {state === 'waiting' && (
        <View style={StyleSheet.absoluteFill}>
          <LoadingSpinner />
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  report: { flex: 1, backgroundColor: 'white' },
  filters: {
    padding: 14,
    paddingBottom: 0,
    backgroundColor: 'white',
    borderBottomWidth: 1,
    borderBottomColor: Palette.divider,
  },
});
