import type { ReactNode } from 'react';

export interface Size {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

export interface Pen {
  color: string;
  width: number;
}

/** A vector picture under the strokes: what it is drawn of, in a room of this size. */
export interface Underlay extends Size {
  shapes: ReactNode;
}

export interface Stroke extends Pen {
  path: string;
  erases: boolean;
  /** The next one is the rest of the same line. */
  goesOn?: boolean;
}

/** All that a picture is made of. */
export interface Sheet {
  size: Size;
  strokes: readonly Stroke[];
  underlay: Underlay | null;
}
