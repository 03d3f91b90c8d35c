/*
 * Draws one row of the menu: an icon, a label with an optional badge, and whatever the caller puts
 * at the right end. SellEntry uses it for the two ways to sell, SideMenu for sections, their
 * entries and the direct entries. It keeps no state: how it looks and whether it takes taps follow
 * from the props.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { MenuIcon } from '../../ui/editionIcons';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';

interface Props {
  icon?: MenuIcon;
  label: string;
  /**
   * A row without it takes no taps either, but isn't greyed for that.
   */
  onPress?: () => void;
  /** Takes no taps and looks so. */
  disabled?: boolean;
  /**
   * Follows disabled unless given. Given alone, it pales the row and still lets it be tapped.
   */
  grey?: boolean;
  /** Belongs to the section above. */
  inner?: boolean;
  /**
   * Left out for a row that doesn't unfold; false tells a screen reader that it is folded.
   */
  expanded?: boolean;
  /** A few words at the right end, below the label where they don't fit. */
  badge?: string;
  /**
   * Comes after the texts, which take up the free width, and so lands at the right edge.
   */
  children?: ReactNode;
}

export const MenuRow = ({
  icon,
  label,
  onPress,
  disabled,
  grey = disabled,
  inner,
  expanded,
  badge,
  children,
}: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    aria-expanded={expanded}
    disabled={disabled || !onPress}
    onPress={onPress}
    style={({ pressed }) => [styles.row, inner && styles.inner, pressed && styles.pressed]}
  >
    {icon && <Icon name={icon.name} color={grey ? GREY : icon.color} size={inner ? 24 : 28} />}
    <View style={styles.texts}>
      <Text style={[styles.label, inner && styles.innerLabel, expanded && styles.bold, grey && styles.grey]}>
        {label}
      </Text>
      {badge && <Text style={styles.badge}>{badge}</Text>}
    </View>
    {children}
  </Pressable>
);

/**
 * Must stand before styles, which reads it while the module loads. MenuRow above reads it only
 * when drawn.
 */
const GREY = Ink.faint;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 52,
    paddingVertical: 4,
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
    backgroundColor: 'white',
  },
  inner: { minHeight: 48, paddingLeft: 30, backgroundColor: '#f6f7f9' },
  pressed: { backgroundColor: '#e8eaed' },
  texts: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' },
  label: { flexShrink: 1, fontSize: 18, color: Palette.primary_text },
  innerLabel: { fontSize: 17 },
  bold: { fontWeight: 'bold' },
  badge: {
    fontSize: 13,
    fontWeight: '600',
    color: '#1b5e20',
    backgroundColor: '#dcefdc',
    borderRadius: 12,
    overflow: 'hidden',
    paddingHorizontal: 10,
    paddingVertical: 3,
  },
  grey: { color: GREY },
});
