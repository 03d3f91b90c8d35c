/*
 * Shows a header whose button leads to `addPurchase`, and a company bar whose choice is kept in
 * local state.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { router } from '../core/router';
import { useBackButton } from '../platform/backButton';
import { CompanyBar } from '../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { leave } from '../ui/leave';
import { CommonStyles } from '../ui/styles';

/** The way to a new purchase; there is no list of them yet. */
export default function PurchaseScreen() {
  const [company_index, setCompany] = useState(0);
  // The device's back button and the header's arrow share one handler, so both ways out act alike.
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, { backgroundColor: 'white' }]}>
      <HeaderBar title="Compras" onBack={leave}>
        <HeaderButton label="Agregar" icon="plus" onPress={() => router.replace('addPurchase')} />
      </HeaderBar>
      <CompanyBar index={company_index} onSelect={setCompany} />
    </View>
  );
}
