/*
 * Holds a screen back until an Opening for the company reports 'ready', and draws a waiting screen
 * with the same Opening until then. The gate, the tutorial and the transfer dialog all follow that
 * one object, so a change of its state is enough to switch between them.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { ORDINARY_WINDOW } from '../../core/deviceStore';
import { useBackButton } from '../../platform/backButton';
import { EmptyState } from '../../ui/EmptyState';
import { HeaderBar } from '../../ui/HeaderBar';
import { LoadingOrFailed } from '../../ui/ListView';
import { CommonStyles } from '../../ui/styles';
import { TransferDialog } from '../transfer/TransferDialog';
import { Opening } from './Opening';
import { Tutorial } from './Tutorial';

interface Props {
  company_id: number;
  /**
   * A function rather than finished nodes, so that the content is not built before the store is
   * ready.
   */
  children: () => ReactNode;
}

/** Draws its children as soon as the device has all that they need; the first time it downloads it. */
export const StoreGate = observer(function StoreGate({ company_id, children }: Props) {
  // The initializer runs on the first render only: one Opening, with its first company_id, lasts
  // while the gate is mounted.
  const [opening] = useState(() => new Opening(company_id));
  useEffect(() => void opening.open(), [opening]);
  return opening.state === 'ready' ? children() : <Waiting opening={opening} />;
});

const Waiting = observer(function Waiting({ opening }: { opening: Opening }) {
  // Back does nothing while a transfer runs.
  useBackButton(() => {
    if (!opening.transfer.running) opening.leave();
    return true;
  });
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Facturar sin conexión" onBack={opening.leave} />
      {opening.state === 'private' ? (
        <EmptyState icon="incognito-off" text={ORDINARY_WINDOW} />
      ) : (
        <LoadingOrFailed failed={opening.state === 'failed'} onRetry={() => void opening.open()} />
      )}
      {opening.state === 'tutorial' && <Tutorial opening={opening} />}
      <TransferDialog transfer={opening.transfer} />
    </View>
  );
});
