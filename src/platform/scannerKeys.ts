/** A phone or tablet hands the keys of a hand scanner to the field that is being typed in. */
export const useScannerKeys = (
  _onRead: (code: string) => void,
  _listening: () => boolean,
  _onMissed?: () => void,
): void => undefined;
