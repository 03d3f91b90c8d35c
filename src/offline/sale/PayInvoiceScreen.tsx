/*
 * Opens the payment of a given sale as a scene, without the sale screen around it. Once StoreGate
 * lets its content through, Paying makes an OfflineSale of its own, charges the inputs on it,
 * shows the payment while there is one, and goes back when it has ended.
 */
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { reportFailure } from '../../core/failure';
import { router } from '../../core/router';
import type { SceneInputs } from '../../core/scenes';
import { useBackButton } from '../../platform/backButton';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { StoreGate } from '../opening/StoreGate';
import { OfflineSale } from './OfflineSale';
import { PaymentPage } from './PaymentWindow';

type Inputs = SceneInputs['payInvoice'];

/** The payment of a sale without a connection as a scene of its own. */
export default function PayInvoiceScreen(given: Inputs) {
  return <StoreGate company_id={given.company.id}>{() => <Paying given={given} />}</StoreGate>;
}

const Paying = observer(function Paying({ given }: { given: Inputs }) {
  // The initializer runs once per mount, so drawing again neither makes a second sale nor changes
  // `charge`, on which the effect depends.
  const [{ offline, charge }] = useState(() => {
    const offline = new OfflineSale(given.company);
    return { offline, charge: () => offline.charge(given) };
  });
  useEffect(() => {
    // Leaving the scene aborts the wait. That rejects the promise of `when`, skips router.back,
    // and ends in the last catch, so a scene that is gone doesn't navigate.
    const end = new AbortController();
    charge()
      .catch(reportFailure)
      // Paid, left, or nothing to be paid, which was told.
      .then(() => when(() => !offline.payment, { signal: end.signal }))
      .then(() => router.back({ refresh: 1 }))
      .catch(() => undefined);
    return () => end.abort();
  }, [offline, charge]);
  // The back button closes the payment, and the wait above then leaves the scene. True tells the
  // platform that the press was dealt with.
  useBackButton(() => {
    offline.payment?.close();
    return true;
  });
  return offline.payment ? <PaymentPage payment={offline.payment} /> : <LoadingSpinner />;
});
