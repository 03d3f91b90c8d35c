import { asList, asRecord, isMissing } from '../api/answers';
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

function orderIn(answer: unknown): StoredInstallation {
  const stored = asRecord<StoredInstallation>(answer, 'order', 'path');
  asRecord<StoredInstallation['order']>(stored.order, 'id');
  return stored;
}

export const fetchOrder = async (id: number): Promise<StoredInstallation> => orderIn(await orderService().getOrder(id));

/** Nothing when somebody has deleted it. */
export async function findOrder(id: number): Promise<StoredInstallation | undefined> {
  const answer: unknown = await orderService().getOrder(id);
  return isMissing(answer) ? undefined : orderIn(answer);
}
