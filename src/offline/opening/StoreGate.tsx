import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useBackButton } from '../../platform/backButton';
import { HeaderBar } from '../../ui/HeaderBar';
import { LoadingOrFailed } from '../../ui/ListView';
import { CommonStyles } from '../../ui/styles';
import { TransferDialog } from '../transfer/TransferDialog';
import { Opening } from './Opening';
import { Tutorial } from './Tutorial';

/** Draws its children as soon as the device has all that they need; the first time it downloads it. */
export const StoreGate = observer(function StoreGate({ children }: { children: () => ReactNode }) {
  const [opening] = useState(() => new Opening());
  useEffect(() => void opening.open(), [opening]);
  return opening.state === 'ready' ? children() : <Waiting opening={opening} />;
});

const Waiting = observer(function Waiting({ opening }: { opening: Opening }) {
  useBackButton(() => {
    if (opening.state !== 'downloading') opening.leave();
    return true;
  });
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Facturar sin conexión" onBack={opening.leave} />
      <LoadingOrFailed failed={opening.state === 'failed'} onRetry={() => void opening.open()} />
      {opening.state === 'tutorial' && <Tutorial opening={opening} />}
      <TransferDialog transfer={opening.transfer} />
    </View>
  );
});
