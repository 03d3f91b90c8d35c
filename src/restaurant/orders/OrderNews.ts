import { makeAutoObservable, runInAction } from 'mobx';
import { textOf } from '../../core/shown';
import { toast } from '../../platform/dialogs';
import type { LineChange, Outcome } from './OrderLink';

/** Milliseconds that a dish is told of after it has arrived. */
const SHOWN = 3000;
/** The same of what an order didn't get before it was gone. */
const LOST = 8000;

interface Order {
  /** The cart holds it. */
  isOpen: boolean;
  name: string;
  /** Dishes that came so late that a bill made by somebody else may lack them. */
  latest: readonly string[];
}

const mayLack = (latest: readonly string[]): string[] =>
  latest.length > 0 ? [`Si ya se cobró, revise que incluya: ${latest.join(', ')}`] : [];

/** What a waiter hears of the dishes that he brings to orders. */
export class OrderNews {
  /** What has just arrived at the open table. It stands beside the table's name: a toast would hide the buttons there. */
  text = '';
  private end: ReturnType<typeof setTimeout> | undefined;
  /** They fail one right after the other: told by itself, each would push away the one before. */
  private failures: { order: string; text: string }[] = [];

  constructor() {
    makeAutoObservable<this, 'end' | 'failures'>(this, { end: false, failures: false });
  }

  clear(): void {
    this.text = '';
  }

  /** Of a dish that was added or changed, or that could not be taken off. */
  tell({ kind, line }: LineChange, result: Parameters<Outcome>[1], { isOpen, name, latest }: Order): void {
    const adds = kind === 'add';
    const failed = `¡Error al ${adds ? 'agregar' : kind === 'remove' ? 'eliminar' : 'actualizar'} ${textOf(line.name)}!`;
    if (result === 'done') {
      const arrived = `¡${textOf(line.name)} ${adds ? 'agregado' : 'actualizado'}!`;
      if (isOpen) this.show(arrived);
      else toast.success(arrived);
    } else if (result === 'gone') {
      const gone = `La orden${isOpen ? '' : ` de ${name}`} ya se facturó o se eliminó`;
      this.failures.push({ order: name, text: failed });
      setTimeout(() => this.failures.shift(), LOST);
      const own = this.failures.filter(({ order }) => order === name);
      toast.danger(own.map(({ text }) => text).join(' '), [gone, ...mayLack(latest)].join('. '), LOST);
    } else if (isOpen) toast.danger(failed, 'Intente nuevamente');
    else toast.danger(failed, `Era de ${name}: revise esa mesa`, 8000);
  }

  private show(text: string): void {
    this.text = text;
    clearTimeout(this.end);
    this.end = setTimeout(() => runInAction(() => this.clear()), SHOWN);
  }

  /** An order that was opened, or is looked at, is no more. */
  tellGone(latest: readonly string[], name = 'Esta mesa'): void {
    const [dishes] = mayLack(latest);
    if (!dishes) toast.warning('¡Advertencia!', '¡Esta mesa no posee pedidos!');
    else toast.warning(`¡${name} ya no posee pedidos!`, dishes, 8000);
  }
}
