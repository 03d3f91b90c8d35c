/*
 * Shows the brands of one company by giving the `brands` definition to the shared `Groups` model,
 * which is made once and drawn by `GroupsScreen`.
 */
import { useState } from 'react';
import { whole } from '../api/answers';
import { brands } from './brands';
import { Groups } from './groups/Groups';
import { GroupsScreen } from './groups/GroupsScreen';

interface Inputs {
  /** 1 when another screen opened it for its own company. */
  from: number;
  company_index: number;
}

export default function BrandScreen({ from, company_index }: Inputs) {
  const [groups] = useState(() => new Groups(brands, company_index, whole(from) === 1));
  return <GroupsScreen groups={groups} />;
}
