/*
 * Lays out a searchable list of one company's documents, with the rows, filters and texts supplied
 * by the screen that uses it. Two filters are in play: list.filter is the one the rows were asked
 * for, and draft is what the panel holds until the search is run. Opening the panel copies the
 * first into the second, and searching hands the draft back to the list. The company bar skips the
 * draft and changes the list at once.
 */
import { observer } from 'mobx-react-lite';
import { type ReactElement, type ReactNode, useEffect } from 'react';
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
import type { DocumentList, Question } from './DocumentList';

/** These screens have taken the place of home. */
export const leave = (): true => {
  // Replacing leaves no entry of this screen to come back to. The header's arrow and the device's
  // back button share this function; true is how React Native's back handling is told that the
  // press was dealt with.
  router.replace('home');
  return true;
};

/**
 * Row and Filter stay open for each caller thanks to the cast that follows the component.
 */
interface Props<Row, Filter extends Question> {
  documents: DocumentList<Row, Filter>;
  title: string;
  /** Placeholder of the text to search for. */
  placeholder: string;
  /** What else the rows were chosen by, beside the dates and the text. */
  chosen: readonly (string | false | undefined)[];
  /**
   * Replaces the direct change of company, for a screen that has more to do at that moment.
   */
  onCompany?: (index: number) => void;
  /**
   * Takes the place of documents.search for both the panel's button and the keyboard's search key.
   * It has to call that itself if the panel is to close and the draft to count.
   */
  onSearch?: () => void;
  /**
   * Must be different for each row of the list.
   */
  keyOf: (row: Row) => string | number;
  renderRow: (row: Row) => ReactNode;
  icon: IconName;
  empty: string;
  /** Between the filters and the rows. */
  bar?: ReactNode;
  /** Scrolls away with the rows. */
  header?: ReactElement;
  /** Stays below the rows. */
  footer?: ReactNode;
  /** The panel's own fields. */
  fields: ReactNode;
  /** Dialogs over the screen. */
  children?: ReactNode;
}

/** Documents of a company: the rows, what they were chosen by, and the panel to choose others. */
export const DocumentListScreen = observer(function DocumentListScreen<Row, Filter extends Question>(
  props: Props<Row, Filter>,
) {
  // The header is passed on only when there are rows. The footer also disappears while the list is
  // changing, so it never stands below rows that are being replaced.
  const { documents, title, header, footer, bar } = props;
  const { list, draft } = documents;
  const { onSearch = () => void documents.search() } = props;
  // Only the index is handed over, not a whole filter. The cast is needed because TypeScript can't
  // tell that such an object fits every possible Filter.
  const { onCompany = (company_index) => void list.choose({ company_index } as Partial<Filter>) } = props;
  // The void keeps the effect from returning the promise, which React would take for a cleanup
  // function.
  useEffect(() => void list.start(), [list]);
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={title} onBack={leave} twoLines>
        <HeaderButton label="Buscar" icon="magnify" onPress={documents.openSearch} />
      </HeaderBar>
      <CompanyBar index={list.filter.company_index} onSelect={onCompany} />
      <Chosen filter={list.filter} more={props.chosen} onPress={documents.openSearch} />
      {bar}
      <ListView
        list={list}
        keyOf={props.keyOf}
        renderRow={props.renderRow}
        icon={props.icon}
        empty={props.empty}
        header={list.rows?.length ? header : undefined}
      />
      {!!list.rows?.length && !list.changing && footer}
      <FilterPanel visible={documents.searching} onClose={documents.closeSearch} onSearch={onSearch}>
        <Field
          label="Buscar"
          icon="magnify"
          placeholder={props.placeholder}
          autoCorrect={false}
          returnKeyType="search"
          value={draft.search}
          onChangeText={(search) => documents.edit({ search } as Partial<Filter>)}
          onSubmitEditing={onSearch}
        />
        {props.fields}
        <DateRange
          from={draft.start_date}
          to={draft.end_date}
          onChange={(start_date, end_date) => documents.edit({ start_date, end_date } as Partial<Filter>)}
        />
      </FilterPanel>
      {props.children}
    </View>
  );
}) as <Row, Filter extends Question>(props: Props<Row, Filter>) => ReactElement;

interface ChosenProps {
  /**
   * The filter in force, not the draft: typing in the panel leaves this text as it is.
   */
  filter: Question;
  more: readonly (string | false | undefined)[];
  onPress: () => void;
}

function Chosen({ filter, more, onPress }: ChosenProps) {
  // Empty parts drop out before joining, so no separator is left hanging. With more as
  // ["Pendiente", false] and "abc" searched for, it reads: Pendiente · from – to · "abc". With no
  // search text it ends at the dates.
  const text = [
    ...more,
    `${dateFormat(filter.start_date)} – ${dateFormat(filter.end_date)}`,
    filter.search && `"${filter.search}"`,
  ]
    .filter(Boolean)
    .join(' · ');
  // The whole strip opens the panel. What is seen is cut after two lines, but the accessibility
  // label carries the full text.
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
