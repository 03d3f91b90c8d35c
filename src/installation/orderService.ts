import { asRecord } from '../api/answers';
import { InstallationOrderApi, type StoredInstallation } from '../api/installation';
import { serviceAddress } from '../core/installation';
import { currentUser } from '../core/session';

export const orderService = () => InstallationOrderApi(serviceAddress('INSTALLATION_SERVICE'));

/** The service knows people by their names alone. */
export const technician = (): string => (currentUser()?.name ?? '').trim();

export async function fetchOrder(id: number): Promise<StoredInstallation> {
  const stored = asRecord<StoredInstallation>(await orderService().getOrder(id), 'order', 'path');
  asRecord<StoredInstallation['order']>(stored.order, 'id');
  return stored;
}
