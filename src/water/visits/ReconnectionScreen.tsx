/*
 * Hands the fields of an order to VisitScreen as work of the kind "reconnection".
 */
import type { TradeInputs } from '../../core/inputsOfTrades';
import { VisitScreen } from './VisitScreen';

const ReconnectionScreen = (order: TradeInputs['reconnection']) => (
  <VisitScreen kind="reconnection" title="Reconexión" {...order} />
);

export default ReconnectionScreen;
