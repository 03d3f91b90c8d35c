/*
 * Lets the user search a catalogue of economic activities in a dialog and reports the one that is
 * pressed. The search field and the rows work on one PagedList, which fetches page by page for the
 * text typed. The dialog's own scrolling is turned off, leaving that to the list inside.
 * ActivityText is shared with the billing form, so an activity looks the same in both.
 */
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { asList } from '../api/answers';
import { getEconomicActivities } from '../api/electronicBilling';
import type { EconomicActivity } from '../api/pos';
import { PagedList } from '../core/PagedList';
import { DialogCard } from '../ui/DialogCard';
import { ListView } from '../ui/ListView';
import { Ink, Palette } from '../ui/palette';
import { SearchField } from '../ui/SearchField';
import { CommonStyles } from '../ui/styles';

interface Props {
  visible: boolean;
  /**
   * Choosing only reports the activity. The dialog stays until the owner sets visible to false.
   */
  onSelect: (activity: EconomicActivity) => void;
  onClose: () => void;
}

/** Searches the tax authority's catalogue. Put it last in the screen. */
export const EconomicActivityPicker = ({ visible, onSelect, onClose }: Props) => (
  <DialogCard visible={visible} title="Actividad Económica" scrolls={false} onClose={onClose}>
    <Activities onSelect={onSelect} />
  </DialogCard>
);

/**
 * The list belongs to the dialog's content and not to the picker, so its search and pages last
 * only as long as that content stays mounted.
 */
function Activities({ onSelect }: Pick<Props, 'onSelect'>) {
  const [list] = useState(
    () =>
      new PagedList<EconomicActivity>({
        items: 30,
        // The request carries the text and the page but no page size; the 30 above is known to the
        // list alone.
        load: async (search, page) => asList<EconomicActivity>(await getEconomicActivities(search, page)),
      }),
  );
  // Nothing is fetched before this. The void keeps the promise from being returned to React as a
  // cleanup.
  useEffect(() => void list.start(), [list]);
  return (
    <>
      <SearchField list={list} />
      <ListView
        list={list}
        columns={1}
        keyOf={({ id }) => id}
        icon="magnify"
        empty="No hay resultados"
        renderRow={(activity) => (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={activity.name}
            onPress={() => onSelect(activity)}
            style={({ pressed }) => [styles.row, pressed && CommonStyles.pressed]}
          >
            <ActivityText activity={activity} />
          </Pressable>
        )}
      />
    </>
  );
}

/**
 * Without an activity both labels remain, with nothing after them. The billing form relies on this
 * while no main activity has been chosen.
 */
export const ActivityText = ({ activity }: { activity: EconomicActivity | undefined }) => (
  <>
    <Text style={styles.text}>
      Código: <Text style={styles.value}>{activity?.code}</Text>
    </Text>
    <Text style={styles.text}>
      Actividad: <Text style={styles.value}>{activity?.name}</Text>
    </Text>
  </>
);

const styles = StyleSheet.create({
  row: {
    minHeight: 56,
    justifyContent: 'center',
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  text: { fontSize: 15, color: Ink.faint },
  value: { color: 'black' },
});
