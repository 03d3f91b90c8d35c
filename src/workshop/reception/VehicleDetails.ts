import type { RepairOrder } from '../../api/workshop/records';
import type { Page } from './Reception';

export class VehicleDetails implements Page {
  constructor(readonly order: RepairOrder) {}

  shown(): void {}
}
