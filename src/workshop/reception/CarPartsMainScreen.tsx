import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { router } from '../../core/router';
import type { SceneInputs } from '../../core/scenes';
import { useBackButton } from '../../platform/backButton';
import { HeaderBar } from '../../ui/HeaderBar';
import { CommonStyles } from '../../ui/styles';
import { orderTitle } from '../order';
import { saveAndLeave } from '../saveAndLeave';
import { CarParts } from './CarParts';
import { PartsChecklist } from './PartsChecklist';
import { savePage } from './Reception';

/** The parts of a vehicle that was received before, from its order's summary. */
export default function CarPartsMainScreen({ order }: SceneInputs['carPartsMain']) {
  const [page] = useState(() => new CarParts(order));
  useEffect(() => page.shown(), [page]);
  const back = () => {
    void saveAndLeave(() => savePage(order, page)).then(
      (leaves) => leaves && router.back({ refresh: 1, action: Is.ACTION_PART_CAR }),
    );
    return true;
  };
  useBackButton(back);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={orderTitle(order)} onBack={back} twoLines />
      <PartsChecklist page={page} />
    </View>
  );
}
