import { asRecord, whole } from '../api/answers';
import { setUpdate } from '../api/session';
import { appVersion, isIOS } from '../platform/device';
import { tell } from '../platform/dialogs';
import { currentEdition } from './editions';
import { serviceAddress } from './installation';
import { getUpdate } from './links';

/** What the version service says of this version: 1 it may be used, 0 it must be updated. */
export async function versionState(): Promise<number> {
  const answer = await setUpdate(serviceAddress('GET_UPDATE'), appVersion, currentEdition().slug, isIOS ? 2 : 1);
  return whole(asRecord<{ is_active?: unknown }>(answer, 'is_active').is_active);
}

/** Leads to the store. */
export async function demandUpdate(): Promise<void> {
  await tell('¡Se requiere una actualizacion!', 'Hay una nueva version disponible para actualizar', 'Actualizar');
  await getUpdate();
}
