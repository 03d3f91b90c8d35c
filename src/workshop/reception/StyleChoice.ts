/*
 * Loads the list of body styles and stores the one picked on the order's vehicle. `shown` starts
 * the load, `select` sends the choice, and `onStored` is called after a successful save with
 * whether the style differs from the former one.
 */
import { makeAutoObservable } from 'mobx';
import { whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import { getStyleAll } from '../../api/workshop/orders';
import type { RepairOrder, VehicleStyle } from '../../api/workshop/records';
import { namedList } from '../../api/workshop/request';
import { change } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { pictureAddress } from '../../core/installation';
import { Load } from '../../core/Load';
import { renewOrder, saveVehicle } from '../order';
import { orStored } from '../orStored';

/** What body the vehicle has. */
export class StyleChoice {
  /**
   * The vehicle's style is read when the load runs, so a later choice doesn't reorder the list.
   * With own style 7, the list 3, 7, 9 becomes 7, 3, 9: the sort is stable, so the others keep
   * their order.
   */
  readonly styles = new Load(async () => {
    const { style_id } = this.order.vehicle;
    const isOwn = ({ id }: VehicleStyle) => whole(id) === whole(style_id);
    // A vehicle that was here before finds its own first.
    return namedList<VehicleStyle>(await getStyleAll()).sort((one, other) => Number(isOwn(other)) - Number(isOwn(one)));
  });

  constructor(
    private readonly order: RepairOrder,
    private readonly onStored: (isOther: boolean) => void = () => undefined,
  ) {
    makeAutoObservable<this, 'order' | 'onStored'>(
      this,
      { styles: false, order: false, onStored: false },
      { autoBind: true },
    );
  }

  shown(): void {
    // Coming back to the page keeps a list already loaded; without a value it is asked for again.
    if (!this.styles.value) void this.styles.start();
  }

  /** The vehicle has the style only once the back end knows it. */
  async select({ id, name, photo_url }: VehicleStyle): Promise<void> {
    const style = {
      style_id: id,
      style_name: name,
      style_photo_url: photo_url ? pictureAddress(UploadPaths.KORVESSA_STYLE, photo_url) : '',
    };
    const { order } = this;
    // Must be worked out before saving: going from style 3 to 5 gives true here, but once the
    // order holds 5 the same comparison gives false.
    const isOther = whole(order.vehicle.style_id) !== whole(id);
    // Refreshes the shared order first, so that the comparison is with what the back end holds and
    // not with the local copy.
    const isStored = async () => {
      await renewOrder(order);
      return whole(order.vehicle.style_id) === whole(id);
    };
    const stored = await change({
      wait: 'Guardando Estilo',
      note: 'Espere por favor...',
      send: () => orStored(() => saveVehicle(order, style), isStored),
    });
    // Only an exact `false` is reported as a failure; any other falsy result ends quietly, without
    // `onStored`.
    if (stored) this.onStored(isOther);
    else if (stored === false) reportFailure(undefined);
  }
}
