/** A scene that takes nothing from the one that opens it. */
export type None = Record<never, unknown>;
