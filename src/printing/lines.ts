import { isSet } from '../api/answers';
import type { PrintTemplate, TemplateFlag } from '../api/printer';
import type { PaperLine } from '../platform/printing/paper';
import { marked } from './columns';

type Marks = Omit<PaperLine, 'text' | 'choices'>;

/** What the company's template shows, each line with the choices that put it there. */
export class Shown {
  constructor(readonly template: PrintTemplate) {}

  has(flag: TemplateFlag): boolean {
    return isSet(this.template[flag]);
  }

  /** Those of the choices that are on. */
  among(...flags: TemplateFlag[]): TemplateFlag[] {
    return flags.filter((flag) => this.has(flag));
  }

  /** Nothing while the choice is off. */
  lines(flag: TemplateFlag, layOut: () => string[], marks?: Marks): PaperLine[] {
    return this.has(flag) ? withChoices([flag], layOut(), marks) : [];
  }
}

/** A text that is still empty has its line too, so that its place can be seen. */
export function withChoices(choices: readonly TemplateFlag[], texts: string[], marks?: Marks): PaperLine[] {
  const [first, ...others] = marked(texts.length > 0 ? texts : [''], marks);
  return [choices.length > 0 ? { ...first, choices: choices.map((name) => ({ name })) } : first, ...others];
}
