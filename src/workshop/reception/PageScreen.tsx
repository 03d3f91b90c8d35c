import { type ComponentType, useEffect, useState } from 'react';
import { View } from 'react-native';
import type { RepairOrder } from '../../api/workshop/records';
import { router } from '../../core/router';
import type { Returned } from '../../core/scenes';
import { useBackButton } from '../../platform/backButton';
import { HeaderBar } from '../../ui/HeaderBar';
import { CommonStyles } from '../../ui/styles';
import { orderTitle } from '../order';
import { saveAndLeave } from '../saveAndLeave';
import { type Page, savePage } from './Reception';
import type { PageProps } from './ReceptionFrame';

interface Props<Own extends Page> {
  order: RepairOrder;
  make: (order: RepairOrder) => Own;
  view: ComponentType<PageProps<Own>>;
  /** What the scene below hears when this one closes. */
  record: Returned;
}

/** One page of the reception as a screen of its own, to correct an order later. The order stays at its step. */
export function PageScreen<Own extends Page>({ order, make, view: PageView, record }: Props<Own>) {
  const [page] = useState(() => make(order));
  useEffect(() => page.shown?.(), [page]);
  const back = () => {
    void saveAndLeave(() => savePage(order, page)).then((leaves) => leaves && router.back(record));
    return true;
  };
  useBackButton(back);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={orderTitle(order)} onBack={back} twoLines />
      <PageView order={order} page={page} />
    </View>
  );
}
