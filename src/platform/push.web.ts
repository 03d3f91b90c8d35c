/** Browsers get no pushed messages. */
export const pushToken = async (): Promise<string | undefined> => undefined;

/** A browser looks after its own cache. */
export const clearCache = (): void => undefined;
