/*
 * Lays out a report around the `Report` it is given: company bar, line of filters, rows, totals
 * and search panel. Two filters are in play: `list.filter` is what the rows were asked for and
 * feeds the bar and the line, while `draft` is what the panel is editing. A change in the panel
 * goes through `report.set` and reaches the rows only once a search is started. Company changes
 * are left to the caller's `onCompany`.
 */
import { observer } from 'mobx-react-lite';
import type { ReactElement, ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { dateFormat } from '../core/dates';
import { router } from '../core/router';
import { useBackButton } from '../platform/backButton';
import { CompanyBar } from '../ui/CompanyBar';
import { Field } from '../ui/Field';
import { DateRange, FilterPanel } from '../ui/FilterPanel';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { Icon, type IconName } from '../ui/Icon';
import { ListView } from '../ui/ListView';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import type { Question, Report } from './Report';

/**
 * The constant `true` follows React Native's convention for back handlers: the press has been
 * dealt with, and the system shouldn't act on it as well.
 */
export const leave = (): true => {
  router.back();
  return true;
};

interface Props<Row, Filter extends Question, Answer> {
  report: Report<Row, Filter, Answer>;
  title: string;
  /**
   * Gets a position in the list of companies, not a company's id.
   */
  onCompany: (index: number) => void;
  companies?: readonly { id: number; name: string }[];
  /** What else the rows were chosen by, beside the dates and the text. */
  chosen?: readonly (string | false | undefined)[];
  /** Placeholder of the text to search for; without one there is none. */
  placeholder?: string;
  keyOf: (row: Row) => string | number;
  renderRow: (row: Row) => ReactNode;
  icon: IconName;
  empty: string;
  columns?: number;
  /** Totals, below the list whenever it has rows. */
  footer?: ReactNode;
  /** The panel's further fields. */
  children?: ReactNode;
}

/** A report: what it was asked for in one line, the rows, the totals, and the panel to ask for something else. */
export const ReportScreen = observer(function ReportScreen<Row, Filter extends Question, Answer>(
  props: Props<Row, Filter, Answer>,
) {
  const { report, title, onCompany, companies, chosen = [], placeholder, footer, children } = props;
  // Both are read inside the observer, so a new filter, new rows or a keystroke in the panel draws
  // the screen again.
  const { list, draft } = report;
  useBackButton(leave);
  // The report's methods can be passed bare as handlers because `Report` binds them. The totals
  // wait until there are rows and no change is under way, so they don't stand under rows that are
  // being replaced. The double negation matters there: a bare length of 0 would be rendered as a
  // text outside `Text`, which React Native doesn't allow.
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={title} onBack={leave}>
        <HeaderButton label="Buscar" icon="magnify" onPress={report.openSearch} />
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={onCompany} companies={companies} />
      <Chosen filter={list.filter} more={chosen} onPress={report.openSearch} />
      <ListView
        list={list}
        keyOf={props.keyOf}
        renderRow={props.renderRow}
        icon={props.icon}
        empty={props.empty}
        columns={props.columns}
        many
        // The last row can be scrolled out from under the tab of the totals.
        footer={footer ? <View style={styles.room} /> : undefined}
      />
      {!!list.rows?.length && !list.changing && footer}
      <FilterPanel visible={report.searching} onClose={report.closeSearch} onSearch={() => void report.search()}>
        {placeholder && (
          <Field
            label="Buscar"
            icon="magnify"
            placeholder={placeholder}
            autoCorrect={false}
            returnKeyType="search"
            value={draft.search}
            onChangeText={(search) => report.set({ search } as Partial<Filter>)}
            onSubmitEditing={() => void report.search()}
          />
        )}
        <DateRange
          from={draft.start_date}
          to={draft.end_date}
          onChange={(start_date, end_date) => report.set({ start_date, end_date } as Partial<Filter>)}
        />
        {children}
      </FilterPanel>
    </View>
  );
}) as <Row, Filter extends Question, Answer>(props: Props<Row, Filter, Answer>) => ReactElement;

interface ChosenProps {
  filter: Question;
  /**
   * Entries may be false or undefined, so that a caller can write `condition && name`.
   */
  more: readonly (string | false | undefined)[];
  onPress: () => void;
}

const Chosen = ({ filter, more, onPress }: ChosenProps) => {
  // Joins what is set, the dates first and the search last in quotes. With "Ventas de Crédito",
  // false and the search "ana" it gives the dates, then · Ventas de Crédito · "ana". An empty
  // search is dropped before the join and leaves no separator behind.
  const text = [
    `${dateFormat(filter.start_date)} – ${dateFormat(filter.end_date)}`,
    ...more.filter(Boolean),
    filter.search && `"${filter.search}"`,
  ]
    .filter(Boolean)
    .join(' · ');
  // The label for screen readers carries the full text, while the visible one is cut after two
  // lines.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Filtros: ${text}`}
      onPress={onPress}
      style={({ pressed }) => [styles.chosen, pressed && CommonStyles.pressed]}
    >
      <Icon name="filter-variant" size={20} color={Ink.soft} />
      <Text style={styles.chosenText} numberOfLines={2}>
        {text}
      </Text>
    </Pressable>
  );
};

/**
 * `room` belongs with the tab in `Totals`, which hangs 32 above its foot and over the end of the
 * list. Whoever changes the height of one should look at the other.
 */
const styles = StyleSheet.create({
  room: { height: 30 },
  chosen: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 44,
    paddingHorizontal: 14,
    paddingVertical: 6,
    backgroundColor: 'white',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  chosenText: { flex: 1, fontSize: 15, color: Ink.soft },
});
