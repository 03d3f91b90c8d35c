import { asList, asRecord } from '../api/answers';
import { InstallationOrderApi, type InstallationPlan, type StoredInstallation } from '../api/installation';
import { serviceAddress } from '../core/installation';
import { Load } from '../core/Load';
import { currentUser } from '../core/session';

export const orderService = () => InstallationOrderApi(serviceAddress('INSTALLATION_SERVICE'));

export const PAGE = 50;

/** What is sold to customers. Once they came, the forms to follow have them on a roof without a signal too. */
export const plans = new Load(async () => asList<InstallationPlan>(await orderService().getPlanes('', 0, PAGE)));

/** The service knows people by their names alone. */
export const technician = (): string => (currentUser()?.name ?? '').trim();

export async function fetchOrder(id: number): Promise<StoredInstallation> {
  const stored = asRecord<StoredInstallation>(await orderService().getOrder(id), 'order', 'path');
  asRecord<StoredInstallation['order']>(stored.order, 'id');
  return stored;
}
