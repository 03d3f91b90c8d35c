/** On a device the app's code never changes while it runs. */
export const renewPage = async (): Promise<boolean> => false;

/** A device keeps files and opens its camera for the app, however that reaches its back end. */
export const isSafePage = true;
