import { makeAutoObservable, runInAction } from 'mobx';
import { asList, whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import { getStyleAll, updatedVehicle } from '../../api/workshop/orders';
import type { RepairOrder, VehicleStyle } from '../../api/workshop/records';
import { change } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { pictureAddress } from '../../core/installation';
import { Load } from '../../core/Load';
import { queueOfOrder } from '../order';

/** What body the vehicle has. */
export class StyleChoice {
  readonly styles = new Load(async () => asList<VehicleStyle>(await getStyleAll()));

  constructor(
    private readonly order: RepairOrder,
    private readonly onStored: () => void = () => undefined,
  ) {
    makeAutoObservable<this, 'order' | 'onStored'>(
      this,
      { styles: false, order: false, onStored: false },
      { autoBind: true },
    );
  }

  shown(): void {
    if (!this.styles.value) void this.styles.start();
  }

  /** The vehicle has the style only once the back end knows it. */
  async select({ id, name, photo_url }: VehicleStyle): Promise<void> {
    const { order } = this;
    const style = {
      style_id: id,
      style_name: name,
      style_photo_url: photo_url ? pictureAddress(UploadPaths.KORVESSA_STYLE, photo_url) : '',
    };
    const stored = await change({
      wait: 'Guardando Estilo',
      send: () =>
        queueOfOrder(order).add(async () => {
          if (whole(await updatedVehicle({ ...order.vehicle, ...style })) !== 1) return false;
          runInAction(() => Object.assign(order.vehicle, style));
          return true;
        }),
    });
    if (stored) this.onStored();
    else if (stored === false) reportFailure(undefined);
  }
}
