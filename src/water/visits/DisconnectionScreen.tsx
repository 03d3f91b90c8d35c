/*
 * Passes the order's fields on to VisitScreen, with its kind and title fixed.
 */
import type { TradeInputs } from '../../core/inputsOfTrades';
import { VisitScreen } from './VisitScreen';

const DisconnectionScreen = (order: TradeInputs['disconnection']) => (
  <VisitScreen kind="disconnection" title="Desconexión" {...order} />
);

export default DisconnectionScreen;
