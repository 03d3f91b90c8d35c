import { makeAutoObservable } from 'mobx';
import type { HistoryItem, HistorySection } from '../../api/medical';
import { ask } from '../../platform/dialogs';

interface Words {
  placeholder: string;
  missing: string;
  /** As the question about one of them names them all. */
  all: string;
  into: string;
  empty: string;
}

/** The sections that are lists of texts, by their place in the history; all others are questions. */
export const WORDS: Record<number, Words> = {
  1: {
    placeholder: 'Alergia',
    missing: '¡Debe de escribir una alergia!',
    all: 'las alegias',
    into: 'a las alergias',
    empty: '¡No hay alergias registrados!',
  },
  5: {
    placeholder: 'Medicamento',
    missing: '¡Debe de escribir un medicamento!',
    all: 'los medicamentos',
    into: 'a los medicamentos',
    empty: '¡No hay medicamentos registrados!',
  },
};

/** The patient's allergies, or the medicines taken. */
export class WrittenList {
  typed = '';
  error = false;

  constructor(
    private readonly section: HistorySection,
    readonly words: Words,
  ) {
    makeAutoObservable<this, 'section'>(this, { section: false, words: false }, { autoBind: true });
  }

  get texts(): string[] {
    return (this.section.content ?? []) as string[];
  }

  type(text: string): void {
    this.typed = text;
    this.error = false;
  }

  add(): void {
    this.error = !this.typed.trim();
    if (this.error) return;
    this.section.content = [...this.texts, this.typed];
    this.typed = '';
  }

  /** Asks what becomes of a text that was typed and not added. */
  async settle(): Promise<void> {
    const text = this.typed.trim();
    if (text && (await ask(`¿Desea agregar ${text} ${this.words.into}?`, '', 'Agregar', 'No agregar'))) this.add();
    this.type('');
  }

  async remove(position: number): Promise<void> {
    const text = this.texts[position];
    if (await ask(`¿Desea eliminar ${text} de ${this.words.all}?`, '', 'Eliminar')) this.drop(position);
  }

  private drop(position: number): void {
    this.section.content = this.texts.filter((_, other) => other !== position);
  }
}

/** One question to the patient. */
export class Question {
  constructor(private readonly item: HistoryItem) {
    makeAutoObservable<this, 'item'>(this, { item: false }, { autoBind: true });
  }

  yes(): void {
    this.item.is_selected = 1;
  }

  no(): void {
    this.item.is_selected = 0;
    this.item.observation = '';
  }

  write(observation: string): void {
    this.item.observation = observation;
  }
}
