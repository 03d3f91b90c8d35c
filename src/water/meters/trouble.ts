import { observable, runInAction } from 'mobx';
import { offerNewStore } from '../../core/deviceStore';
import { reportFailure } from '../../core/failure';
import { isBroken, isFull, isInUse } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import { createTable, METER_TABLES } from './store';

/** Grows when the readings begin anew: what was in memory is no longer on the device. */
export const fresh = observable({ starts: 0 });

/** Tells why the device could not keep or show something. True when it has begun anew and another try may do. */
export async function tellStoreTrouble(error: unknown): Promise<boolean> {
  if (isBroken(error)) {
    if (!(await offerNewStore(METER_TABLES))) return false;
    await createTable();
    runInAction(() => (fresh.starts += 1));
    return true;
  }
  if (isInUse(error)) {
    toast.danger('¡Las lecturas ya están abiertas en otra ventana!', 'Ciérrela e intente nuevamente');
  } else if (isFull(error)) toast.danger('¡No hay espacio en el dispositivo!', 'Libere espacio y continúe');
  else reportFailure(error);
  return false;
}
