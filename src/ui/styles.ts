import { PixelRatio, Platform, StyleSheet } from 'react-native';
import { inkOnWhite } from './contrast';
import { Ink, Palette } from './palette';

export const shadow = { boxShadow: '0 1px 5px rgba(0, 0, 0, 0.22)' } as const;

/** For an input whose frame shows that it is being typed in; browsers would draw a second one. */
export const noOutline = Platform.OS === 'web' ? ({ outlineStyle: 'none' } as object) : undefined;

/** For what only catches taps: in a browser a double tap on it would select the text of the page below. */
export const notSelectable = Platform.OS === 'web' ? ({ userSelect: 'none' } as object) : undefined;

/**
 * Size of bold letters in which an amount fits the room: cut off, it would read as a smaller one. The phone draws
 * every size larger for people who asked it for large letters.
 */
export const fitting = (text: string, room: number, largest: number): number =>
  Math.min(largest, room / (text.length * 0.66 * PixelRatio.getFontScale()));

/** How much larger the device draws letters, where there is a limit to it. */
const drawn = (largest = Infinity): number => Math.min(PixelRatio.getFontScale(), largest);

/** Room that the longest word of bold texts needs, so that it isn't broken in two. */
export const longestWord = (text: string, size: number, largest?: number): number =>
  Math.max(...text.split(' ').map((word) => word.length)) * size * 0.55 * drawn(largest);

/** What can still be read. */
const SMALLEST = 12;

/** Size of bold letters in which no word is broken in two, as long as they can be read. */
export const fittingWords = (text: string, room: number, size: number, largest?: number): number =>
  Math.max(SMALLEST / drawn(largest), Math.min(size, (size * room) / longestWord(text, size, largest)));

/** Lines that a text may take: large letters need more of them for the same words, and leave more room at their ends. */
export const linesFor = (lines: number): number => {
  const scale = PixelRatio.getFontScale();
  return scale > 1 ? Math.ceil(lines * scale) + 1 : lines;
};

/** For a list that can be searched: a tap counts while the keyboard is open, and a drag puts the keyboard away. */
export const searchedList = {
  keyboardShouldPersistTaps: 'handled',
  // In a browser any scrolling would take the search its cursor.
  keyboardDismissMode: Platform.OS === 'web' ? 'none' : 'on-drag',
} as const;

/**
 * For a list that uses its rows again. It begins with so many rows at a time until the screen is full, and measures
 * all of them after each: by default two, which a slow tablet takes long for.
 */
export const startsFull = { overrideProps: { initialDrawBatchSize: 8 } } as const;

export const ToastStyles = StyleSheet.create({
  danger: { backgroundColor: inkOnWhite(Palette.danger) },
  success: { backgroundColor: inkOnWhite(Palette.success) },
  warning: { backgroundColor: inkOnWhite(Palette.warning) },
  box: {
    width: '100%',
    maxWidth: 540,
    borderRadius: 10,
    paddingVertical: 12,
    paddingHorizontal: 16,
    alignItems: 'center',
  },
  text: { fontSize: 17, color: 'white', textAlign: 'center' },
});

export const CommonStyles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.background },
  fill: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  spread: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  /** Fields side by side where they fit, else one under the other. */
  columns: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
  column: { flexGrow: 1, flexShrink: 1, flexBasis: 240 },
  text: { fontSize: 17, color: Palette.primary_text },
  textBold: { fontSize: 17, color: Palette.primary_text, fontWeight: 'bold' },
  note: { fontSize: 13, color: Ink.faint },
  card: { backgroundColor: 'white', borderRadius: 12, ...shadow },
  imageContainer: {
    backgroundColor: 'white',
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Palette.divider,
    overflow: 'hidden',
  },
  separator: { height: StyleSheet.hairlineWidth, backgroundColor: Palette.divider },
  pressed: { opacity: 0.6 },
  disabled: { opacity: 0.4 },
});
