/** Something that the company has chosen to see on its papers, for those who are choosing. A printer doesn't care. */
export interface PaperChoice {
  name: string;
  /** The letter that it stands above; else it is the whole line. */
  at?: number;
}

/** One printed line, already laid out: the text stands exactly as it comes out. */
export interface PaperLine {
  text: string;
  bold?: boolean;
  /** Twice as high, as wide as always. */
  tall?: boolean;
  /** In place of the text: what a square code of dots says, centred. */
  qr?: string;
  choices?: readonly PaperChoice[];
}

export interface Paper {
  /** Characters per line. */
  columns: number;
  /** The roll of 58 mm; else 80 mm. */
  narrow: boolean;
  /** Address of the picture above the first line. */
  logo?: string;
  lines: PaperLine[];
}

export interface PrinterPort {
  kind: 'bluetooth' | 'network';
  /** Bluetooth or IP address. */
  address: string;
}

export interface PrintResult {
  printed: boolean;
  /** What to tell the person when it did not print; else empty. */
  message: string;
}

export interface FoundPrinter {
  name: string;
  address: string;
}

export interface SearchResult {
  printers: FoundPrinter[];
  /** Why nothing, or not everything, could be searched; else empty. */
  message: string;
}
