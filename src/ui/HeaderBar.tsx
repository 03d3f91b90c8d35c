import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { filled } from './contrast';
import { Icon, type IconName } from './Icon';
import { Palette } from './palette';
import { CommonStyles } from './styles';

export const { surface: headerColor, ink: headerInk } = filled(Palette.nadvar);

interface ActionProps {
  label: string;
  icon: IconName;
  onPress: () => void;
  disabled?: boolean;
}

/** An icon above its small label, as every header has them. */
export const HeaderButton = ({ label, icon, onPress, disabled }: ActionProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.action, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={22} color={headerInk} />
    <Text style={styles.actionText} numberOfLines={1}>
      {label}
    </Text>
  </Pressable>
);

interface Props {
  title: string;
  onBack?: () => void;
  backIcon?: IconName;
  /** Buttons at the right end. */
  children?: ReactNode;
}

/** The bar on top of a screen, with the room that the device's own bar needs. */
export function HeaderBar({ title, onBack, backIcon = 'arrow-left', children }: Props) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingTop: top }]}>
      <HeaderRow title={title} onBack={onBack} backIcon={backIcon}>
        {children}
      </HeaderRow>
    </View>
  );
}

/** Letters that a phone has room for at the full size. */
const LONG = 20;

/** The same row inside a dialog. */
export const HeaderRow = ({ title, onBack, backIcon = 'close', children }: Props) => (
  <View style={styles.row}>
    <View style={styles.side}>{onBack && <HeaderButton label="Atras" icon={backIcon} onPress={onBack} />}</View>
    <Text style={[styles.title, title.length > LONG && styles.long]} numberOfLines={1} accessibilityRole="header">
      {title}
    </Text>
    <View style={[styles.side, styles.end]}>{children}</View>
  </View>
);

const styles = StyleSheet.create({
  bar: { backgroundColor: headerColor },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    paddingHorizontal: 4,
    backgroundColor: headerColor,
  },
  side: { minWidth: 64, flexDirection: 'row' },
  end: { justifyContent: 'flex-end' },
  title: { flex: 1, textAlign: 'center', fontSize: 18, fontWeight: 'bold', color: headerInk },
  long: { fontSize: 15 },
  action: { minWidth: 60, minHeight: 52, paddingHorizontal: 6, alignItems: 'center', justifyContent: 'center' },
  actionText: { color: headerInk, fontSize: 12, marginTop: 2 },
});
