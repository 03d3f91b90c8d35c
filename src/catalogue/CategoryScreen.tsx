/*
 * Shows the categories of one company, the counterpart of the brands screen: the same `Groups`
 * model and `GroupsScreen`, set up with the `categories` definition instead.
 */
import { useState } from 'react';
import { whole } from '../api/answers';
import { categories } from './categories';
import { Groups } from './groups/Groups';
import { GroupsScreen } from './groups/GroupsScreen';

interface Inputs {
  /** 1 when another screen opened it for its own company. */
  from: number;
  company_index: number;
}

export default function CategoryScreen({ from, company_index }: Inputs) {
  const [groups] = useState(() => new Groups(categories, company_index, whole(from) === 1));
  return <GroupsScreen groups={groups} />;
}
