import { makeAutoObservable, observableRef } from 'mobx';
import { pictureOf } from './drawingPictures';
import type { Pen, Point, Size, Stroke, Underlay } from './sheet';

interface Tools {
  pen?: Pen;
  /** Width of the eraser. */
  eraser?: number;
}

/**
 * What a person draws with a finger. It outlives the canvas that shows it: a turned device or a closed page loses
 * nothing, and the picture can be made afterwards.
 */
export class Drawing {
  eraser = false;
  strokes: readonly Stroke[] = [];
  /** The stroke under the finger. */
  running: Stroke | null = null;
  underlay: Underlay | null = null;
  /** Without a picture below, the room that the strokes are measured on: all that was in sight while somebody drew. */
  private room: Size | null = null;
  private last: Point = { x: 0, y: 0 };
  private readonly pen: Pen;
  private readonly eraserWidth: number;

  constructor({ pen = { color: 'black', width: 5 }, eraser = 8 }: Tools = {}) {
    this.pen = pen;
    this.eraserWidth = eraser;
    makeAutoObservable<this, 'room' | 'last' | 'pen' | 'eraserWidth'>(
      this,
      {
        strokes: observableRef,
        running: observableRef,
        underlay: observableRef,
        room: observableRef,
        last: false,
        pen: false,
        eraserWidth: false,
      },
      { autoBind: true },
    );
  }

  /** Something was drawn, not only erased. */
  get drawn(): boolean {
    return this.strokes.some(({ erases }) => !erases);
  }

  get paper(): Size | null {
    return this.underlay ?? this.room;
  }

  /** The strokes stay where they are. */
  setUnderlay(underlay: Underlay | null): void {
    this.underlay = underlay;
  }

  toggleEraser(): void {
    this.eraser = !this.eraser;
  }

  undo(): void {
    do this.strokes = this.strokes.slice(0, -1);
    while (this.strokes.at(-1)?.goesOn);
    if (this.strokes.length === 0) this.room = null;
  }

  /** An empty sheet, with the pen in hand. */
  clear(): void {
    this.strokes = [];
    this.running = null;
    this.room = null;
    this.eraser = false;
  }

  /** A PNG with a transparent ground, in base64, of what stands there now; null when nothing was drawn. */
  async export(): Promise<string | null> {
    this.end();
    const { drawn, paper, strokes, underlay } = this;
    return drawn && paper ? pictureOf({ size: paper, strokes, underlay }) : null;
  }

  /** Where the sheet lies on a canvas, and how much larger than itself. */
  placeOn(canvas: Size): Size & { left: number; top: number; scale: number } {
    const { paper, underlay } = this;
    const scale = paper ? Math.min(canvas.width / paper.width, canvas.height / paper.height) : 1;
    const width = underlay ? underlay.width * scale : canvas.width;
    const height = underlay ? underlay.height * scale : canvas.height;
    return { left: (canvas.width - width) / 2, top: (canvas.height - height) / 2, width, height, scale };
  }

  begin(point: Point, canvas: Size): void {
    // A canvas that isn't measured yet would make a sheet without room, and a blank picture.
    if (!(canvas.width > 0 && canvas.height > 0)) return;
    const { scale } = this.placeOn(canvas);
    this.room = { width: canvas.width / scale, height: canvas.height / scale };
    this.last = this.onPaper(point, canvas);
    const { x, y } = this.last;
    const { color, width } = this.eraser ? { color: 'white', width: this.eraserWidth } : this.pen;
    // The short line makes a dot of a single tap.
    this.running = { color, width: round(width / scale), erases: this.eraser, path: `M${x} ${y}l0.1 0` };
  }

  extend(point: Point, canvas: Size): void {
    if (!this.running) {
      this.begin(point, canvas);
      return;
    }
    const { x, y } = this.onPaper(point, canvas);
    const { last } = this;
    // Curves from middle to middle round off the corners between the points that the screen reports.
    const middle = `${round((last.x + x) / 2)} ${round((last.y + y) / 2)}`;
    const path = `${this.running.path}Q${last.x} ${last.y} ${middle}`;
    const full = path.length > LONGEST;
    if (full) this.strokes = [...this.strokes, { ...this.running, path, goesOn: true }];
    this.running = { ...this.running, path: full ? `M${middle}` : path };
    this.last = { x, y };
  }

  end(): void {
    if (!this.running) return;
    const { x, y } = this.last;
    this.strokes = [...this.strokes, { ...this.running, path: `${this.running.path}L${x} ${y}` }];
    this.running = null;
  }

  private onPaper({ x, y }: Point, canvas: Size): Point {
    const { left, top, scale } = this.placeOn(canvas);
    return { x: round((x - left) / scale), y: round((y - top) / scale) };
  }
}

/** Letters of a path. A longer line is drawn as several, because its last one is drawn anew at every step. */
const LONGEST = 2000;

const round = (value: number): number => Math.round(value * 10) / 10;
