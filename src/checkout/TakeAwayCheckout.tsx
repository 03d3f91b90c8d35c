/*
 * Bridges the gap between a created order and its checkout. While the order loads, an overlay
 * shows a spinner, or a retry button if that failed; once TakeAway has a checkout, the overlay
 * gives way to the checkout modal. A null request hides both.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo } from 'react';
import { View } from 'react-native';
import { EmptyState } from '../ui/EmptyState';
import { HeaderBar } from '../ui/HeaderBar';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { Overlay } from '../ui/Overlay';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { CheckoutModal } from './CheckoutModal';
import { TakeAway, type TakeAwayRequest } from './TakeAway';

interface Props {
  /** The order to bill; null closes its checkout. */
  request: TakeAwayRequest | null;
}

/** The checkout of a take-away order that was just created. Put it last in the screen that opens it. */
export const TakeAwayCheckout = observer(function TakeAwayCheckout({ request }: Props) {
  // Tied to the identity of the request: a caller that builds a new object on a render loads the
  // order again and loses what was chosen in the checkout.
  const takeAway = useMemo(() => request && new TakeAway(request), [request]);
  // An effect may return nothing but a cleanup function, so void drops the promise.
  useEffect(() => void takeAway?.load(), [takeAway]);
  const { width } = useShape();
  const checkout = takeAway?.checkout ?? null;
  return (
    <>
      <Overlay visible={request !== null && !checkout} side="right" onClose={request?.close}>
        <View style={[CommonStyles.screen, { width }]}>
          <HeaderBar title="Facturación" onBack={request?.close} />
          {takeAway?.failed ? (
            <EmptyState icon="cloud-off-outline" text="No se pudo cargar la orden" onRetry={takeAway.load} />
          ) : (
            <LoadingSpinner />
          )}
        </View>
      </Overlay>
      <CheckoutModal request={checkout} />
    </>
  );
});
