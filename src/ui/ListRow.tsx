import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { withUnit } from '../core/shown';
import type { IconName } from './Icon';
import { Picture } from './Picture';
import { Ink, Palette } from './palette';
import { type MenuChoice, RowMenu } from './RowMenu';
import { spoken } from './spoken';
import { CommonStyles, linesFor } from './styles';

interface Props {
  /** Names the row, its menu and, where it can be pressed, its button. */
  name: string;
  /** In place of the bare name. */
  title?: ReactNode;
  titleLines?: number;
  /** A stored picture, or a drawing of the screen's own. */
  picture?: { folder: string; file: string | null | undefined; fallback: IconName } | ReactNode;
  /** Lines below the name. */
  notes?: readonly ReactNode[];
  /** Drawn at the end of the row, before its menu. */
  end?: ReactNode;
  /** False for a person who may do nothing with it. */
  entries?: readonly (MenuChoice | false)[] | false;
  menuDisabled?: boolean;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

const isStored = (picture: Props['picture']): picture is Exclude<Props['picture'], ReactNode> =>
  typeof picture === 'object' && picture !== null && 'folder' in picture;

/** A record in its list: picture, name, a line or two about it, and what can be done with it. */
export const ListRow = ({
  name,
  title = name,
  titleLines = 2,
  picture,
  notes = [],
  end,
  entries,
  menuDisabled,
  onPress,
  style,
}: Props) => {
  const content = (
    <>
      {isStored(picture) ? <Picture {...picture} size={48} style={CommonStyles.imageContainer} /> : picture}
      <View style={CommonStyles.fill}>
        <Text style={[CommonStyles.textBold, styles.title]} numberOfLines={linesFor(titleLines)}>
          {typeof title === 'string' ? withUnit(title) : title}
        </Text>
        {notes.map((note, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its place
          <Text key={position} style={styles.note} numberOfLines={linesFor(2)}>
            {note}
          </Text>
        ))}
      </View>
    </>
  );
  return (
    <View style={[styles.row, style]}>
      {onPress ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={spoken(name, ...notes)}
          onPress={onPress}
          style={({ pressed }) => [styles.content, pressed && CommonStyles.pressed]}
        >
          {content}
        </Pressable>
      ) : (
        <View style={styles.content}>{content}</View>
      )}
      {end}
      {entries && <RowMenu title={name} entries={entries} disabled={menuDisabled} />}
    </View>
  );
};

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    flexGrow: 1,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  content: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 72,
    paddingLeft: 14,
    paddingRight: 12,
    paddingVertical: 8,
  },
  // Room for the accent of a capital letter, which some fonts put above the line.
  title: { paddingTop: 2, marginTop: -2 },
  note: { fontSize: 15, color: Ink.faint, marginTop: 1 },
});
