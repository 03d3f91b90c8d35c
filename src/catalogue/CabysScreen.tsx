/*
 * Shows the catalogue of codes as a scene of its own and hands one answer back to whoever opened
 * it.
 */
import { useState } from 'react';
import { View } from 'react-native';
import type { CabysItem } from '../api/pos';
import { router } from '../core/router';
import { useBackButton } from '../platform/backButton';
import { CabysCodes } from '../ui/cabys/CabysCodes';
import { once } from '../ui/cabys/CabysSearch';
import { HeaderBar } from '../ui/HeaderBar';
import { CommonStyles } from '../ui/styles';

/** The catalogue as a scene: its answer goes to the scene below, as `cabys`. */
export default function CabysScreen({ cabys = null }: { cabys?: CabysItem | null }) {
  const [back] = useState(() => once((answer) => router.back({ cabys: answer })));
  // The device's back button answers null, meaning nothing was chosen, while the arrow in the
  // header returns the code the scene was opened with.
  useBackButton(() => {
    back(null);
    return true;
  });
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Código cabys" onBack={() => back(cabys)} />
      <CabysCodes cabys={cabys} onSelect={back} />
    </View>
  );
}
