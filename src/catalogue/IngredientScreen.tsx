/*
 * Draws an empty page with a header, and an equally empty panel that slides over it from the
 * right; whether the panel is open is its one piece of state.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { router } from '../core/router';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { Overlay } from '../ui/Overlay';
import { Orientation, useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';

/** A frame for what a kitchen keeps: nothing is shown in it yet, and nothing leads here. */
export default function IngredientScreen() {
  const [adding, setAdding] = useState(false);
  const { width, landscape } = useShape();
  // The part of the width that the panel takes: 0.5 on a tablet in landscape, 0.7 on a tablet in
  // portrait or a phone in landscape, and all of it on a phone in portrait. A tablet 1000 wide
  // gives a panel of 500.
  const share = Orientation.isTablet() ? (landscape ? 0.5 : 0.7) : landscape ? 0.7 : 1;
  return (
    <View style={[CommonStyles.screen, { backgroundColor: 'white' }]}>
      <HeaderBar title="Ingredientes" onBack={() => router.back()}>
        <HeaderButton label="Agregar" icon="plus" onPress={() => setAdding(true)} />
      </HeaderBar>
      <Overlay visible={adding} side="right" closesOutside onClose={() => setAdding(false)}>
        <View style={{ width: width * share, height: '100%', backgroundColor: 'white' }}>
          <HeaderBar title="Ingredientes" onBack={() => setAdding(false)} />
        </View>
      </Overlay>
    </View>
  );
}
