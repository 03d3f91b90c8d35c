import { makeAutoObservable, observableRef } from 'mobx';

const PEN = 5;

export interface Stroke {
  path: string;
  color: 'black' | 'white';
  width: number;
}

interface Point {
  x: number;
  y: number;
}

export interface Size {
  width: number;
  height: number;
}

type Draw = () => Promise<string | null>;

/**
 * What a person draws with a finger. It outlives the canvas that shows it, so a turn of the device loses nothing;
 * a dialog makes a new one each time it opens.
 */
export class Signature {
  eraser = false;
  strokes: readonly Stroke[] = [];
  /** The stroke under the finger. */
  current: Stroke | null = null;
  /** The room that the strokes are measured on: all that was ever in sight while somebody drew. */
  paper: Size | null = null;
  private last: Point = { x: 0, y: 0 };
  private draw: Draw | null = null;

  constructor(private readonly eraserWidth = 8) {
    makeAutoObservable<this, 'last' | 'draw' | 'eraserWidth'>(
      this,
      {
        strokes: observableRef,
        current: observableRef,
        paper: observableRef,
        last: false,
        draw: false,
        eraserWidth: false,
      },
      { autoBind: true },
    );
  }

  /** Something was written, not only erased. */
  get drawn(): boolean {
    return this.strokes.some(({ color }) => color === 'black');
  }

  toggleEraser(): void {
    this.eraser = !this.eraser;
  }

  undo(): void {
    this.strokes = this.strokes.slice(0, -1);
    if (this.strokes.length === 0) this.paper = null;
  }

  /** An empty canvas, with the pen in hand. */
  clear(): void {
    this.strokes = [];
    this.current = null;
    this.paper = null;
    this.eraser = false;
  }

  /** The drawing as a PNG with a transparent ground, in base64; null without one. Ask while it is on the screen. */
  async export(): Promise<string | null> {
    return this.drawn && this.draw ? this.draw() : null;
  }

  /** The canvas on the screen is the one that can make a picture. */
  attach(draw: Draw): () => void {
    this.draw = draw;
    return () => {
      if (this.draw === draw) this.draw = null;
    };
  }

  begin(point: Point, canvas: Size): void {
    const scale = this.scaleOn(canvas);
    this.paper = { width: canvas.width / scale, height: canvas.height / scale };
    this.last = this.onPaper(point, canvas);
    const { x, y } = this.last;
    const ink = this.eraser
      ? ({ color: 'white', width: this.eraserWidth } as const)
      : ({ color: 'black', width: PEN } as const);
    // The short line makes a dot of a single tap.
    this.current = { ...ink, path: `M${x} ${y}l0.1 0` };
  }

  extend(point: Point, canvas: Size): void {
    if (!this.current) return;
    const { x, y } = this.onPaper(point, canvas);
    const { last } = this;
    // Curves from middle to middle round off the corners between the points that the screen reports.
    const path = `${this.current.path}Q${last.x} ${last.y} ${round((last.x + x) / 2)} ${round((last.y + y) / 2)}`;
    this.current = { ...this.current, path };
    this.last = { x, y };
  }

  end(): void {
    if (!this.current) return;
    const { x, y } = this.last;
    this.strokes = [...this.strokes, { ...this.current, path: `${this.current.path}L${x} ${y}` }];
    this.current = null;
  }

  private scaleOn({ width, height }: Size): number {
    return this.paper ? Math.min(width / this.paper.width, height / this.paper.height) : 1;
  }

  private onPaper({ x, y }: Point, canvas: Size): Point {
    const scale = this.scaleOn(canvas);
    return { x: round(x / scale), y: round(y / scale) };
  }
}

const round = (value: number): number => Math.round(value * 10) / 10;
