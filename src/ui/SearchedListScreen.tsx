import { observer } from 'mobx-react-lite';
import { type ReactElement, type ReactNode, useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { dateFormat } from '../core/dates';
import type { AnyQuestion, SearchedList } from '../core/SearchedList';
import { useBackButton } from '../platform/backButton';
import { CompanyBar } from './CompanyBar';
import { Field } from './Field';
import { DateRange, FilterPanel } from './FilterPanel';
import { HeaderBar, HeaderButton } from './HeaderBar';
import { Icon, type IconName } from './Icon';
import { ListView } from './ListView';
import { leave } from './leave';
import { Ink, Palette } from './palette';
import { useShape } from './shape';
import { CommonStyles } from './styles';

interface Props<Row, Filter extends AnyQuestion, Answer> {
  searched: SearchedList<Row, Filter, Answer>;
  title: string;
  onCompany?: (index: number) => void;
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
  /** Buttons in the header, before "Buscar". */
  actions?: ReactNode;
  /** Above the filters and the rows; held sideways, beside them. */
  side?: ReactNode;
  /** Between the filters and the rows. */
  bar?: ReactNode;
  /** Scrolls away with the rows. */
  header?: ReactElement;
  /** Stays below the list whenever it has rows. */
  footer?: ReactNode;
  /** The panel's own fields. */
  fields?: ReactNode;
  onRefresh?: () => void;
  /** The row that the list begins at, with others above it, and the day of that row: another one begins anew. */
  start?: { day: string; row: number };
  /** Dialogs over the screen. */
  children?: ReactNode;
}

/** A company's list: what it was asked for in one line, the rows, and the panel to ask for something else. */
export const SearchedListScreen = observer(function SearchedListScreen<Row, Filter extends AnyQuestion, Answer>(
  props: Props<Row, Filter, Answer>,
) {
  const { searched, title, companies, placeholder, side, bar, header, footer } = props;
  const { onCompany = (company_index) => void searched.choose({ company_index } as Partial<Filter>) } = props;
  const { list, draft } = searched;
  const filled = !!list.rows?.length;
  const { low, landscape } = useShape();
  const chosen = <Chosen filter={list.filter} more={props.chosen} onPress={searched.openSearch} />;
  const coming = list.changing || (!list.rows && !list.failed);
  // A phone held sideways has room for the rows when this scrolls away with them.
  const scrolls = low && filled && !list.changing;
  const { today, begin } = searched;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new day begins the list anew
  useEffect(begin, [begin, today]);
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={title} onBack={leave} twoLines>
        {props.actions}
        <HeaderButton label="Buscar" icon="magnify" onPress={searched.openSearch} />
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={onCompany} companies={companies} />
      <View style={[CommonStyles.fill, !!side && landscape && styles.beside]}>
        {side}
        <View style={CommonStyles.fill}>
          {!scrolls && chosen}
          {bar}
          {/* Where it will stand above the rows. */}
          {coming && header}
          <ListView
            key={props.start?.day}
            list={list}
            keyOf={props.keyOf}
            renderRow={props.renderRow}
            icon={props.icon}
            empty={props.empty}
            columns={props.columns}
            onRefresh={props.onRefresh}
            start={props.start?.row}
            many
            header={
              filled ? (
                <>
                  {scrolls && chosen}
                  {header}
                </>
              ) : undefined
            }
            // The last row can be scrolled out from under what the footer puts over the list.
            footer={footer ? <View style={styles.room} /> : undefined}
          />
          {filled && !list.changing && footer}
        </View>
      </View>
      <FilterPanel visible={searched.searching} onClose={searched.closeSearch} onSearch={() => void searched.search()}>
        {placeholder && (
          <Field
            label="Buscar"
            icon="magnify"
            placeholder={placeholder}
            autoCorrect={false}
            returnKeyType="search"
            value={draft.search}
            onChangeText={(search) => searched.set({ search } as Partial<Filter>)}
            onSubmitEditing={() => void searched.search()}
          />
        )}
        {props.fields}
        {draft.start_date !== undefined && draft.end_date !== undefined && (
          <DateRange
            from={draft.start_date}
            to={draft.end_date}
            onChange={(start_date, end_date) => searched.set({ start_date, end_date } as Partial<Filter>)}
          />
        )}
      </FilterPanel>
      {props.children}
    </View>
  );
}) as <Row, Filter extends AnyQuestion, Answer>(props: Props<Row, Filter, Answer>) => ReactElement;

interface ChosenProps {
  filter: AnyQuestion;
  more?: readonly (string | false | undefined)[];
  onPress: () => void;
}

function Chosen({ filter, more = [], onPress }: ChosenProps) {
  const { search, start_date, end_date } = filter;
  const text = [
    ...more,
    // With blanks that don't break: the two days stay in one line.
    start_date && end_date && `${dateFormat(start_date)}\u00A0a\u00A0${dateFormat(end_date)}`,
    search && `"${search}"`,
  ]
    .filter(Boolean)
    .join(' · ');
  if (!text) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Filtros: ${text}`}
      onPress={onPress}
      style={({ pressed }) => [styles.chosen, pressed && CommonStyles.pressed]}
    >
      <Icon name="filter-variant" size={20} color={Ink.soft} />
      <Text style={styles.text} numberOfLines={2}>
        {text}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  beside: { flexDirection: 'row' },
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
  text: { flex: 1, fontSize: 15, color: Ink.soft },
});
