/** On a device the app's code never changes while it runs. */
export const renewPage = async (): Promise<boolean> => false;
