import { makeAutoObservable, observableRef } from 'mobx';
import { decimal, isSet } from '../../api/answers';
import type { Modifier, ModifierOption } from '../../api/pos';
import { isAmount, numericValue } from '../../core/typed';
import { setOptionQuantity, toggleOption } from '../../sale/modifiers';

interface Typing {
  groupId: number;
  optionId: number;
  text: string;
}

/** The add-ons of a dish while they are being chosen. */
export class AddOnChoice {
  /** A typed quantity counts once its field is left: "12" begins with a "1", which would untick the option. */
  typing: Typing | null = null;

  constructor(public groups: Modifier[]) {
    makeAutoObservable(this, { groups: observableRef, typing: observableRef }, { autoBind: true });
  }

  /** The groups with what is being typed. */
  get chosen(): Modifier[] {
    if (!this.typing) return this.groups;
    const { groupId, optionId, text } = this.typing;
    return setOptionQuantity(this.groups, groupId, optionId, text);
  }

  textOf(groupId: number, option: ModifierOption): string {
    const own = this.typing?.groupId === groupId && this.typing.optionId === option.id;
    return own && this.typing ? this.typing.text : String(option.quantity);
  }

  /** The field takes nothing but a number: the kitchen and the back end get it as it was typed. */
  type(groupId: number, optionId: number, text: string): void {
    if (text === '' || isAmount(numericValue(text))) this.typing = { groupId, optionId, text };
  }

  endTyping(): void {
    this.groups = this.chosen;
    this.typing = null;
  }

  toggle(groupId: number, optionId: number): void {
    this.endTyping();
    this.groups = toggleOption(this.groups, groupId, optionId);
  }

  /** One more or one less of a chosen option; from 1 down it is no longer chosen. */
  step(groupId: number, optionId: number, by: 1 | -1): void {
    this.endTyping();
    const group = this.groups.find(({ id }) => id === groupId);
    const option = group?.options.find(({ id }) => id === optionId);
    if (!option || !isSet(option.apply)) return;
    this.groups = setOptionQuantity(this.groups, groupId, optionId, decimal(option.quantity) + by);
  }
}
