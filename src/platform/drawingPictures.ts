import { observable, runInAction } from 'mobx';
import type { Sheet } from './sheet';

/** Milliseconds that a phone may take to make one. */
const LIMIT = 8000;

export interface Order {
  id: number;
  sheet: Sheet;
  done: (picture: string) => void;
}

/** Pictures that are being made. */
export const orders = observable.array<Order>([], { deep: false });

let last = 0;

/** The sheet as a PNG with a transparent ground, in base64, whether it is on the screen or not. */
export async function pictureOf(sheet: Sheet): Promise<string> {
  last += 1;
  const id = last;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const made = new Promise<string>((done, fail) => {
    timer = setTimeout(() => fail(new Error('no picture of the drawing')), LIMIT);
    runInAction(() => void orders.push({ id, sheet, done }));
  });
  try {
    return await made;
  } finally {
    clearTimeout(timer);
    runInAction(() => orders.replace(orders.filter((order) => order.id !== id)));
  }
}
