export interface Point {
  x: number;
  y: number;
}

/** How a picture is looked at: so many times as large, and moved from the middle of its frame. */
export interface Zoom extends Point {
  scale: number;
}

export const WHOLE: Zoom = { scale: 1, x: 0, y: 0 };

const LARGEST = 6;

const within = (value: number, limit: number): number => Math.min(limit, Math.max(-limit, value));

/** Moved, but never so far that the frame shows less of the picture than it could. */
export function moved({ scale, x, y }: Zoom, by: Point, frame: { width: number; height: number }): Zoom {
  const room = (scale - 1) / 2;
  return { scale, x: within(x + by.x, room * frame.width), y: within(y + by.y, room * frame.height) };
}

/** Larger or smaller, while the point under the fingers stays there; it counts from the middle of the frame. */
export function scaled(zoom: Zoom, factor: number, at: Point, frame: { width: number; height: number }): Zoom {
  const scale = Math.min(LARGEST, Math.max(1, zoom.scale * factor));
  const pull = 1 - scale / zoom.scale;
  return moved({ ...zoom, scale }, { x: (at.x - zoom.x) * pull, y: (at.y - zoom.y) * pull }, frame);
}
