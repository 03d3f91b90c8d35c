/** What the device keeps between two starts, by key. */
export type Stored = Record<string, unknown>;
