import { runInAction } from 'mobx';
import { asRecord, isSet, whole } from '../api/answers';
import { type CompanySetting, indexPos, type PosIndexData } from '../api/pos';
import { getPrintersPos } from '../api/printer';
import type { Company } from '../api/session';
import { reportFailure } from '../core/failure';
import type { SceneReturns } from '../core/scenes';
import { toast, waiting } from '../platform/dialogs';
import type { Restaurant } from '../restaurant/Restaurant';
import type { Sale } from '../sale/Sale';
import type { Catalogue } from './Catalogue';
import type { Payment } from './Payment';
import { PRODUCTS } from './tabs';

/** Hands each part of the sale screen what it needs of the company's data, and again what other screens changed. */
export class CompanyData {
  constructor(
    private readonly sale: Sale,
    private readonly catalogue: Catalogue,
    private readonly restaurant: Restaurant,
    private readonly payment: Payment,
  ) {}

  get company(): Company {
    return this.sale.company;
  }

  private async ask(): Promise<PosIndexData> {
    return asRecord<PosIndexData>(await indexPos(this.company.id, PRODUCTS), 'setting', 'currencies');
  }

  /** The answered function begins with what has come. */
  async load(): Promise<() => void> {
    const data = await this.ask();
    return () => {
      this.take(data);
      this.catalogue.start(data.categories, data.products);
      this.restaurant.lists.setLounges(data.lounges);
      this.restaurant.start(data.printers_command);
    };
  }

  /** The same while somebody works on: his cart, what he has chosen and the items that he looks at stay where they are. */
  async renew(): Promise<void> {
    const [data, showAgain] = await Promise.all([this.ask(), this.catalogue.again()]);
    runInAction(() => {
      this.take(data);
      this.restaurant.order.commands.printers = data.printers_command;
      showAgain();
    });
  }

  private take(data: PosIndexData): void {
    this.sale.setSetting(data.setting);
    this.sale.setPriceLists(data.price_list);
    this.sale.money.load(data.currencies);
    this.sale.exoneration.types = data.exoneration_type;
    this.payment.printer = data.printer;
    this.payment.activities = data.economic_activity;
  }

  /** Answers whether the catalogue is out of date now. */
  update({ setting, ...record }: SceneReturns['pos']): boolean {
    if (isSet(record.refresh_printer)) void this.refreshPrinters();
    const changed = isSet(record.refresh_setting) && !!setting && this.takeSetting(setting);
    return changed || isSet(record.refresh_product) || isSet(record.refresh_category);
  }

  /** Whether the catalogue changes with it: items without stock are left out, or not, by this setting. */
  private takeSetting(setting: CompanySetting): boolean {
    const before = this.sale.setting?.allow_sale_negative_products;
    // The control panel does not get everything that the sale screen was started with.
    this.sale.setSetting({ ...this.sale.setting, ...setting });
    return whole(before) !== whole(setting.allow_sale_negative_products);
  }

  private async refreshPrinters(): Promise<void> {
    try {
      const { printer, printers_command } = asRecord<Pick<PosIndexData, 'printer' | 'printers_command'>>(
        await waiting('Actualizando datos', () => getPrintersPos(this.sale.company.id)),
      );
      runInAction(() => {
        this.payment.printer = printer;
        this.restaurant.order.commands.printers = printers_command;
      });
      toast.success('¡Datos actualiados correctamente!');
    } catch (error) {
      reportFailure(error);
    }
  }
}
