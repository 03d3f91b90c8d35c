/*
 * Lays pictures out in equal square cells that wrap into rows, with an optional last cell for
 * adding one. The grid measures its own width on layout, works out from it how many cells fit and
 * how large they are, and draws no cell until that size is above zero. Each cell gets its photo,
 * its position and the caller's handlers, and hands back only the position, so the caller keeps
 * the photos. The measured width is the only state held here.
 */
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles } from './styles';

/**
 * Without a `state` the title is drawn over the picture. With one the picture is dimmed and the
 * title hidden, though it still serves as the spoken name.
 */
export interface GridPhoto {
  /** Empty in a place that waits for its picture. */
  uri: string;
  title?: string;
  /** On its way to the back end, not arrived there, or taken out and still to be had back. */
  state?: 'busy' | 'failed' | 'removed';
  /** Colour of the frame. */
  frame?: string;
}

interface Props {
  /**
   * The handlers get an index into this array, so it has to match what the caller looks the
   * position up in.
   */
  photos: readonly GridPhoto[];
  /** Narrowest cell; as many stand side by side as fit. */
  least?: number;
  /** A fixed number side by side instead. */
  columns?: number;
  /**
   * Without it a cell is announced as an image and disabled, which stops `onLongPress` as well.
   */
  onPress?: (position: number) => void;
  onLongPress?: (position: number) => void;
  /** The button in the corner; of a removed picture it is the way back. */
  onRemove?: (position: number) => void;
  /** Adds an empty cell at the end. */
  onAdd?: () => void;
  /**
   * Drawn under each photo's square and as wide as it; the cell for adding gets none.
   */
  below?: (position: number) => ReactNode;
}

/**
 * Used by the arithmetic below and by the grid's style alike. If the two differed, a row would
 * wrap too early or leave room at its end.
 */
const GAP = 12;

/** Pictures in square cells. What a tap or the corner does is up to the caller. */
export function PhotoGrid({ photos, least = 150, columns, onAdd, below, ...actions }: Props) {
  // Zero until the first layout. The size then comes out as 0, or below it with several `columns`,
  // and the checks on `size` hold the cells back.
  const [width, setWidth] = useState(0);
  // The last cell has no gap after it, so one gap is added to the width before dividing: 360 wide
  // with cells of at least 150 gives 372 / 162, so 2. At least 1, or a narrow grid would divide by
  // zero in the next line.
  const across = columns ?? Math.max(1, Math.floor((width + GAP) / (least + GAP)));
  // The gaps come off first: (360 - 12) / 2 = 174. Rounded down, because cells that add up to more
  // than the width would push the last one into the next row.
  const size = Math.floor((width - GAP * (across - 1)) / across);
  return (
    <View style={styles.grid} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {size > 0 &&
        photos.map((photo, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: one picture may stand there twice, and cells keep no state
          <View key={position} style={{ width: size }}>
            <Cell photo={photo} position={position} size={size} {...actions} />
            {below?.(position)}
          </View>
        ))}
      {size > 0 && onAdd && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Agregar foto"
          onPress={onAdd}
          style={({ pressed }) => [
            styles.cell,
            styles.empty,
            { width: size, height: size },
            pressed && CommonStyles.pressed,
          ]}
        >
          <Waiting text="Agregar foto" />
        </Pressable>
      )}
    </View>
  );
}

interface CellProps extends Pick<Props, 'onPress' | 'onLongPress' | 'onRemove'> {
  photo: GridPhoto;
  position: number;
  size: number;
}

/**
 * The corner button stands beside the picture's pressable, not inside it, so it still works where
 * the picture is disabled for want of `onPress`. An empty or busy cell has no corner button; a
 * removed picture keeps it.
 */
function Cell({ photo: { uri, title, state, frame }, position, size, onPress, onLongPress, onRemove }: CellProps) {
  // An empty title counts as none, and the place is then counted from 1: position 0 is "Foto 1".
  const name = title || `Foto ${position + 1}`;
  const removed = state === 'removed';
  return (
    <View>
      <Pressable
        accessibilityRole={onPress ? 'button' : 'image'}
        accessibilityLabel={uri ? name : `Agregar ${name}`}
        aria-busy={state === 'busy'}
        disabled={!onPress || state === 'busy'}
        onPress={() => onPress?.(position)}
        onLongPress={onLongPress && (() => onLongPress(position))}
        style={({ pressed }) => [
          styles.cell,
          { height: size },
          !uri && styles.empty,
          !!frame && { borderWidth: 2, borderColor: frame },
          pressed && CommonStyles.pressed,
        ]}
      >
        {uri ? (
          <Image
            source={{ uri }}
            resizeMethod="resize"
            style={[StyleSheet.absoluteFill, state && CommonStyles.disabled]}
            aria-hidden
          />
        ) : (
          <Waiting />
        )}
        {state === 'busy' && <ActivityIndicator size="large" color={Palette.main} />}
        {state === 'failed' && <Word icon="cloud-alert" text="No se envió" />}
        {removed && <Word icon="cancel" text="Foto Eliminada" />}
        {!!title && !state && (
          <Text style={styles.title} numberOfLines={2}>
            {title}
          </Text>
        )}
      </Pressable>
      {onRemove && !!uri && state !== 'busy' && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${removed ? 'Recuperar' : 'Eliminar'} foto ${position + 1}`}
          onPress={() => onRemove(position)}
          style={({ pressed }) => [styles.corner, pressed && CommonStyles.pressed]}
        >
          <Icon name={removed ? 'undo' : 'close-circle'} size={30} color={removed ? Ink.soft : Ink.stop} />
        </Pressable>
      )}
    </View>
  );
}

/**
 * Only the cell for adding passes a text; a photo without a `uri` shows the bare icon.
 */
const Waiting = ({ text }: { text?: string }) => (
  <>
    <Icon name="camera-plus-outline" size={48} color={Ink.faint} />
    {text && <Text style={styles.add}>{text}</Text>}
  </>
);

/**
 * Lies on the bottom edge like the title. They can't meet, since the title is drawn only without a
 * state.
 */
const Word = ({ icon, text }: { icon: IconName; text: string }) => (
  <View style={styles.word}>
    <Icon name={icon} size={20} color={Ink.stop} />
    <Text style={styles.wordText}>{text}</Text>
  </View>
);

/**
 * `cell` hides its overflow so that the picture, which fills it absolutely, is cut to the rounded
 * corners.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  cell: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: Palette.light,
  },
  empty: { borderWidth: 1.5, borderStyle: 'dashed', borderColor: Palette.divider },
  corner: {
    position: 'absolute',
    top: 4,
    right: 4,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'white',
  },
  add: { fontSize: 16, color: Ink.soft },
  title: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    padding: 6,
    fontSize: 15,
    fontWeight: 'bold',
    textAlign: 'center',
    color: 'white',
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  word: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    backgroundColor: 'white',
  },
  wordText: { fontSize: 16, fontWeight: 'bold', color: Ink.stop },
});
