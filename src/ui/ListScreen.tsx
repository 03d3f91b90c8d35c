import { observer } from 'mobx-react-lite';
import { type ReactElement, type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { isSet } from '../api/answers';
import type { Returned } from '../core/scenes';
import { useBackButton } from '../platform/backButton';
import { CompanyBar } from './CompanyBar';
import { HeaderBar, HeaderButton } from './HeaderBar';
import type { IconName } from './Icon';
import { ListView, type ListViewProps } from './ListView';
import { leaveWith } from './leave';
import { useReturned } from './returned';
import { SearchField } from './SearchField';
import { CommonStyles } from './styles';

interface Props<Row, Filter> extends Omit<ListViewProps<Row, Filter>, 'add'> {
  title: string;
  /** What "Agregar" does. False for whoever may not. */
  onAdd?: (() => void) | false;
  addIcon?: IconName;
  /** Buttons in the header, before "Agregar". */
  actions?: ReactNode;
  /** The back end's companies, where they are other ones than those stored at the sign-in. */
  companies?: readonly { id: number; name: string }[];
  /** Where another company is more than another page of rows. */
  onCompany?: (index: number) => void;
  /** The list can be searched; a text says by what. */
  search?: boolean | string;
  /** What the keyboard's search key does, where it is more than asking again. */
  onSearch?: () => void;
  /** Between the search and the rows: tabs, a choice of state, the fields of a new row. */
  bar?: ReactNode;
  /** After a form over the list has saved something; else it is loaded anew, with its company, search and filter. */
  onSaved?: (record: Returned) => void;
  /** What the screen below is told when this one is left. */
  returns?: Returned;
  /** The rows are cards, on the app's ground. */
  cards?: boolean;
  /** Dialogs over the screen. */
  children?: ReactNode;
}

/** A list of records: header, company, search, rows, the way back, and the news of what a form above has saved. */
export const ListScreen = observer(function ListScreen<Row, Filter>({
  title,
  onAdd,
  addIcon = 'plus',
  actions,
  companies,
  onCompany,
  search,
  onSearch,
  bar,
  onSaved,
  returns,
  cards,
  children,
  ...rows
}: Props<Row, Filter>) {
  const { list } = rows;
  const { company_index } = (list.filter ?? {}) as { company_index?: number };
  const selectCompany = (index: number) => void list.choose({ company_index: index } as unknown as Partial<Filter>);
  useEffect(() => void list.start(), [list]);
  useReturned((record) => {
    if ('refresh' in record && isSet(record.refresh)) onSaved ? onSaved(record) : void list.restart();
  });
  const back = leaveWith(returns);
  useBackButton(back);
  return (
    <View style={[CommonStyles.screen, !cards && { backgroundColor: 'white' }]}>
      <HeaderBar title={title} onBack={back} twoLines>
        {actions}
        {/* While another company's rows are on their way, a new one would belong to the old company. */}
        {onAdd && <HeaderButton label="Agregar" icon={addIcon} onPress={onAdd} disabled={list.changing} />}
      </HeaderBar>
      {company_index !== undefined && (
        <CompanyBar index={company_index} companies={companies} onSelect={onCompany ?? selectCompany} />
      )}
      {search && <SearchField list={list} onSubmit={onSearch} placeholder={search === true ? undefined : search} />}
      {bar}
      <ListView {...rows} />
      {children}
    </View>
  );
}) as <Row, Filter>(props: Props<Row, Filter>) => ReactElement;
